import { paths } from './paths'

export type ImageKey = keyof typeof paths

const density = Math.round(screen.width * devicePixelRatio) > 1000 ? 3 : 2

const address = (file: string) =>
  '/static/image/' + (file.startsWith('double') ? file.replace('.png', `@${density}x.png`) : file)

/** The address of each of the app's pictures, in the density that suits the screen. */
export const imageHelper = Object.fromEntries(
  Object.entries(paths).map(([key, file]) => [key, address(file)]),
) as Readonly<Record<ImageKey, string>>

/** The picture of a code, as in `findImage('urgency', 2)`; nothing where the code has none. */
export const findImage = (family: string, code: string | number): string | undefined =>
  imageHelper[`${family}${code}` as ImageKey]
