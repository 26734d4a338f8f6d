import type { CollectPoint } from '../inspection'
import * as inspection from '../inspectionOperations'
import { post, type Id } from '../operation'

export const getPatrolList = inspection.planList('getEnablePatrolListApi', 'getDisablePatrolListApi')
export const getAstPatrolList = inspection.assetPlans('getAstPatrolListApi')
export const getPatrolDetail = inspection.planDetail('getPatrolDetailApi')
export const approvePatrolTask = inspection.planApproval('approvePatrolTaskApi')
export const getPatrolProPartImg = inspection.partPictures('getPatrolProPartImgApi')
export const getPatrolGroupList = inspection.groupList('getPatrolGroupListApi')
export const getPatrolGroupDetail = inspection.groupDetail('getPatrolGroupDetailApi')
export const getPatrolItemList = inspection.groupItems('getPatrolItemListApi')

export const patrolVerification = inspection.startCheck('patrolVerificationApi')
export const getPatrolPendingGroups = inspection.pendingGroups('getPatrolPendingGroupsApi')
export const getPatrolProList = inspection.executeItems('getPatrolProListApi')
export const getPatrolTaskList = inspection.taskItems('getPatrolTaskListApi')
export const getPatrolProDetail = inspection.taskItemDetail('getPatrolProDetailApi')
export const submitPatrolPro = inspection.submission('submitPatrolProApi')
/** `id`: the group. */
export const getTempPatrolList = inspection.tempItems('getTempPatrolListApi')
export const submitTempPatrolPro = inspection.tempSubmission('submitTempPatrolProApi')
export const transferPatrolTask = inspection.transferRequest('transferPatrolTaskApi')
export const approvePatrolTransfer = inspection.transferDecision('approvePatrolTransferApi')

export const getPatrolRecordList = inspection.executionRecords('getPatrolRecordListApi')
export const getPatrolRecordDetailList = inspection.itemExecutions('getPatrolRecordDetailListApi')
export const getPatrolTaskHisList = inspection.abnormalHistory('getPatrolTaskHisListApi')
export const getDevicePatrolList = inspection.assetTasks('getDevicePatrolListApi')
export const getPatrolTaskWorkingList = inspection.workingTasks('getPatrolTaskWorkingListApi')
export const getPatrolTaskDetail = inspection.taskDetail('getPatrolTaskDetailApi')

/** One sample of the collector: "0x" and four hexadecimal digits for each axis. */
export interface VibrationSample {
  x: string
  y: string
  z: string
}

export interface VibrationUpload extends Pick<CollectPoint, 'collectorId' | 'collectorTypeId' | 'mainDoa'> {
  /** The task item; only this operation spells it in lower case. */
  taskid: Id
  assetId: Id
  /** Samples of all measurements. */
  data: VibrationSample[]
  /** Sampling frequency in hertz, such as "416". */
  freq: string
  samplingNum: number
  tenantId: Id
}

type Axis = 'X' | 'Y' | 'Z'

/** Analysis of the samples of one task item; without any fields while there are none. */
export type VibrationResult = Partial<
  Record<`${'mean' | 'rms' | 'pf' | 'kurtosis'}${Axis}`, number> &
    Record<`fft${Axis}` | 'freqDomianX' | 'timeDomainX' | 'x' | 'y' | 'z', number[]> & {
      gatherDate: string
      fs: number
      samplingNum: number
      mainDoa: string
      collectorTypeId: string
    }
>

export const updatePatrolCollectedData = post<void, VibrationUpload>('updatePatrolCollectedDataApi')
export const fetchCollectInfoData = post<VibrationResult, { taskId: Id }>('fetchCollectInfoApi')
export const fetchCollectEnable = post<unknown, { taskId: Id }>('fetchCollectEnableApi')
