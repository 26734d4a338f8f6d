import type { CSSProperties } from 'vue'
import type { PageResult } from '@/common/api'

export type RowType =
  | 'text'
  | 'image'
  | 'logistics-info'
  | 'click'
  | 'rate'
  | 'countTextArea'
  | 'imageUploader'
  | 'videoUploader'
  | 'tags'
  | 'voice'

export type RowContent = string | number | readonly string[] | null | undefined

/** A labelled row of a card; one without content isn't drawn. */
export interface DisplayRow {
  title: string
  content?: RowContent
  /** How the content shows when it is no plain text. */
  type?: RowType
  /** Options of the row's type. */
  props?: Record<string, unknown>
  fontStyle?: CSSProperties
  titleStyle?: CSSProperties
  click?: (content: RowContent) => void
  show?: boolean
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
  page: PageResult<T>,
  display: (record: T) => D,
) {
  for (const record of page.records) Object.assign(record, display(record))
  return page as PageResult<T & D>
}

/** The same for an operation that answers pages: `withSpinner(displayed(api.getPatrolList, planCard))`. */
export const displayed =
  <Args extends unknown[], T extends object, D extends object>(
    run: (...args: Args) => Promise<PageResult<T>>,
    display: (record: T) => D,
  ) =>
  async (...args: Args) =>
    addDisplay(await run(...args), display)
