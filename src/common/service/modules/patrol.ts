import * as api from '@/common/api'
import { billTypeEnu } from '@/common/constant'
import { timeObjFormat } from '@/common/help'
import { useCommonStore } from '@/store/modules/commonStore'
import * as inspection from '../inspectionOperations'
import { listed, withoutSpinner, withSpinner } from '../operation'

const patrol = inspection.inspectionOperations(billTypeEnu.patrol)

export const getPatrolList = withoutSpinner(patrol.plans(api.getPatrolList))
export const getAstPatrolList = withoutSpinner(listed(api.getAstPatrolList))
export const getPatrolDetail = withSpinner(patrol.plan(api.getPatrolDetail))
export const approvePatrolTask = withSpinner(api.approvePatrolTask)
export const getPatrolGroupList = withSpinner(listed(api.getPatrolGroupList))
export const getPatrolGroupDetail = withSpinner(patrol.group(api.getPatrolGroupDetail))
export const getPatrolItemList = withoutSpinner(patrol.planItems(api.getPatrolItemList))

export const patrolVerification = withoutSpinner(api.patrolVerification)
export const getPatrolPendingGroups = withSpinner(listed(api.getPatrolPendingGroups))
export const getPatrolProList = withSpinner(patrol.executeItems(api.getPatrolProList))
export const getPatrolTaskList = withoutSpinner(patrol.taskItems(api.getPatrolTaskList))
export const getPatrolProDetail = withSpinner(({ taskItemId }: Pick<api.TaskItem, 'taskItemId'>) =>
  api.getPatrolProDetail({ id: taskItemId }),
)
export const submitPatrolPro = withSpinner(inspection.submission(api.submitPatrolPro))
export const getTempPatrolList = withSpinner(api.getTempPatrolList)
const sendTempItem = inspection.tempSubmission(api.submitTempPatrolPro)
/** An item that belongs to no task yet gets an id of its own for each submission; if that fails nothing is sent. */
export const submitTempPatrolPro = withSpinner(async (item: inspection.TempItem) => {
  const taskItemId = item.taskItemId ?? (await api.getTempTaskId({ type: billTypeEnu.patrol }))
  return sendTempItem({ ...item, taskItemId })
})
export const transferPatrolTask = withSpinner(api.transferPatrolTask)
export const approvePatrolTransfer = withSpinner(api.approvePatrolTransfer)

export const updatePatrolCollectedData = withSpinner(api.updatePatrolCollectedData)
export const fetchCollectInfoData = withSpinner(api.fetchCollectInfoData)
export const fetchCollectEnable = withoutSpinner(api.fetchCollectEnable)

/** Marks an execution that has vibration data. Nobody waits for it, and one that can't be asked stays unmarked. */
async function markCollected(taskId: api.Id) {
  const enable = await fetchCollectEnable({ taskId }, api.background).catch(() => false)
  if (enable) useCommonStore().setPatrolCollectIcons({ id: taskId, enable: true })
}

export const getPatrolRecordList = withoutSpinner(patrol.records(api.getPatrolRecordList))
export const getPatrolRecordDetailList = withoutSpinner(
  patrol.executions(async (params: Parameters<typeof api.getPatrolRecordDetailList>[0]) => {
    const page = await api.getPatrolRecordDetailList(params)
    for (const { taskItemId } of page.records) void markCollected(taskItemId)
    return page
  }),
)
export const getPatrolAbnormalPro = withoutSpinner(patrol.abnormalNotice(api.getPatrolProDetail))
export const getPatrolTaskHisList = withSpinner(
  patrol.abnormalItems(api.getPatrolTaskHisList, item => timeObjFormat(item.actFinishTime)),
)
