import * as inspection from '../inspectionOperations'

export const getCheckList = inspection.planList('getEnableCheckListApi', 'getDisableCheckListApi')
export const getAstCheckList = inspection.assetPlans('getAstCheckListApi')
export const getCheckDetail = inspection.planDetail('getCheckDetailApi')
export const approveCheckTask = inspection.planApproval('approveCheckTaskApi')
export const getCheckProPartImg = inspection.partPictures('getCheckProPartImgApi')
export const getCheckGroupList = inspection.groupList('getCheckGroupListApi')
export const getCheckGroupDetail = inspection.groupDetail('getCheckGroupDetailApi')
export const getCheckItemList = inspection.groupItems('getCheckItemListApi')

export const runCheckTask = inspection.startCheck('runCheckTaskApi')
export const getCheckPendingGroups = inspection.pendingGroups('getCheckPendingGroupsApi')
export const getCheckProList = inspection.executeItems('getCheckProListApi')
export const getCheckTaskList = inspection.taskItems('getCheckTaskListApi')
export const getCheckProDetail = inspection.taskItemDetail('getCheckProDetailApi')
export const submitCheckPro = inspection.submission('submitCheckProApi')
/** `id`: the plan and the group, joined by "/". */
export const getTempCheckList = inspection.tempItems('getTempCheckListApi')
export const submitTempCheckPro = inspection.tempSubmission('submitTempCheckProApi')
export const transferCheckTask = inspection.transferRequest('transferCheckTaskApi')
export const approveCheckTransfer = inspection.transferDecision('approveCheckTransferApi')

export const getCheckRecordList = inspection.executionRecords('getCheckRecordListApi')
export const getCheckRecordDetailList = inspection.itemExecutions('getCheckRecordDetailListApi')
export const getCheckTaskHisList = inspection.abnormalHistory('getCheckTaskHisListApi')
export const getDeviceCheckList = inspection.assetTasks('getDeviceCheckListApi')
export const getCheckTaskDetail = inspection.taskDetail('getCheckTaskDetailApi')
