import * as api from '@/common/api'
import { useCommonStore } from '@/store/modules/commonStore'
import { useLoginStore } from '@/store/modules/loginStore'
import { listed, withSpinner } from '../operation'

const repairModule = 97

/** Asks which modules the company has, and keeps whether its own repair orders are among them. */
export const getRepairAuth = withSpinner(async (header?: api.Header) => {
  const { tenantId = '' } = useLoginStore().userInfo
  const modules = await listed(api.getRepairAuth)({ id: tenantId }, header)
  useCommonStore().setIsShowRepair(modules.some(({ resourceId }) => Number(resourceId) === repairModule))
  return modules
})

export const assignRepairman = withSpinner(api.assignRepairman)
export const repairAuditHelp = withSpinner(api.repairAuditHelp)
