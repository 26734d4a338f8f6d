import * as api from '@/common/api'
import { billTypeEnu } from '@/common/constant'
import { coverVerificatonStatus } from '@/common/help'
import { rows } from '../display'
import { existing } from '../existing'
import { getBillModel } from './approve'

/** The plan to have a device verified, for those who decide on it. */
export const getVerificationDetail = async (params: api.ById) => {
  const plan = existing(await api.getVerificationDetail(params), '检定计划')
  const { regularStartTime, regularEndTime } = plan
  return {
    ...plan,
    state: plan.planState,
    labelInfo: coverVerificatonStatus(plan.planState),
    taskInfo: rows({
      计划名称: plan.planName,
      计划时间: regularEndTime ? `${regularStartTime}至${regularEndTime}` : regularStartTime,
      计划描述: plan.description,
    }),
    deviceInfo: rows({
      设备主图: { type: 'image', content: plan.drawPath },
      设备名称: plan.deviceName,
      设备编号: plan.assetNumber,
      使用部门: plan.useOrganName,
    }),
    membInfo: rows({
      员工编号: plan.empno,
      员工姓名: plan.membName,
      手机号: { type: 'phone', content: plan.phone },
      部门: plan.organName,
      职位: plan.positionsName,
    }),
  }
}

/** The plan itself says whether the user decides on it, the flow for which task. */
export async function getVerificationApprover({
  id,
  useOrganId: organId,
  executeFlag: isApproveman,
}: Pick<api.VerificationPlan, 'id' | 'useOrganId' | 'executeFlag'>) {
  const bill = { billType: billTypeEnu.verification, organId, id }
  const { pendingTaskId } = await getBillModel({ ...bill, authType: 'approve' })
  return { isApproveman, pendingTaskId }
}
