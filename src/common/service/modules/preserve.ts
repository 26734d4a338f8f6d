import * as api from '@/common/api'
import { billTypeEnu, taskItemResultEnu, taskStateEnu } from '@/common/constant'
import { coverPreserveType, coverTaskItemResult, formatTaskItemStatus, timeObjFormat } from '@/common/help'
import { displayed, rows } from '../display'
import * as inspection from '../inspectionOperations'
import { listed, withoutSpinner, withSpinner } from '../operation'
import { getBillModel } from './approve'

const preserve = inspection.inspectionOperations(billTypeEnu.preserve)

export const getPreserveList = withoutSpinner(preserve.plans(api.getPreserveList))
export const getAstPreserveList = withoutSpinner(listed(api.getAstPreserveList))
/** A plan, and whether the user may decide on its transfers and accept its executed items. */
export const getPreserveDetail = withSpinner(async (params: api.ById) => {
  const plan = await api.getPreserveDetail(params)
  const bill = { billType: billTypeEnu.preserve, organId: plan.useOrganId, id: plan.id }
  const [approver, confirmer] = await Promise.all([
    getBillModel({ ...bill, authType: 'Hang' }),
    getBillModel({ ...bill, authType: 'preserve' }),
  ])
  return {
    ...plan,
    ...approver,
    isComfrimman: confirmer.isApproveman,
    ...inspection.planCards(plan, plan.planState),
    deviceInfo: { contentList: inspection.deviceRows(plan) },
    membInfoList: plan.membType === 1 ? rows({ 指定部门: plan.membName }) : plan.userInfos,
  }
})
export const approvePreserveTask = withSpinner(api.approvePreserveTask)
export const getPreserveGroupList = withSpinner(listed(api.getPreserveGroupList))
export const getPreserveGroupDetail = withSpinner(
  preserve.group(api.getPreserveGroupDetail, group =>
    rows({ 保养类型: coverPreserveType(group.preserveType) }),
  ),
)
export const getPreservePlanItemList = withSpinner(preserve.planItems(api.getPreservePlanItemList))

export const preserveVerification = withoutSpinner(api.preserveVerification)
export const getPreservePendingGroups = withSpinner(listed(api.getPreservePendingGroups))
export const getPreserveProList = withoutSpinner(preserve.executeItems(api.getPreserveProList))
export const getPreserveProDetail = withSpinner(async (params: api.ById) => {
  const item = await api.getPreserveProDetail(params)
  return { ...item, picList: inspection.listFile(item.pic), videoList: inspection.listFile(item.video) }
})
export const submitPreservePro = withSpinner(inspection.submission(api.submitPreservePro))
export const getTempPreserveList = withSpinner(api.getTempPreserveList)
export const submitTempPreservePro = withSpinner(inspection.tempSubmission(api.submitTempPreservePro))
export const transferPreserveTask = withSpinner(api.transferPreserveTask)
export const approveTransferPreserve = withSpinner(api.approveTransferPreserve)
export const confrimPreserveTaskItem = withSpinner(api.confrimPreserveTaskItem)

/** The items of a to-do with their results. */
export const getPreserveTaskItemList = withSpinner(
  displayed(
    (params: api.TaskItemQuery) => api.getPreserveTaskItemList(params),
    item => {
      const result = coverTaskItemResult(item.resultState)?.title
      const remark = item.resultState === taskItemResultEnu.normal ? '结果备注' : '异常原因'
      return {
        title: result,
        statusLabel: formatTaskItemStatus(item.itemState),
        contentList: [
          ...preserve.pointRows(item),
          ...rows({
            保养时间: item.finishTime,
            保养人: item.userName,
            保养结果: inspection.oneLine(result),
            [remark]: inspection.oneLine(item.annotation),
          }),
          ...inspection.mediaRows(item),
        ],
      }
    },
  ),
)

export const getPreserveRecordList = withoutSpinner(preserve.records(api.getPreserveRecordList))
/** The executions of one item. */
export const getPreserveRecordDetailList = withoutSpinner(
  preserve.executions(async (params: api.ExecutionQuery) => {
    const page = await api.getPreserveTaskItemList(params)
    return {
      ...page,
      records: page.records.map(record => ({
        ...record,
        executeResult: record.annotation || '-',
        actFinishTime: record.finishTime || '-',
        taskUsedTime: record.usedTime || '-',
        picList: inspection.listFile(record.pic),
        videoList: inspection.listFile(record.video),
      })),
    }
  }, formatTaskItemStatus),
)

/** The notice tells when the item was last changed, and shows no photo or video. */
export const getPreserveAbnormalPro = withoutSpinner(
  preserve.abnormalNotice(async (params: api.TaskItemDetailQuery) => {
    const item = await api.getPreserveTaskItem(params)
    return { ...item, realEndTime: item.updateTime, picList: undefined, videoList: undefined }
  }),
)
export const getAbnormalPreserveList = withSpinner(
  preserve.abnormalItems(
    async (params: Parameters<typeof api.getAbnormalPreserveList>[0]) => {
      const page = await api.getAbnormalPreserveList(params)
      return { ...page, records: page?.records ?? [] }
    },
    item => timeObjFormat(item.finishTime),
  ),
)

export const getPreserveTaskDetail = withSpinner(async (params: api.ById) => {
  const task = await api.getPreserveTaskDetail(params)
  return { ...task, isTranferring: task.taskState === taskStateEnu.transferring }
})
/** The tasks in progress, as options to choose from. */
export const getPreserveTaskWorkingList = withSpinner(async () =>
  (await api.getPreserveTaskWorkingList()).map(({ id, taskCreatedTime }) => ({
    value: String(id),
    name: `任务生成时间: ${timeObjFormat(taskCreatedTime)}`,
  })),
)
