import { findPlugin } from './findPlugin'

/** The QR codes of devices and products, or the bar codes of spares. */
export type CodeKind = 'qr' | 'bar'

/** The native scanner. */
interface ScanPlugin {
  mpaasScan(
    options: { scanType: ('qrCode' | 'barCode')[]; hideAlbum: boolean },
    listener: (answer?: { resp_result?: string }) => void,
  ): void
}

const plugin = findPlugin<ScanPlugin>('Mpaas-Scan-Module')

export const hasNativeScanner = Boolean(plugin)

/** Reads one code with the native scanner; no text when the person closes it. */
export const scanNatively = (kind: CodeKind = 'qr') =>
  new Promise<string | undefined>(resolve =>
    plugin?.mpaasScan({ scanType: [kind === 'qr' ? 'qrCode' : 'barCode'], hideAlbum: false }, answer =>
      resolve(answer?.resp_result),
    ),
  )

type ReadCode = (picture: ImageBitmapSource) => Promise<string | undefined>

interface Detector {
  detect(picture: ImageBitmapSource): Promise<{ rawValue: string }[]>
}

interface DetectorClass {
  new (options: { formats: string[] }): Detector
  getSupportedFormats(): Promise<readonly string[]>
}

const readWith =
  (detector: Detector): ReadCode =>
  async picture =>
    (await detector.detect(picture))[0]?.rawValue

/** Readers that come with the app, for phones without one of their own. */
const ownReaders = {
  async qr() {
    const { BarcodeDetector } = await import('qr/decode.js')
    return readWith(new BarcodeDetector({ formats: ['qr_code'] }))
  },
  async bar(): Promise<ReadCode> {
    const { prepareBarCodes, readBarCode } = await import('./barCodes')
    await prepareBarCodes()
    const canvas = document.createElement('canvas')
    const context = canvas.getContext('2d', { willReadFrequently: true })!
    return async source => {
      const picture = await createImageBitmap(source)
      canvas.width = picture.width
      canvas.height = picture.height
      context.drawImage(picture, 0, 0)
      picture.close()
      return readBarCode(context.getImageData(0, 0, canvas.width, canvas.height))
    }
  },
}

const formats = { qr: ['qr_code'], bar: ['code_128', 'code_39', 'ean_13', 'ean_8'] }

/** The phone's own reader of such codes, else the app's. */
export async function createCodeReader(kind: CodeKind) {
  const { BarcodeDetector } = globalThis as { BarcodeDetector?: DetectorClass }
  const known = (await BarcodeDetector?.getSupportedFormats().catch(() => [])) ?? []
  return BarcodeDetector && formats[kind].every(format => known.includes(format))
    ? readWith(new BarcodeDetector({ formats: formats[kind] }))
    : ownReaders[kind]()
}

/** The light beside the camera: a function that switches it; none where the phone keeps it to itself. */
export function findTorch(stream: MediaStream) {
  const [track] = stream.getVideoTracks()
  const { torch } = (track?.getCapabilities?.() ?? {}) as { torch?: boolean }
  return torch
    ? (on: boolean) => track!.applyConstraints({ advanced: [{ torch: on } as MediaTrackConstraintSet] })
    : undefined
}
