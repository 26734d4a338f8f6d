import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import program from 'zxing-wasm/reader/zxing_reader.wasm?url'

/** Resolves once bar codes can be read. */
export const prepareBarCodes = () =>
  prepareZXingModule({ overrides: { locateFile: () => program }, fireImmediately: true })

/** The bar code in a picture, for phones that can't read one by themselves. */
export async function readBarCode(picture: ImageData) {
  const [code] = await readBarcodes(picture, {
    // The extended kind of Code 39 makes "!" of a "/A".
    formats: ['Code128', 'Code39Std', 'EAN13', 'EAN8'],
    textMode: 'Plain',
    maxNumberOfSymbols: 1,
  })
  return code?.text
}
