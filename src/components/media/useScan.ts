import * as api from '@/common/api'
import { billTypeEnu } from '@/common/constant'
import { useTask } from '@/components/form/useTask'
import { eachRecord } from '@/components/list/eachRecord'
import { hasNativeScanner, scanNatively } from '@/platform/scanner'
import { openPage } from '@/router'
import { awaitPhoneScreen, markPage, toast } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import { showScanner } from './scanBarCodes'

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

const sameNumber = (one: unknown, other: string) => String(one).toLowerCase() === other.toLowerCase()

/** What people know of a device is its number: it stands on the machine and everywhere in the app. */
async function findByNumber(number: string): Promise<ScanResult | undefined> {
  if (number.startsWith('http')) return undefined
  const find = (paging: api.Paging) => api.getDeviceList({ searchName: number, ...paging })
  for await (const { assetNumber, id, assetId } of eachRecord(find))
    if (sameNumber(assetNumber, number)) return { type: 'device', id: String(id), assetId: String(assetId) }
  return undefined
}

/** Shows what was scanned; of the products only those of the marketplace kind have a page. */
function show(result?: ScanResult) {
  if (result?.type === 'device') openPage('deviceDetail', { id: result.id, assetId: result.assetId })
  else if (result?.kind === String(billTypeEnu.production))
    openPage('productDetail', { id: result.id, mftrAssetId: result.id })
  else toast('未识别到设备信息')
}

function scan(takesNumber: boolean) {
  if (!hasNativeScanner) return showScanner({ takesNumber })
  awaitPhoneScreen()
  return scanNatively()
}

/**
 * Scans the code of a device or product. The result goes to `callback`; without one the page of the device or product
 * opens. Who has to prove that he stands beside the device needs its code: `takesNumber` is false then. An individual
 * customer has no ledger in which a number could be found.
 */
export function useScan(
  callback?: (result: ScanResult) => unknown,
  { takesNumber = useLoginStore().appLoginType !== 'privateUser' } = {},
) {
  const { run: take } = useTask(async (text: string) => {
    const isHere = markPage()
    const result = readCode(text) ?? (takesNumber ? await findByNumber(text) : undefined)
    if (!isHere()) return
    if (result && callback) await callback(result)
    else show(result)
  })

  async function open() {
    const text = await scan(takesNumber)
    if (text) await take(text)
  }
  return { open }
}
