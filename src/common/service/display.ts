import type { PageResult } from '@/common/api'
import type { StatusLabel, Tone } from '@/common/constant'

export type RowContent = string | number | readonly unknown[] | null | undefined

/** A person to call: an element of a `phone` row. */
export interface Contact {
  name?: string | null
  phone?: string | number | null
}

/** What a card tells of its record: a label and a value. */
export interface DisplayRow {
  /** Without a title the content takes the whole width. */
  title?: string
  content?: RowContent
  /**
   * How the content shows when it is no plain text. Pictures and videos may be given in any form that `toMedia` reads, a
   * phone as the number itself or as a list of `Contact`, an amount in yuan.
   */
  type?: 'text' | 'amount' | 'image' | 'video' | 'voice' | 'tags' | 'rate' | 'phone'
  /** Cuts a text after so many lines. */
  line?: 1 | 2
  /** Sets a text off from the others, or colours the tags. */
  tone?: Tone
  /** A mark behind the text, such as `overdueLabel` makes. */
  badge?: StatusLabel | false
  /** Makes a link of the text. */
  click?: () => void
  /** A small button behind the text. */
  action?: { title: string; click: () => void } | false
  /** A row whose `show` is given and false is left out. */
  show?: unknown
}

type RowValue = RowContent | Omit<DisplayRow, 'title'>

const isPlain = (value: RowValue): value is RowContent =>
  !value || typeof value !== 'object' || Array.isArray(value)

/** Rows by their titles, in this order: `{ 设备编号: '17', 现场照片: { type: 'image', content: pictures } }`. */
export const rows = (values: Record<string, RowValue>): DisplayRow[] =>
  Object.entries(values).map(([title, value]) => ({
    title,
    ...(isPlain(value) ? { content: value } : value),
  }))

/** Adds to every record of a page, in place, what its card shows. */
export function addDisplay<T extends object, D extends object>(
  page: PageResult<T> | null,
  display: (record: T) => D,
) {
  const records = page ? page.records : []
  for (const record of records) Object.assign(record, display(record))
  return { ...page, records } as PageResult<T & D>
}

/** The same for an operation that answers pages: `getSupplyDeviceList = displayed(api.getSupplyDeviceList, deviceCard)`. */
/* @__NO_SIDE_EFFECTS__ */
export const displayed =
  <Args extends unknown[], T extends object, D extends object>(
    run: (...args: Args) => Promise<PageResult<T>>,
    display: (record: T) => D,
  ) =>
  async (...args: Args) =>
    addDisplay(await run(...args), display)
