import * as api from '@/common/api'
import type { Role } from '@/store/modules/loginStore'

/** The orders about a product, as each role may see them. */
export const recordLists: Record<Role, typeof api.getMftrRepairRecordPage> = {
  privateUser: api.getLightweightRepairRecordPage,
  companyUser: api.getMftrRepairRecordPage,
  admin: api.getAdminMftrRepairRecordPage,
}

/** What was asked for, by `subType`; anything else was maintenance. */
export const serviceNames: Record<number, string | undefined> = { 1: '维修', 2: '安装调试' }
