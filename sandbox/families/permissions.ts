import * as api from '@/common/api'
import type { Backend } from '../backend'
import { refuse } from '../envelope'
import type { User } from '../world'
import { maySee } from '../world/users'

/** Menu resources of the company system. Those of `everyone` need no special right. */
const menuResources = {
  everyone: {
    682: '点检异常报修',
    683: '点检内部报修',
    685: '巡检异常报修',
    686: '巡检内部报修',
    688: '保养异常报修',
    689: '保养内部报修',
  },
  managers: {
    97: '内部维修',
    457: '转单审核',
    627: '修改维修期限',
    642: '外部维修',
    684: '点检外部报修',
    687: '巡检外部报修',
    690: '保养外部报修',
    746: '催促师傅',
    751: '预警报修',
    753: '维修转外',
    778: '备件申请',
    779: '取消维修单',
    780: '采购明细',
    781: '备件库存',
    783: '我的服务商',
    784: '出入库记录',
    807: '我的产品',
    808: '申请备件',
  },
}

/** Menu resources of the admin system. */
const adminResources = {
  335: '取消采购',
  341: '商城预下单',
  454: '取消协助申请',
  457: '转单审核',
  471: '备件采购',
  501: '驳回采购确认',
  540: '采购历史与建议',
}

const boardItems = {
  repair: '内部维修',
  outRepair: '外部维修',
  manufacturerAsset: '产品管理',
  check: '点检',
  patrol: '巡检',
  preserve: '保养',
}

/** Modules that a company has booked: repair, check, patrol, preserve and after-sales. */
const modules = [97, 32, 55, 74, 789]

const resources = (names: Record<number, string>, path: string) =>
  Object.entries(names).map(([id, name]) => ({ id: Number(id), name, path }))

function checkCompany(user: User, tenantId: unknown) {
  if (Number(tenantId) !== user.tenantId) refuse('无权查看其他企业的数据')
}

/** What the signed-in user and his company may use. */
export function permissions({ world, serve }: Backend) {
  serve(api.getAppAuth, ({ user }) =>
    resources(
      user.manager ? { ...menuResources.everyone, ...menuResources.managers } : menuResources.everyone,
      '/app/index',
    ),
  )
  serve(api.getAuthorizationInfo, () => resources(adminResources, '/app'))
  serve(api.getDashboardResource, ({ user, sent }) => {
    checkCompany(user, sent.tenantId)
    return Object.entries(boardItems).map(([boardItemCode, boardItemName]) => ({
      boardItemCode,
      boardItemName,
    }))
  })
  serve([api.getRepairAuth, api.getCompanyResource], ({ user, sent }) => {
    checkCompany(user, sent.id)
    return modules.map(resourceId => ({ resourceId }))
  })
  serve(api.getDepartmentList, ({ user }) => world.departments.filter(department => maySee(user, department)))
}
