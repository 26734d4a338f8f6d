import { billTypeEnu } from '@/common/constant'
import { hasNativeScanner, scanNatively } from '@/platform/scanner'
import { openPage } from '@/router'
import { toast } from '@/runtime'

/** What a scanned code names. */
export type ScanResult =
  { type: 'device'; id: string; assetId: string } | { type: 'production'; id: string; kind: string }

/**
 * Reads a device code ("id,assetId") or a product code ("kind::id"), which may stand behind "id=" in a link. Nothing
 * for any other text.
 */
export function readCode(text: string): ScanResult | undefined {
  const code = text.startsWith('https') ? /id=([^&#]*)/.exec(text)?.[1] : text
  if (!code || /[&=#?]/.test(code)) return undefined
  if (code.includes('::')) {
    const [kind = '', id] = code.split('::')
    return id ? { type: 'production', id, kind } : undefined
  }
  const [id, assetId] = code.split(',')
  return id && assetId ? { type: 'device', id, assetId } : undefined
}

/** Shows what was scanned; of the products only those of the marketplace kind have a page. */
function show(result?: ScanResult) {
  if (result?.type === 'device') openPage('deviceDetail', { id: result.id, assetId: result.assetId })
  else if (result?.kind === String(billTypeEnu.production))
    openPage('productDetail', { id: result.id, mftrAssetId: result.id })
  else toast('未识别到设备信息')
}

async function scan() {
  if (hasNativeScanner) return scanNatively()
  const { openScanner } = await import('./openScanner')
  return openScanner()
}

/**
 * Scans the code of a device or product. The result goes to `callback`; without one the page of the device or product
 * opens.
 */
export function useScan(callback?: (result: ScanResult) => void) {
  async function open() {
    const text = await scan()
    if (!text) return
    const result = readCode(text)
    if (result && callback) callback(result)
    else show(result)
  }
  return { open }
}
