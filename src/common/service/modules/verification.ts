import * as api from '@/common/api'
import { billTypeEnu } from '@/common/constant'
import { coverVerificatonStatus } from '@/common/help'
import { rows } from '../display'
import { withoutSpinner, withSpinner } from '../operation'
import { getBillModel } from './approve'

/** The plan to have a device verified, for those who decide on it. */
export const getVerificationDetail = withoutSpinner(async (params: api.ById) => {
  const plan = await api.getVerificationDetail(params)
  const { id, useOrganId: organId, regularStartTime, regularEndTime } = plan
  const bill = { billType: billTypeEnu.verification, organId, id }
  const { pendingTaskId } = await getBillModel({ ...bill, authType: 'approve' })
  return {
    ...plan,
    pendingTaskId,
    isApproveman: plan.executeFlag,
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
})
export const approveVerification = withSpinner(api.approveVerification)
