import * as api from '@/common/api'
import { billTypeEnu, pendingTypeEnu } from '@/common/constant'
import { coverApproveTaskTitle, timeFormat, timeObjFormat } from '@/common/help'
import { showYuan } from '@/common/utils'
import { addDisplay, rows, type DisplayRow, type RowContent } from '../display'

interface TaskCard {
  taskTitle?: string
  assetId?: api.Id
  planId?: api.Id
  contentItem?: DisplayRow[]
}

/** The inspections and repairs that wait for the user. */
export const getPendingTask = async (query: api.TodoTaskQuery, header?: api.Header) =>
  addDisplay(await api.getPendingTask(query, header), ({ typeId, extJson }): TaskCard => {
    if (!extJson) return {}
    const { deviceName, planName, assetId, planId, assetNumber, desc, dueTime } = extJson
    const isRepair = typeId === billTypeEnu.repair
    return {
      taskTitle: isRepair ? deviceName : planName,
      assetId,
      planId,
      contentItem: rows({
        设备名称: isRepair ? undefined : deviceName,
        设备编号: assetNumber,
        故障描述: desc,
        维修期限: dueTime,
      }),
    }
  })

type Details = NonNullable<api.TodoApproval['extJson']>
type ApprovalRows = (approval: api.TodoApproval, details: Details) => Record<string, RowContent>

const productOrder: ApprovalRows = (_, details) => ({
  产品名称: details.mftrDeviceName || '-',
  出厂编码: details.mftrAssetNumber || '-',
  故障现象: details.faultDesc || '-',
  创建时间: timeFormat(details.createdTime) || '-',
  报修企业: details.companyName || '-',
})

const newDevice: ApprovalRows = ({ createdTime, createdBy }, { deviceName }) => ({
  设备名称: deviceName || '-',
  创建时间: createdTime || '-',
  创建人: createdBy || '-',
})

const productPayment: ApprovalRows = (approval, details) => ({
  ...productOrder(approval, details),
  报修金额: details.totalPrice === undefined ? undefined : showYuan(details.totalPrice),
})

const helpRequest: ApprovalRows = ({ createdBy }, { deviceName, assetNumber, faultDesc, helpReason }) => ({
  设备名称: deviceName,
  设备编号: assetNumber,
  故障描述: faultDesc,
  申请原因: helpReason,
  申请人: createdBy,
})

/** What is shown of the approvals that have rows of their own, by what is pending and the type of the document. */
const approvalRows: Record<number, Record<number, ApprovalRows | undefined> | undefined> = {
  [pendingTypeEnu.pending]: { [billTypeEnu.device]: newDevice },
  [pendingTypeEnu.assign]: { [billTypeEnu.production]: productOrder },
  [pendingTypeEnu.payment]: { [billTypeEnu.production]: productPayment },
  [pendingTypeEnu.support]: { [billTypeEnu.repair]: helpRequest },
}

const movements: Record<number, string | undefined> = {
  [billTypeEnu.stock_in]: '入库',
  [billTypeEnu.stock_out]: '出库',
}

const otherRows: ApprovalRows = ({ typeId, createdTime, createdBy }, details) => {
  const movement = movements[typeId] ?? ''
  const isOrder = typeId === billTypeEnu.repair || typeId === billTypeEnu.out_repair
  return {
    计划名称: details.planName,
    设备名称: details.deviceName,
    设备编号: details.assetNumber,
    设备部门: details.organName,
    [`${movement}单号`]: details.orderNum,
    [`${movement}申请人`]: details.applicant,
    故障描述: details.faultDesc,
    申请时间: details.applicationTime,
    报修时间: timeObjFormat(details.reportTime),
    维修期限: timeObjFormat(details.repExpEndTime),
    创建时间: timeObjFormat(createdTime),
    创建人: (isOrder ? details.createdBy : createdBy) || '-',
    责任人: details.responsible,
  }
}

/** The decisions that wait for the user. */
export const getApproveTask = async (query: api.TodoApprovalQuery, header?: api.Header) =>
  addDisplay(await api.getApproveTask(query, header), approval => {
    const details = approval.extJson ?? {}
    const { state, typeId } = approval
    const describe = approvalRows[state]?.[typeId] ?? otherRows
    return {
      taskTitle: coverApproveTaskTitle(state, typeId),
      taskId: details.taskId,
      contentItem: rows(describe(approval, details)),
    }
  })
