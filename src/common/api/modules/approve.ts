import { get, namedPost, nothing, post, quiet, type Id, type PageResult, type Paging } from '../operation'
import type { UploadedFile } from '../types'

/* Approvals of the company system */

/** Who may do what with a document now, by user id, and the flow's task for it. */
export interface BillModel {
  approveUser?: Id[]
  approveMan?: Id[]
  preserveMan?: Id[]
  checkMan?: Id[]
  disMan?: Id[]
  taskId: Id
}

interface Bill {
  billType: Id
  id: Id
}

export const getBillModel = post<BillModel | null, Bill & { organId: Id }>(
  '/dmp-flowable/api/dmpFlow/selectBillModel/{billType}/{organId}/{id}',
  { send: nothing, header: quiet },
)

/** One approver's own decision within a step. */
export interface ApprovalTask {
  name: string
  approvedUser: Id
  auditTime?: string
  approved?: boolean
  comments?: string
}

export interface ApprovalStep {
  /** The approvers, joined by "|". */
  name: string
  /** Who decided. */
  approvedUserName?: string
  positionsName?: string
  /** When the step was decided; empty while it is open. */
  auditTime?: string
  approved?: boolean
  comments?: string
  /** The flow has reached the step. */
  executed?: boolean
  taskId?: Id
  nodeId?: Id
  /** User ids of the approvers, joined by commas: the old flow says `userName`, the new one `approvedUsers`. */
  userName?: string
  approvedUsers?: string
  /** "AND": every approver must agree; otherwise one is enough. */
  mode?: string
  taskInstances?: ApprovalTask[]
  /** On the first step: who started the flow. */
  startUserId?: Id
}

export interface CopyUser {
  userId: Id
  nickname: string
  userUrl?: string
}

/** An approval of a document: running, finished, or the model of one that a submission would start. */
export interface ApprovalFlowItem {
  /** −1 not started, 100 started, 200 running, 300 refused, 400 approved, 500 waiting. */
  approveStatus: number
  auditVOS: ApprovalStep[]
  createdName: string
  createdPositionsName?: string
  createdTime: string
  /** On whose behalf somebody else started it. */
  additionalName?: string
  /** The last approver. */
  approvedUserName?: string
  auditTime?: string
  /** Reason of a refusal. */
  comments?: string
  ccUsers?: CopyUser[]
  fileArchives?: UploadedFile[]
  insId?: Id
  /** Purchases: 1 request, 2 seal, 3 payment, 4 write-off. */
  auditType?: number
  price?: number
}

export const getApproveHisList = get<PageResult<ApprovalFlowItem>, Bill & Paging>(
  '/dmp-flowable/api/dmpFlow/audit/query/history/{billType}/{id}',
)

/** A decision on the open step of an approval. */
export interface ApprovalDecision {
  id: Id
  /** The flow's task that the decision settles: the document's bill model names it. */
  taskId: Id
  /** 400 agrees, 300 refuses. */
  approveStatus: number
  remark?: string
}

/** A decision made in the approval form. */
export interface ApprovalFormDecision extends ApprovalDecision {
  copyUserList?: CopyUser[]
  /** Those whom the flow names by itself. */
  defaultUserList?: CopyUser[]
  files?: UploadedFile[]
}

/* Approvals of the admin system */

/** The document behind an approval of the admin system; which fields it has depends on the kind. */
export interface AdminApprovalDocument {
  id?: Id
  stockId?: Id
  orderHelpId?: Id
  orderType?: number
  state?: number
  subBillType?: number
  urgency?: number
  urgencyName?: string
  supplyUserName?: string
  applyUnit?: string
  applicationTime?: string
  totalTruePrice?: number
  auditPrice?: number
  content?: string
  userName?: string
  applicantTime?: string
  reason?: string
  repairTeamName?: string
  createdTime?: string
  helpReason?: string
  companyName?: string
  /** In fen. */
  totalPrice?: number
  repUserName?: string
  applyTime?: string
  transferReason?: string
  deviceName?: string
  teamName?: string
  applyReason?: string
  applicant?: string
}

export interface AdminApproval {
  toDoListId: Id
  toDoId: Id
  /** Bill type of the document. */
  typeId: number
  /** What is pending. */
  state: number
  /** Some kinds have nothing to tell. */
  extJson?: AdminApprovalDocument
}

export interface AdminApprovalQuery extends Paging {
  /** Bill types, joined by commas. */
  typeIds?: string
  /** 1 started by me, 2 waiting for me, 3 handled by me. */
  handleState?: number
  createdBy?: string
  startCreatedTime?: string
  endCreatedTime?: string
  /** 1 newest first, 0 oldest first. */
  sort?: number
}

export const getApproveListPage = get<PageResult<AdminApproval>, AdminApprovalQuery>(
  '/backlog/app/api/to/do/list/query/page/scope',
)
/** The running approval of a document, if there is one. */
export const queryAuditTaskIdList = get<ApprovalFlowItem | null, Bill>(
  '/dmp-flowable/api/backFlow/audit/query/list/{billType}/{id}',
  { send: nothing },
)
export const queryAuditHistoryList = get<PageResult<ApprovalFlowItem>, Bill>(
  '/dmp-flowable/api/backFlow/audit/query/history/{billType}/{id}',
  { send: nothing },
)
export const queryV2AuditHistoryList = get<PageResult<ApprovalFlowItem>, Bill>(
  '/dmp-flowable/api/backFlow/v2/audit/query/history/{billType}/{id}',
  { send: nothing },
)

interface UrgeRequest {
  billId: Id
  billTypeId: Id
  insId: Id
  nodeId: Id
  /** User ids, joined by commas. */
  approvedUsers: string
}

export const queryUrge = get<{ urgeEnable: boolean }, { insId: Id; nodeId: Id }>(
  '/dmp-flowable/api/backFlow/v2/query/urge',
)
export const flowUrge = post<void, UrgeRequest>('/dmp-flowable/api/backFlow/v2/urge')

interface FlowModelQuery {
  billType: Id
  /** 1 request, 2 seal, 3 payment, 4 write-off. */
  subBillType: number
  teamTenantId: Id
}

/** The flow that a submission would start; without steps none is set up. */
export const queryModel = namedPost<
  Partial<ApprovalFlowItem>,
  FlowModelQuery & { conditions: { totalTruePrice: number } }
>('/dmp-flowable/api/backFlow/v2/query/model/nodes')
export const getApprovalData = namedPost<unknown, Bill>(
  '/dmp-flowable/api/backFlow/selectOne/{billType}/{id}',
  { send: nothing, header: quiet },
)
/** Without `subFlows` the repair team may not apply for spare purchases. */
export const getNewApprovalData = namedPost<{ subFlows?: unknown[] }, FlowModelQuery>(
  '/dmp-flowable/api/backFlow/v2/selectOne',
  { header: quiet },
)
