import type { PurchaseItem } from '@/common/api'
import { invoiceTypeMap, invoiceTypes, purchaseWays } from '@/common/constant'
import { tidy } from '@/common/utils'
import { bringBack } from '@/components/form/bringBack'
import { draftKeyOf } from '@/components/form/useDraft'
import { storage } from '@/platform/storage'

/** How a line is bought, as it is typed. */
export interface LineEntry {
  purchaseWay?: number
  channelName: string
  truePrice: string
  /** In per cent, where the backend has a fraction. */
  taxRate: string
  invoiceType: number
  introduction: string
  expectedArrival: string
  transportOrder: string
  remarks: string
}

const usualRate = 13
const toFraction = (percent: string) => (percent === '' ? undefined : tidy(Number(percent) / 100))

/** The usual rate is proposed until somebody has priced the line: then it may have none. */
function readRate({ taxRate, truePrice, purchaseWay, quotationId }: PurchaseItem) {
  if (taxRate && taxRate < 1) return tidy(taxRate * 100)
  const isPriced = purchaseWay === purchaseWays.offline && Number(truePrice) > 0 && !quotationId
  return isPriced && !taxRate ? (taxRate ?? '') : usualRate
}

const { special, ordinary } = invoiceTypes

/** As the backend has the line. */
export const readEntry = (line: PurchaseItem): LineEntry => ({
  purchaseWay: Number(line.purchaseWay) > 0 ? line.purchaseWay : undefined,
  channelName: line.channelName ?? '',
  truePrice: String(line.truePrice ?? ''),
  taxRate: String(readRate(line)),
  invoiceType: line.invoiceType === ordinary ? ordinary : special,
  introduction: line.introduction ?? '',
  expectedArrival: line.expectedArrival?.slice(0, 10) ?? '',
  transportOrder: line.transportOrder ?? '',
  remarks: line.remarks ?? '',
})

/** What a purchaser has entered for a line and not sent yet. */
interface LineDraft extends Partial<LineEntry> {
  /** The line as he had found it. */
  basis?: LineEntry
}

type Line = Pick<PurchaseItem, 'id'>
/** Lies in the storage, which answers at once: the fields of a dozen lines would make the page jump. */
const keyOf = ({ id }: Line) => draftKeyOf('purchaseLine', id)
const dropDraft = (line: Line) => storage.remove(keyOf(line))

/** For whoever has sent the purchase on, or given it up. */
export const dropLineDrafts = ({ products }: { products: readonly Line[] }) => products.forEach(dropDraft)

/** Nothing that was entered for one offer belongs to the next. */
const offerOf = ({ purchaseWay, channelName, truePrice }: LineEntry) =>
  [purchaseWay, channelName, truePrice].join()

/** With what has been entered on this phone since then, unless somebody else has changed it. */
export function openEntry(line: PurchaseItem): LineEntry {
  const entry = { ...readEntry(line) }
  const { basis, ...draft } = storage.get<LineDraft>(keyOf(line)) ?? {}
  if (!basis) return entry
  if (offerOf(basis) === offerOf(entry)) bringBack(draft, { ...basis }, entry, true, false)
  else dropDraft(line)
  return entry
}

const changesOf = (line: PurchaseItem, entry: LineEntry) => {
  const saved = readEntry(line)
  return Object.entries(entry).filter(([field, value]) => value !== saved[field as keyof LineEntry])
}

/** Suppliers, the mall and the backend have prices with fractions of a cent: only what somebody types is rounded. */
export const isPriceTyped = (line: PurchaseItem, { truePrice }: LineEntry) =>
  truePrice !== readEntry(line).truePrice

export function keepEntry(line: PurchaseItem, entry: LineEntry) {
  const changes = changesOf(line, entry)
  const draft: LineDraft = { ...Object.fromEntries(changes), basis: readEntry(line) }
  if (changes.length) storage.set(keyOf(line), draft, { until: 'uninstall' })
  else dropDraft(line)
}

/** What was entered for another way of buying doesn't hold in the mall. */
export function clearTerms(line: PurchaseItem, entry: LineEntry) {
  for (const [field] of changesOf(line, entry))
    if (field !== 'purchaseWay') Object.assign(entry, { [field]: field === 'invoiceType' ? special : '' })
}

/** As the approvers get the line. */
export const pricedLine = (line: PurchaseItem, entry: LineEntry) => {
  const { truePrice, taxRate, transportOrder: _, ...terms } = entry
  return {
    id: line.id,
    ...terms,
    expectedArrival: terms.expectedArrival || null,
    truePrice: Number(truePrice) || null,
    totalPrice: tidy(Number(truePrice) * line.stockNum),
    taxRate: toFraction(taxRate),
    invoiceTypeString: invoiceTypeMap[entry.invoiceType],
    channelId: line.channelId,
    quotationId: line.quotationId,
  }
}

/** As the page of the bill gets the lines, and those among them that it shows whole. */
export function billLines(lines: readonly PurchaseItem[], entries: readonly LineEntry[]) {
  const whole = lines.map((line, index): PurchaseItem => {
    const { taxRate, ...terms } = entries[index]!
    const expectedArrival = terms.expectedArrival || undefined
    return { ...line, ...terms, expectedArrival, taxRate: toFraction(taxRate) }
  })
  return {
    offlineProducts: whole.filter(({ purchaseWay }) => purchaseWay === purchaseWays.offline),
    products: whole.map(line => ({
      channelId: line.channelId,
      channelName: line.channelName,
      deviceInfoId: line.deviceInfoId,
      stockNum: line.stockNum,
      purchaseNumber: line.stockNum,
      purchaseWay: line.purchaseWay,
      truePrice: line.truePrice,
      quotationId: line.quotationId,
      expectedArrival: line.expectedArrival ?? null,
      remarks: line.remarks,
      taxRate: line.taxRate,
      invoiceType: line.invoiceType,
    })),
  }
}
