import { imageHelper } from '@/common/image'
import { navigateHelper } from '@/router'
import { billTypeEnu } from './common'

/* By bill type. A type without an entry, or with an empty one, has no such page. */

type ByBillType = Readonly<Record<number, string | undefined>>

export const pendingCardTitle: ByBillType = {
  [billTypeEnu.check]: '点检',
  [billTypeEnu.patrol]: '巡检',
  [billTypeEnu.preserve]: '保养',
  [billTypeEnu.repair]: '维修',
  [billTypeEnu.maintenance]: '维护',
}

export const listNavigater: ByBillType = {
  [billTypeEnu.check]: navigateHelper.checkList,
  [billTypeEnu.patrol]: navigateHelper.patrolList,
  [billTypeEnu.preserve]: navigateHelper.preserveList,
  [billTypeEnu.repair]: navigateHelper.router(navigateHelper.repairList, { type: billTypeEnu.repair }),
  [billTypeEnu.out_repair]: navigateHelper.outRepairList,
}

export const executeNavigater: ByBillType = {
  [billTypeEnu.check]: navigateHelper.executeCheckPro,
  [billTypeEnu.patrol]: navigateHelper.executePatrolPro,
  [billTypeEnu.preserve]: navigateHelper.executePreservePro,
  [billTypeEnu.repair]: navigateHelper.submitRepair,
  [billTypeEnu.out_repair]: '',
}

export const detailNavigater: ByBillType = {
  [billTypeEnu.check]: navigateHelper.checkDetail,
  [billTypeEnu.patrol]: navigateHelper.patrolDetail,
  [billTypeEnu.preserve]: navigateHelper.preserveDetail,
  [billTypeEnu.repair]: navigateHelper.repairDetail,
  [billTypeEnu.out_repair]: navigateHelper.outRepairDetail,
}

export const approvePageNav: ByBillType = {
  ...detailNavigater,
  [billTypeEnu.device]: navigateHelper.deviceApprove,
  [billTypeEnu.verification]: navigateHelper.verificationApprove,
  [billTypeEnu.maintenance]: navigateHelper.repairDetail,
  [billTypeEnu.product]: navigateHelper.sparepartDetail,
  [billTypeEnu.stock_out]: navigateHelper.sparepartStockDetail,
  [billTypeEnu.stock_in]: navigateHelper.sparepartStockDetail,
}

export const summaryCardUrl: ByBillType = {
  [billTypeEnu.check]: imageHelper.checkIcon,
  [billTypeEnu.patrol]: imageHelper.patrolIcon,
  [billTypeEnu.preserve]: imageHelper.preserveIcon,
  [billTypeEnu.repair]: imageHelper.repairImg,
  [billTypeEnu.out_repair]: imageHelper.maintenanceIcon,
}
