import type { FaultRecord } from '@/common/api'
import { billTypeEnu, repairAllStatusMap } from '@/common/constant'
import { dayRange } from '@/common/help'
import * as service from '@/common/service'
import { defineOrders, type FilterGroup } from '@/components/list/orderTable'
import { openPage } from '@/router'

export const filters = {
  searchName: '',
  /** First and last day. */
  time: [] as string[],
  states: '',
  /** 1 newest first, 2 oldest first. */
  sortType: 1,
}
type Filters = typeof filters

const created: FilterGroup<Filters> = { title: '创建时间', prop: 'time' }

/** The stages that in-house orders and those to outside providers have in common. */
const stage: FilterGroup<Filters> = {
  title: '维修单状态',
  prop: 'states',
  options: [
    { text: '待分配', value: '37' },
    { text: '待接单', value: '703' },
    { text: '待维修', value: '705,38' },
    { text: '维修中', value: '707,31' },
    { text: '转派中', value: '706' },
    { text: '挂起中', value: '718,39' },
    { text: '待验收', value: '704,35' },
    { text: '待整改', value: '708' },
    { text: '整改中', value: '709' },
    { text: '已完结', value: '710,711,712,32,713,40,714,716' },
  ],
}

function createdWithin(days: readonly string[]) {
  const [startTime, endTime] = dayRange(days)
  return { startTime, endTime }
}

type Fault = FaultRecord & { title: string; contentList: service.DisplayRow[] }

const shared = {
  noun: '报修记录',
  type: [billTypeEnu.repair, billTypeEnu.out_repair],
  filters,
  countName: '故障数',
  idOf: ({ orderId }: Fault) => orderId,
  card: ({ title, state, contentList }: Fault) => ({
    title,
    label: repairAllStatusMap.label(state),
    rows: contentList,
  }),
  open({ billType, orderId: id }: Fault) {
    if (billType === billTypeEnu.repair) openPage('repairDetail', { id })
    if (billType === billTypeEnu.out_repair) openPage('outRepairDetail', { id })
  },
}

const search = { placeholder: '请输入设备名称、设备编号', prop: 'searchName' } as const

/** The orders that came of the company's faults in a period. */
export const companyOrders = defineOrders({
  ...shared,
  search: { ...search, groups: [stage, created] },
  load: ({ searchName: deviceName, time, ...query }: Filters) =>
    service.getSevenDayFailureList({ ...query, ...createdWithin(time), deviceName }),
})

/** The faults that the signed-in user has reported. */
export const ownReports = defineOrders({
  ...shared,
  search: { ...search, groups: [created] },
  load: ({ time, ...query }: Filters) => service.getMyFailureList({ ...query, ...createdWithin(time) }),
})
