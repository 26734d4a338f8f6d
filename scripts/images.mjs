// Draws every picture of the app into `public/` and writes the table of their paths that the app reads.
// The drawings are in `scripts/images/`.
import { existsSync } from 'node:fs'
import { mkdir, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { fileURLToPath } from 'node:url'
import { Resvg } from '@resvg/resvg-js'
import sharp from 'sharp'
import { runnerImport } from 'vite'

const root = fileURLToPath(new URL('..', import.meta.url))
/**
 * The drawings are TypeScript, which Vite's runner compiles on import.
 */
const load = async name =>
  (await runnerImport(`${root}/scripts/images/${name}`, { configFile: false, root })).module
const { toSvg } = await load('drawing.ts')
const { pictures, pagePictures, chatPictures, appIcon, favicon } = await load('pictures.ts')

const fontFiles = ['Regular', 'Bold'].map(
  weight => `/usr/share/fonts/opentype/noto/NotoSansCJK-${weight}.ttc`,
)
/**
 * Checked before anything is drawn, because system fonts are turned off below and the words would
 * have no other font to fall back on.
 */
const missing = fontFiles.find(file => !existsSync(file))
if (missing) throw new Error(`The words in the pictures need ${missing} (Debian: fonts-noto-cjk)`)
const font = { fontFiles, loadSystemFonts: false }

const render = (drawing, scale) =>
  new Resvg(toSvg(drawing), { fitTo: { mode: 'zoom', value: scale }, font }).render().asPng()

async function save(file, content) {
  const target = path.join(root, file)
  await mkdir(path.dirname(target), { recursive: true })
  await writeFile(target, content)
}

/**
 * A list of drawings becomes an endless GIF at double size, 100 ms a frame, whatever `scale` says.
 * A single drawing becomes a PNG with a palette.
 */
async function savePicture(file, drawing, scale) {
  if (Array.isArray(drawing)) {
    const frames = drawing.map(frame => render(frame, 2))
    const animation = sharp(frames, { join: { animated: true } }).gif({ delay: 100, loop: 0, colours: 128 })
    return save(`public/${file}`, await animation.toBuffer())
  }
  const image = sharp(render(drawing, scale)).png({ palette: true, effort: 10 })
  await save(`public/${file}`, await image.toBuffer())
}

/**
 * Several keys may name the same file; the map keeps one entry for each, so it is drawn once.
 */
const files = new Map(Object.values(pictures))
for (const [file, drawing] of files) {
  if (file.startsWith('single')) await savePicture(`static/image/${file}`, drawing, 3)
  else
    for (const scale of [2, 3])
      await savePicture(`static/image/${file.replace('.png', `@${scale}x.png`)}`, drawing, scale)
}
for (const [file, drawing] of Object.entries(pagePictures)) {
  await savePicture(file, drawing, file.includes('@2x') ? 2 : 3)
}
for (const [name, [drawing, width]] of Object.entries(chatPictures)) {
  // Here the table gives the width in real pixels: a drawing 120 wide with a width of 180 is
  // scaled by 1.5.
  const image = sharp(render(drawing, width / drawing.width)).png({ effort: 10 })
  await save(`src/vesk/images/${name}.png`, await image.toBuffer())
}
await savePicture('app-icon.png', appIcon, 1)
await save('public/favicon.svg', toSvg(favicon))

/**
 * Keys with other characters than letters, digits and underscores need quotes to be valid in the
 * written object.
 */
const rows = Object.entries(pictures).map(
  ([key, [file]]) => `  ${/^\w+$/.test(key) ? key : `'${key}'`}: '${file}',\n`,
)
await save(
  'src/common/image/paths.ts',
  `// Written by \`npm run images\` from scripts/images/pictures.ts.\nexport const paths = {\n${rows.join('')}}\n`,
)
