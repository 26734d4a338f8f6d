import type { Id, Paging } from '@/common/api'
import type { StatusLabel } from '@/common/constant'
import type { DisplayRow } from '@/common/service'
import type { RecordPage } from './usePagedList'

export interface Option<Value = number | string> {
  text: string
  value: Value
}

/** A tab over the list. Below it stand the tabs of its `states`, or a drop-down list of them, or nothing. */
export interface OrderTab {
  name: string
  /** The field of `loadCounts` that stands behind the name. */
  count?: string
  states?: readonly Option<number>[]
  /** Shows all states at first, and the documents stay when they move on. */
  filter?: readonly Option<number>[]
  /** The state of a tab that has nothing below it, or the kind of record where tabs stand for kinds. */
  state?: number
  /** In place of the table's, where the records of the tab are found by something else. */
  placeholder?: string
  /** There is nothing to filter these by but the keyword. */
  isPlain?: boolean
}

/** A group of the filter panel; one without options takes a range of days. */
export interface FilterGroup<Filters> {
  title: string
  /** Stands beside the title. */
  note?: string
  prop: keyof Filters & string
  options?: readonly Option[]
  type?: 'radio' | 'checkbox'
  /** How many values a multiple choice may hold. */
  max?: number
}

interface OrderSearch<Filters> {
  placeholder: string
  /** The filter that holds the keyword. */
  prop: keyof Filters & string
  groups?: readonly FilterGroup<Filters>[]
  /** What else the panel edits, in the slot `filter` of the list. */
  fields?: readonly (keyof Filters & string)[]
}

export interface OrderCard {
  title?: string
  /** The title of the row that tells the document from its neighbours. */
  lead?: string | readonly string[]
  label?: StatusLabel
  rows?: readonly DisplayRow[]
  image?: unknown
}

/**
 * A list of documents on their way through their states, for `OrderList`. Each is a table in a file of its own; what one
 * role sees differently is a second table that spreads the first.
 *
 *     export const repairOrders = defineOrders({
 *       noun: '维修单',
 *       type: billTypeEnu.repair,
 *       tabs: [
 *         { name: '未完结', count: 'unfinished', states: repairStateMap.options(['approving', 'running']) },
 *         { name: '全部', count: 'total', filter: repairStateMap.options() },
 *       ],
 *       filters: { accessMode: 1 },
 *       load: query => api.inHouse.repair.getList(query),
 *       loadCounts: api.getRecordNum,
 *       card: order => ({
 *         title: order.repNumber,
 *         lead: '设备名称',
 *         label: repairStateMap.label(order.state),
 *         rows: rows({ 设备名称: order.deviceName, 报修时间: order.createdTime }),
 *       }),
 *       open: ({ id }) => openPage('repairDetail', { id }),
 *     })
 *
 * The page is then `<OrderList :table="repairOrders" />`, with whatever it was opened for as `filters` and `start`.
 */
export interface OrderTable<Row extends object, Filters extends object> {
  /** Says what there is none of. */
  noun: string
  /** What can be done about that, where the page itself doesn't offer it. */
  hint?: string
  /**
   * Bill type of `billTypeEnu`, by which the list hears that a document has moved on. Where it holds documents of several
   * types, each tells its own as `billType`.
   */
  type?: number | readonly number[]
  /** People wait for what others do to these: they are loaded afresh whenever the page comes up. */
  renewsOnShow?: boolean
  tabs?: readonly OrderTab[]
  /** Whatever the list goes by beside its tabs, with the values at the start. It loads afresh when one changes. */
  filters?: Filters
  search?: OrderSearch<Filters>
  /** Shows the number of documents behind this word. */
  countName?: string
  /** What they are counted in, as people in 人; 条 where it isn't given. */
  countUnit?: string
  load: (query: Filters & Paging & { state?: number }, tab?: OrderTab) => Promise<RecordPage<Row> | null>
  /** For the tabs. A list beside them is loaded afresh as often, so that the two agree. */
  loadCounts?: (filters: Filters) => Promise<object | null>
  /** Is asked again when a document moves on: the label comes from its state, not from the time of loading. */
  card?: (row: Row) => OrderCard
  open?: (row: Row) => void
  /** What a document is known by; `id` where it isn't given. */
  idOf?: (row: Row) => Id | undefined
  /** Documents on one page. */
  size?: number
}

/* @__NO_SIDE_EFFECTS__ */
export const defineOrders = <Row extends object, Filters extends object = object>(
  table: OrderTable<Row, Filters>,
) => table
