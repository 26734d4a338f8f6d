import * as api from '@/common/api'
import { billTypeEnu } from '@/common/constant'
import { displayed } from '../display'
import * as inspection from '../inspectionOperations'
import { listed, withoutSpinner, withSpinner } from '../operation'

const check = inspection.inspectionOperations(billTypeEnu.check)

export const getCheckList = withoutSpinner(check.plans(api.getCheckList))
export const getAstCheckList = withoutSpinner(listed(api.getAstCheckList))
export const getCheckDetail = withSpinner(check.plan(api.getCheckDetail))
export const approveCheckTask = withSpinner(api.approveCheckTask)
export const getCheckGroupList = withSpinner(listed(api.getCheckGroupList))
export const getCheckGroupDetail = withSpinner(check.group(api.getCheckGroupDetail))
export const getCheckItemList = withoutSpinner(check.planItems(api.getCheckItemList))

export const runCheckTask = withSpinner(api.runCheckTask)
export const getCheckPendingGroups = withSpinner(listed(api.getCheckPendingGroups))
export const getCheckProList = withSpinner(check.executeItems(api.getCheckProList))
/** These cards leave out the method. */
export const getCheckTaskList = withoutSpinner(
  displayed(check.taskItems(api.getCheckTaskList), item => ({ contentList: item.contentList.slice(0, 3) })),
)
export const getCheckProDetail = withSpinner(({ taskItemId }: Pick<api.TaskItem, 'taskItemId'>) =>
  api.getCheckProDetail({ id: taskItemId }),
)
export const submitCheckPro = withSpinner(inspection.submission(api.submitCheckPro))
export const getTempCheckList = withSpinner(api.getTempCheckList)
export const submitTempCheckPro = withSpinner(inspection.tempSubmission(api.submitTempCheckPro))
export const transferCheckTask = withSpinner(api.transferCheckTask)
export const approveCheckTransfer = withSpinner(api.approveCheckTransfer)

export const getCheckRecordList = withoutSpinner(check.records(api.getCheckRecordList))
export const getCheckRecordDetailList = withoutSpinner(check.executions(api.getCheckRecordDetailList))
export const getCheckAbnormalPro = withoutSpinner(check.abnormalNotice(api.getCheckProDetail))
/** The time of completion stays as the server writes it. */
export const getCheckTaskHisList = withSpinner(
  check.abnormalItems(api.getCheckTaskHisList, item => item.actFinishTime),
)
