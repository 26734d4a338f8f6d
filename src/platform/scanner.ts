import { findPlugin } from './findPlugin'

/** The native scanner. */
interface ScanPlugin {
  mpaasScan(
    options: { scanType: 'qrCode'[]; hideAlbum: boolean },
    listener: (answer?: { resp_result?: string }) => void,
  ): void
}

const plugin = findPlugin<ScanPlugin>('Mpaas-Scan-Module')

export const hasNativeScanner = Boolean(plugin)

/** Reads a QR code with the native scanner; no text when the person closes it. */
export const scanNatively = () =>
  new Promise<string | undefined>(resolve =>
    plugin?.mpaasScan({ scanType: ['qrCode'], hideAlbum: false }, answer => resolve(answer?.resp_result)),
  )

interface QrReader {
  detect(image: ImageBitmapSource): Promise<{ rawValue: string }[]>
}

interface QrReaderClass {
  new (options: { formats: ['qr_code'] }): QrReader
  getSupportedFormats(): Promise<readonly string[]>
}

/** The phone's own reader of QR codes, else one in script. */
export async function createQrReader() {
  const { BarcodeDetector: own } = globalThis as { BarcodeDetector?: QrReaderClass }
  const formats = (await own?.getSupportedFormats().catch(() => [])) ?? []
  const Reader = own && formats.includes('qr_code') ? own : (await import('qr/decode.js')).BarcodeDetector
  const reader = new Reader({ formats: ['qr_code'] })
  return async (image: ImageBitmapSource) => (await reader.detect(image))[0]?.rawValue
}
