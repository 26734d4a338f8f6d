import { untilIdle } from '@/common/utils'
import { loadPart } from '@/runtime'

type Library = typeof import('pinyin-pro')

let library: Library | undefined

/** The readings of all characters are large: they are fetched when the app has nothing else to do, once. */
export async function loadPinyin(loaded: () => void) {
  if (library) return
  await untilIdle()
  library = await loadPart(() => import('pinyin-pro'))
  loaded()
}

const read = (text: string, pattern: 'pinyin' | 'first') =>
  library
    ? library.pinyin(text, { toneType: 'none', type: 'array', pattern }).join('').trim().toLowerCase()
    : text.trim().toLowerCase()

/** How a name is read, in letters; until the readings are there, the name itself. */
export const toPinyin = (text: string) => read(text, 'pinyin')
export const toFirstLetters = (text: string) => read(text, 'first')
