import type { ToolGrid, UserTool } from '@/components/userCentre/UserCentre.vue'
import type { Platform } from '@/platform/device'
import { navigateHelper } from '@/router'
import type { MenuResource } from '@/store/modules/authStore'
import type { Role } from '@/store/modules/loginStore'

interface RoleTool extends UserTool {
  /** The only role that has it. */
  role?: Role
  /** The menu resource that the user needs for it. */
  permission?: number
  /** The only platform without it. */
  notOn?: Platform
}

interface Viewer {
  role: Role
  permissions: Record<string, MenuResource>
  platform: string
}

const companyTool = (name: string, img: UserTool['img'], to: string, permission?: number): RoleTool => ({
  name,
  img,
  to,
  permission,
  role: 'companyUser',
})

const grids = (openAddresses: () => void): { label: string; tools: RoleTool[] }[] => [
  {
    label: '工具',
    tools: [
      companyTool('我的产品', 'myProductionIcon', navigateHelper.productionList, 807),
      companyTool('我的任务', 'myTaskIcon', navigateHelper.myTask),
      companyTool(
        '我的报修',
        'adminRepair',
        navigateHelper.router(navigateHelper.sevenDay, { type: 'myRepair' }),
      ),
      { name: '我的设备', img: 'minDeviceIcon', to: navigateHelper.quicklyDeviceList, role: 'privateUser' },
      { name: '地址管理', img: 'addressIcon', click: openAddresses },
      // An iPhone can't talk to the collectors.
      { name: '连接设备', img: 'connetcBlueToothIcon', to: '/pages/blueTooth/blueTooth', notOn: 'ios' },
      { name: '知识库', img: 'knowledgeLogo', to: navigateHelper.knowledgeIndex },
    ],
  },
  {
    label: '服务',
    tools: [
      { name: '推广', img: 'promoteIcon', to: navigateHelper.promote },
      { name: '联系客服', img: 'serviceLogo', to: navigateHelper.serviceSystem },
      { name: '意见反馈', img: 'feedbackIcon', to: navigateHelper.feedback },
      { name: '平台专家', img: 'expertIcon', to: navigateHelper.expert },
    ],
  },
  {
    label: '维保',
    tools: [companyTool('我的服务商', 'adminPark', navigateHelper.myServiceProvider, 783)],
  },
  {
    label: '平台备件',
    tools: [
      companyTool('采购明细', 'purchaseDetail', navigateHelper.userPurchaseDetail, 780),
      companyTool('备件申请', 'adminStock', navigateHelper.sparePurchaseList, 778),
      companyTool('出入库记录', 'inventoryLog', navigateHelper.inventoryLog, 784),
      companyTool('备件库存', 'spareStock', navigateHelper.spareInventory, 781),
    ],
  },
]

/** The tools of a company or lightweight user. */
export const toolsFor = ({ role, permissions, platform }: Viewer, openAddresses: () => void): ToolGrid[] =>
  grids(openAddresses).map(({ label, tools }) => ({
    label,
    tools: tools.filter(
      tool =>
        (!tool.role || tool.role === role) &&
        (!tool.permission || permissions[tool.permission]) &&
        (!tool.notOn || tool.notOn !== platform),
    ),
  }))
