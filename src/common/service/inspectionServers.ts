import * as api from '@/common/api'
import { approveStatusEnu, billTypeEnu, planStatusEnu, taskItemResultEnu } from '@/common/constant'
import { existing } from './existing'

/*
 * The server operations of check, patrol and preserve, made to ask and answer alike: what the families send and name
 * differently is settled here, and nobody else needs to know which family he has.
 */

type Paged<T> = Promise<api.PageResult<T>>

interface AssetQuery extends api.Paging {
  assetId: api.Id
}

/** A group of a plan, by the ids that pages pass on. */
export interface GroupKey {
  /** The plan. */
  id: api.Id
  planGroupId: api.Id
}

type ItemKey = Pick<api.TaskItem, 'id' | 'taskItemId'>

export interface ExecutionItem extends api.TaskItem {
  /** Address of the part's picture, where the plan has none for all items. */
  picture?: string
}

export interface ItemResult {
  resultState: number
  /** The reason of an abnormal result, the remark on a normal one. */
  annotation: string
}

/** The result of an item that was due. */
export interface DueResult extends ItemResult {
  planId: api.Id
  item: ItemKey
  /** No other item is open. */
  finish: boolean
}

/** The result of an item outside the schedule. */
export interface TempResult extends ItemResult {
  item: api.TempItemList['tempPlanItems'][number]
}

export interface ItemExecution extends Omit<api.ItemExecution, 'taskUsedTime'> {
  /** Minutes, or a dash. */
  taskUsedTime?: number | string
  /** Preserve only: the item's own id, and the users who may accept it. */
  id?: api.Id
  approveMan?: api.Id[] | string
}

export interface InspectionServer {
  /** The plans in a state: 13 enabled, 14 disabled. */
  getList: (query: api.Paging & { status: api.Id }) => Paged<api.PlanRow>
  /** The enabled plans of a device. */
  getAstList: (query: AssetQuery) => Paged<api.PlanRow>
  getDetail: (plan: api.ById, header?: api.Header) => Promise<api.InspectionPlan>
  approveTask: (decision: api.ApprovalDecision) => Promise<void>
  /** The picture that a plan has for all its items; nobody is told when it fails. */
  getProPartImg?: (plan: api.ById) => Promise<api.UploadedFile[]>
  getGroupList: (query: api.GroupListQuery) => Promise<api.PlanGroup[]>
  getGroupDetail: (group: api.ById) => Promise<api.PlanGroupDetail>
  getItemList: (query: GroupKey & api.Paging & { planId?: api.Id }) => Paged<api.PlanItem>

  /** Answers something truthy when a task of the plan can be executed now. */
  verification: (planId: api.Id) => Promise<unknown>
  getPendingGroups: (plan: api.ById) => Promise<api.PendingGroup[]>
  getProList: (query: api.ExecuteItemQuery) => Promise<api.ExecuteItemList>
  getProDetail: (item: ItemKey) => Promise<ExecutionItem>
  submitPro: (result: DueResult) => Promise<void>
  getTempList: (group: GroupKey) => Promise<api.TempItemList>
  submitTempPro: (result: TempResult) => Promise<void>
  transferTask: (request: api.TransferRequest) => Promise<void>
  approveTransfer: (decision: api.TransferDecision) => Promise<void>

  /** The items that a to-do is about. */
  getTaskList: (query: api.TaskItemQuery) => Paged<api.TaskItem>
  /** The items of a plan that have been executed. */
  getRecordList: (query: api.PlanRecordQuery) => Paged<api.ExecutionRecord>
  /** The executions of one item. */
  getRecordDetailList: (query: api.ExecutionQuery) => Paged<ItemExecution>
  /** An abnormal item with its device. */
  getAbnormalPro: (item: api.ById) => Promise<api.TaskItem | null>
  /** The abnormal items in the history of a device. */
  getTaskHisList: (query: AssetQuery, header?: api.Header) => Paged<api.AbnormalTaskItem>
  /** The plans by which a device was inspected. */
  getDeviceRecordList: (query: AssetQuery) => Paged<api.PlanWorkRecord>
}

const isApproved = ({ approveStatus }: api.TransferDecision) => approveStatus === approveStatusEnu.approved

