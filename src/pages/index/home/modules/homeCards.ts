import { outRepairStatusEnu } from '@/common/constant'
import { imageHelper, type ImageKey } from '@/common/image'
import type { PlanEntry } from '@/components/card/PlanCard.vue'
import { openPage, type QueryParams, type RouteKey } from '@/router'

const entry = (name: string, img: ImageKey, page: RouteKey, query?: QueryParams): PlanEntry => ({
  name,
  img: imageHelper[img],
  click: () => void openPage(page, query),
})

/** The states that have an entry of their own, and where the home page keeps how many products are in them. */
export const orderStates = [
  {
    name: '待维修',
    img: 'homeWaitRepair',
    state: outRepairStatusEnu.wait_repair,
    count: 'waitRepairCount',
  },
  { name: '维修中', img: 'homeRepairing', state: outRepairStatusEnu.repairing, count: 'repairingCount' },
  { name: '待验收', img: 'homeWaitCheck', state: outRepairStatusEnu.wait_check, count: 'waitCheckCount' },
] as const

type Counts = Partial<Record<string, number>>

/** Leads to the company's orders of each state; `counts` adds badges. */
const orderEntries = (page: RouteKey, counts: Counts = {}) => [
  ...orderStates.map(({ name, img, count }) => ({
    ...entry(name, img, page, { state: '未完结', current: name, accessMode: 2 }),
    dotNum: counts[count],
    isDot: false,
  })),
  entry('全部', 'homeAllIcon', page, { state: '全部', accessMode: 2 }),
]

/** What the company may use beside the user's own operations, by board item. */
export function homeCards(boardItems: Record<string, unknown>, productCounts: Counts) {
  const plans = [
    boardItems.check && entry('点检计划', 'homeCheckIcon', 'checkList'),
    boardItems.patrol && entry('巡检计划', 'homePatrolIcon', 'patrolList'),
    boardItems.preserve && entry('保养计划', 'homePreserveIcon', 'preserveList'),
  ].filter(Boolean) as PlanEntry[]

  return [
    { label: '内部维修', entries: boardItems.repair ? orderEntries('repairList') : [] },
    { label: '外部维修', entries: boardItems.outRepair ? orderEntries('outRepairList') : [] },
    { label: '计划管理', entries: plans },
    {
      label: '产品管理',
      entries: boardItems.manufacturerAsset ? orderEntries('productRepairList', productCounts) : [],
    },
  ].filter(({ entries }) => entries.length)
}
