/*
 * Draws bar codes with the writer of zxing-wasm, spoils them like a photograph and expects
 * `readBarCode` to return the same text.
 */
import { readFile } from 'node:fs/promises'
import sharp from 'sharp'
import { beforeAll, expect, test } from 'vitest'
import * as reader from 'zxing-wasm/reader'
import * as writer from 'zxing-wasm/writer'
import { readBarCode } from './barCodes'

// Hands over the bytes of both WebAssembly programs from the disk, so nothing has to be fetched.
// `readBarCode` uses the same reader module and so gets this program.
beforeAll(async () => {
  const program = async (name: string) => ({
    overrides: {
      wasmBinary: new Uint8Array(await readFile(`node_modules/zxing-wasm/dist/${name}/zxing_${name}.wasm`))
        .buffer,
    },
  })
  reader.prepareZXingModule(await program('reader'))
  writer.prepareZXingModule(await program('writer'))
})

/** A label as a camera sees it in a hall: askew, a little blurred, on something dark. */
async function photograph(text: string, format: writer.WriterOptions['format']) {
  const { svg } = await writer.writeBarcode(text, { format, scale: 4 })
  const label = await sharp(Buffer.from(svg))
    .resize(500)
    .flatten({ background: '#eee' })
    .extend({ top: 20, bottom: 20, left: 40, right: 40, background: '#eee' })
    .rotate(7, { background: '#555' })
    .blur(0.8)
    .ensureAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true })
  // The size after the border and the rotation, which must match the raw RGBA bytes, four for each
  // pixel.
  const { width, height } = label.info
  return { data: new Uint8ClampedArray(label.data), width, height, colorSpace: 'srgb' } as ImageData
}

test.each([
  ['Code128', 'MAT20260001-07'],
  ['Code39', 'BJ-2041/A'],
  ['EAN13', '6901234567892'],
  ['EAN8', '96385074'],
] as const)('reads %s', async (format, text) => {
  // "BJ-2041/A" would come back changed if Code 39 were read in its extended kind.
  expect(await readBarCode(await photograph(text, format))).toBe(text)
})
