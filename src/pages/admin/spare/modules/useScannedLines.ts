import { computed, reactive, type Ref } from 'vue'
import * as api from '@/common/api'
import type { StockRecord } from '@/common/api'
import type { stockKinds } from '@/common/constant'
import type { ScanVerdict } from '@/components/media/ScanDialog.vue'

/** What the person has found out about a line: that its spare is there, and what else the warehouse must know. */
interface Finding {
  /** Where a new kind of spare is put. */
  locationId?: api.Id
  locationName?: string
  /** The codes of its pieces, as far as they have been scanned. */
  materialCode?: string[]
}

const refused = (text: string, note?: string): ScanVerdict => ({ accepted: false, text, note })

/** Two lines may be about the same spare. One that somebody has changed has to be compared once more. */
const keyOf = ({ recordId, productId, num }: StockRecord) => [recordId, productId, num].join()

/** The lines of a stock document that have been compared with the goods. The page keeps the `findings`. */
export function useScannedLines(
  kind: keyof typeof stockKinds,
  lines: Ref<readonly StockRecord[]>,
  /** The document takes spares that the warehouse knows without a look. */
  isTrusting: boolean,
) {
  const findings = reactive<Record<string, Finding>>({})

  const isNew = ({ state }: StockRecord) => state === 1
  /** Each of its pieces has a code of its own to be scanned. */
  const isCounted = ({ isPrint }: StockRecord) => kind === 'out' && isPrint === 1
  const codesOf = (line: StockRecord) => findings[keyOf(line)]?.materialCode ?? []

  function isConfirmed(line: StockRecord) {
    const finding = findings[keyOf(line)]
    if (isNew(line)) return finding?.locationId !== undefined
    if (isCounted(line)) return codesOf(line).length >= line.num
    return isTrusting || finding !== undefined
  }
  const open = computed(() => lines.value.filter(line => !isConfirmed(line)))
  const toScan = computed(() => open.value.filter(line => !isNew(line)))

  const note = (line: StockRecord, finding: Finding) => (findings[keyOf(line)] = finding)

  function accepted({ productName = '-', productModel }: StockRecord, count: string): ScanVerdict {
    const done = `已确认 ${lines.value.length - open.value.length}/${lines.value.length}`
    return {
      accepted: true,
      text: `${productName} ${count}`,
      note: [productModel, done].filter(Boolean).join(' · '),
      isLast: !toScan.value.length,
    }
  }

  /** Pieces of one spare come one after the other, as a rule. */
  let latest: StockRecord | undefined

  /** The line that a piece belongs to, or why it belongs to none: the backend knows. */
  async function findPiece(code: string) {
    const counted = toScan.value.filter(isCounted)
    const first = latest && counted.includes(latest) ? latest : undefined
    const others = counted.filter(
      ({ productId }, index) =>
        productId !== first?.productId && counted.findIndex(one => one.productId === productId) === index,
    )
    // There may be hundreds: several are asked about at a time.
    const groups = first ? [[first]] : []
    while (others.length) groups.push(others.splice(0, 6))
    let refusal = '请扫描指定备件的备件码'
    for (const group of groups) {
      const answers = await Promise.allSettled(
        group.map(({ productId }) => api.checkedMaterial({ code, productId }, api.background)),
      )
      const found = group[answers.findIndex(({ status }) => status === 'fulfilled')]
      if (found) return (latest = found)
      for (const answer of answers) {
        const { reason } = answer as PromiseRejectedResult
        if (!(reason instanceof api.ApiError)) throw reason
        refusal = reason.message || refusal
      }
    }
    return refusal
  }

  async function checkNext(code: string): Promise<ScanVerdict> {
    const named = lines.value.filter(line => line.productCode === code && !isNew(line))
    const line = named.find(one => !isConfirmed(one))
    if (line && isCounted(line)) return refused('已打印物料码，需扫物料码出库', line.productName)
    if (line) {
      note(line, {})
      return accepted(line, `×${line.num}`)
    }
    if (named[0]) return refused('有重复的备件码', `${named[0].productName ?? '-'} 已确认`)

    if (lines.value.some(one => codesOf(one).includes(code))) return refused('有重复的物料码', code)
    const found = await findPiece(code)
    if (typeof found === 'string') return refused(found, code)
    const materialCode = [...codesOf(found), code]
    note(found, { materialCode })
    return accepted(found, `${materialCode.length}/${found.num}`)
  }

  let latestCheck: Promise<unknown> = Promise.resolve()

  /**
   * For `scanBarCodes`: finds the line that a code stands for. One that is typed while another is being checked waits,
   * since it may be the same.
   */
  function check(code: string) {
    const checked = latestCheck.then(() => checkNext(code))
    latestCheck = checked.catch(() => {})
    return checked
  }

  return {
    findings,
    isNew,
    isCounted,
    isConfirmed,
    codesOf,
    locationOf: (line: StockRecord) => findings[keyOf(line)]?.locationName ?? line.locationName,
    open,
    toScan,
    check,
    /** The person is about to scan this one. */
    expect: (line: StockRecord) => void (latest = line),
    place: (line: StockRecord, shelf: Pick<Finding, 'locationId' | 'locationName'>) => note(line, shelf),
    forget(line: StockRecord) {
      latest = line
      delete findings[keyOf(line)]
    },
    /** Each line as the backend takes it. */
    results: () => lines.value.map(line => ({ ...line, ...findings[keyOf(line)] })),
  }
}