const alike = (server: typeof api.inspections.check): InspectionServer => ({
  ...server,
  getList: query =>
    Number(query.status) === planStatusEnu.disable
      ? server.getDisableList(query)
      : server.getEnableList(query),
  getAstList: query => server.getAstList({ ...query, state: planStatusEnu.enable }),
  getProPartImg: plan => server.getProPartImg(plan, api.background),
  getItemList: ({ id, planGroupId, current, size }) => server.getItemList({ id, planGroupId, current, size }),
  getProDetail: async ({ taskItemId }) => existing(await server.getProDetail({ id: taskItemId }), '任务项'),
  submitPro: ({ planId, item, ...result }) =>
    server.submitPro({ id: planId, taskItemId: item.taskItemId, ...result }),
  getTempList: ({ planGroupId }) => server.getTempList({ id: planGroupId }),
  submitTempPro: ({ item, ...result }) => server.submitTempPro({ planItemId: item.planItemId, ...result }),
  approveTransfer: decision =>
    server.approveTransfer({ ...decision, ...(isApproved(decision) && { ids: decision.taskItemIds }) }),
  getAbnormalPro: ({ id }) => server.getProDetail({ id, deviceInfo: true }),
  getTaskHisList: ({ assetId, ...paging }, header) => {
    const sorts = [{ column: 'update_time', asc: false }]
    const data = { assetId, resultState: taskItemResultEnu.abnormal, sorts }
    return server.getTaskHisList({ data, ...paging }, header)
  },
})

const check: InspectionServer = {
  ...alike(api.inspections.check),
  getTempList: ({ id, planGroupId }) => api.inspections.check.getTempList({ id: `${id}/${planGroupId}` }),
}

const patrol: InspectionServer = {
  ...alike(api.inspections.patrol),
  /** An item that belongs to no task yet gets an id of its own for each submission; if that fails nothing is sent. */
  async submitTempPro({ item, ...result }) {
    const taskItemId = item.taskItemId ?? (await api.getTempTaskId({ type: billTypeEnu.patrol }))
    await api.inspections.patrol.submitTempPro({ planItemId: item.planItemId, taskItemId, ...result })
  },
}

/** A file of a preserve record, listed as the other families list theirs. */
const listed = (file?: api.UploadedFile) =>
  file?.archivePath ? [{ ...file, viewPath: file.archivePath }] : undefined

const ownPreserve = api.inspections.preserve

const preserve: InspectionServer = {
  ...ownPreserve,
  getProPartImg: undefined,
  getList: ({ status, ...paging }) => ownPreserve.getList({ planState: status, ...paging }),
  getAstList: query => ownPreserve.getAstList({ ...query, planState: planStatusEnu.enable }),
  async getDetail({ id }, header) {
    const { planState, membName, useOrganId, drawPath, deviceName, assetNumber, ...plan } = existing(
      await ownPreserve.getDetail({ id }, header),
      '保养计划',
    )
    const planRefDevice = { useOrganId, drawPath, deviceName, assetNumber }
    return { ...plan, state: planState, organName: membName, planRefDevice }
  },
  getItemList: ({ planId = '', planGroupId, current, size }) =>
    ownPreserve.getItemList({ planId, planGroupId, current, size }),

  async getProDetail({ id }) {
    const item = existing(await ownPreserve.getProDetail({ id }), '任务项')
    return { ...item, picList: listed(item.pic), videoList: listed(item.video) }
  },
  async submitPro(given) {
    const { planId: _, item, resultState, ...result } = given
    await ownPreserve.submitPro({ id: item.id, result: resultState, ...result })
  },
  getTempList: ({ planGroupId }) => ownPreserve.getTempList({ id: planGroupId }),
  submitTempPro: ({ item, ...result }) =>
    ownPreserve.submitTempPro({ planItemId: item.planItemId, ...result }),
  approveTransfer: ({ taskItemIds, ...decision }) =>
    ownPreserve.approveTransfer({
      ...decision,
      ids: taskItemIds,
      ...(isApproved(decision) && { taskItemIds }),
    }),

  getTaskList: query => ownPreserve.getTaskList({ ...query, showDel: true }),
  getRecordList: query => ownPreserve.getRecordList({ ...query, showDel: true }),
  async getRecordDetailList(query) {
    const page = await ownPreserve.getTaskList({ ...query, showDel: true })
    return {
      ...page,
      records: page.records.map(record => ({
        ...record,
        executeResult: record.annotation,
        actFinishTime: record.finishTime || '-',
        taskUsedTime: record.usedTime || '-',
        picList: listed(record.pic),
        videoList: listed(record.video),
      })),
    }
  },
  async getAbnormalPro({ id }) {
    // The notice tells when the item was last changed, and shows no photo or video.
    const item = await ownPreserve.getTaskItem({ id, deviceInfo: true })
    return item && { ...item, realEndTime: item.updateTime, picList: undefined, videoList: undefined }
  },
  async getTaskHisList(query, header) {
    const page = await ownPreserve.getTaskHisList(query, header)
    const records = page.records.map(item => ({ ...item, actFinishTime: item.finishTime }))
    return { ...page, records }
  },
}

export const inspectionServers = { check, patrol, preserve }
