import { computed } from 'vue'
import * as api from '@/common/api'
import { billTypeEnu } from '@/common/constant'
import type { ImageKey } from '@/common/image'
import { navigateHelper } from '@/router'
import { useAuthStore } from '@/store/modules/authStore'
import { useHomeStore } from '@/store/modules/homeStore'
import { useLoginStore } from '@/store/modules/loginStore'

export interface CommonOperation {
  /** Names the operation in the stored order and in the counts. */
  prop: string
  name: string
  img: ImageKey
  /** The board item that the company needs for it. */
  boardItem?: string
  to: string
}

const pendingList = (typeId: number) => navigateHelper.router(navigateHelper.pendingList, { typeId })

const catalogue: readonly CommonOperation[] = [
  { prop: 'toDoList', name: '待审批', img: 'pendingApproveIcon', to: navigateHelper.approveList },
  {
    prop: 'toDoTaskCheck',
    name: '待点检',
    img: 'pendingCheckIcon',
    boardItem: 'check',
    to: pendingList(billTypeEnu.check),
  },
  {
    prop: 'toDoTaskPatrol',
    name: '待巡检',
    img: 'pendingPatrolIcon',
    boardItem: 'patrol',
    to: pendingList(billTypeEnu.patrol),
  },
  {
    prop: 'toDoTaskPreserve',
    name: '待保养',
    img: 'pendingPreserveIcon',
    boardItem: 'preserve',
    to: pendingList(billTypeEnu.preserve),
  },
  {
    prop: 'toDoTaskRepair',
    name: '内部维修',
    img: 'pendingRepairIcon',
    boardItem: 'repair',
    to: pendingList(billTypeEnu.repair),
  },
  {
    prop: 'toDoTaskOutRepair',
    name: '外部维修',
    img: 'pendingOutRepairIcon',
    boardItem: 'outRepair',
    to: navigateHelper.router(navigateHelper.outRepairList, { current: '待维修', accessMode: 1 }),
  },
  { prop: 'repairMan', name: '维修员管理', img: 'pendingRepairManIcon', to: navigateHelper.repairmanList },
  { prop: 'knowledge', name: '知识库', img: 'pendingKnowledgeIcon', to: navigateHelper.knowledgeIndex },
]

const defaultOrder = {
  toDoList: 1,
  toDoTaskCheck: 2,
  toDoTaskPatrol: 3,
  toDoTaskRepair: 4,
  toDoTaskOutRepair: 5,
}

/** Nothing for a user who has never had an order, or one that can't be read. */
function readOrder(text?: string | null) {
  try {
    return (JSON.parse(text || 'null') ?? undefined) as Record<string, number> | undefined
  } catch {
    return undefined
  }
}

/** Asks what the company may use. */
export async function loadHomePermission() {
  const { tenantId = '' } = useLoginStore().userInfo
  const boardItems = await api.getDashboardResource({ tenantId })
  useAuthStore().setHomePermission(
    Object.fromEntries((boardItems ?? []).map(item => [item.boardItemCode, item])),
  )
}

let latestOrder = 0

/** The user's own choice of operations, which the home page and the page that edits it share. */
export function useCommonOperations() {
  const auth = useAuthStore()
  const home = useHomeStore()

  /** What the company may use. */
  const available = computed(() =>
    catalogue.filter(({ boardItem }) => !boardItem || auth.homePermission?.[boardItem]),
  )
  const commonList = computed(() => {
    const order = home.operationOrder ?? {}
    return available.value
      .filter(({ prop }) => order[prop])
      .toSorted((one, other) => order[one.prop]! - order[other.prop]!)
  })

  async function saveOrder(order: Record<string, number>) {
    latestOrder++
    await api.setHomeCommonOperConfig({ extJson: JSON.stringify(order) }, api.quiet)
    home.operationOrder = order
  }

  async function getList() {
    const thisOrder = ++latestOrder
    const order = readOrder(await api.getHomeCommonOperConfig())
    if (thisOrder !== latestOrder) return
    if (order) home.operationOrder = order
    else await saveOrder(defaultOrder)
  }

  return { available, commonList, getList, saveOrder }
}
