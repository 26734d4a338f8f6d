import { byCity } from '../byCity'
import { get, post, put, type ById, type Id, type PageResult, type Paging } from '../operation'
import type { UploadedFile } from '../types'
import type { ApprovalDecision } from './approve'
import type { Repairer } from './team'

export interface AssistFile extends UploadedFile {
  archiveFileName?: string
}

/** An order by which an out-repair team asks the park operator for help. */
export interface AssistOrder {
  orderHelpId: Id
  helpNumber: string
  /** 801 to be confirmed, 802 to be handled, 803 awaits approval, 804 cancelled, 805 completed. */
  state: number
  billTypeId: Id
  supplyUserId: Id
  supplyUserName: string
  repairTeamName: string
  createdTime: string
  helpReason: string
  attachmentImages?: AssistFile[]
  /** The out-repair order that needs help, and what it is about. */
  id: Id
  orderType: number
  repNumber: string
  companyName: string
  deviceName: string
  assetNumber: string
  faultDesc: string
  fileImages?: AssistFile[]
  fileVideos?: AssistFile[]
  /** Recommended supplier. */
  recommend?: string
  remark?: string
  /** Users who may confirm the order, and who may handle it. */
  assistantConfirms?: Id[]
  assistantHandlers?: Id[]
  helpUser?: Repairer[]
}

export type AssistRow = Pick<
  AssistOrder,
  'orderHelpId' | 'helpNumber' | 'state' | 'supplyUserName' | 'repairTeamName' | 'createdTime' | 'companyName'
>

/** How a help order is handled. Amounts are in fen. */
export interface AssistHandling {
  projectName?: string
  price?: number
  /** Below 0: none. */
  num?: number
  money?: number
  supplierName?: string
  supplierPhone?: string
  confirmRemark?: string
  fileImages?: AssistFile[]
  fileVideos?: AssistFile[]
  helpUser?: Repairer[]
  /** The assistants as the form edits them; one without `userId` is from outside the platform. */
  outRepairManInfoVOS?: Repairer[]
}

export interface OutsideAssistant {
  helperName: string
  phone: string
  /** One entry: 1 mechanical, 2 electrical. */
  repUserType: Id[]
  repUserTypeName: string
}

interface AssistantChoice {
  orderHelpId: Id
  /** User ids of assistants on the platform. */
  repUserId?: Id[]
  outRepairManBackForms?: OutsideAssistant[]
}

export interface AssistHandlingSubmission extends AssistantChoice {
  state: 'conform'
  projectName: string
  /** In fen, like `money`. */
  price: Id
  money: Id
  num: Id
  supplierName: string
  supplierPhone: string
  picFiles: AssistFile[]
  videoFiles: AssistFile[]
  remark: string
}

export interface InsiderQuery extends Paging {
  search?: string
  repUserType?: Id
  goodAt?: Id
  tenantId?: Id
  areaCode?: string
  /** 1 idle, 2 has orders. */
  workingState?: Id
}

const root = '/out-repair/api/app/out_repair_help_order/v1'

export const queryAssistList = get<PageResult<AssistRow>, { page: number; limit: number; state?: Id }>(
  `${root}/query/page/{page}/{limit}`,
)
export const assistDetail = get<AssistOrder, ById>(`${root}/query/info/{id}`)
export const assistInfo = get<AssistHandling, { orderHelpId: Id }>(`${root}/query/handle/info/{orderHelpId}`)
export const assistVia = put<void, { orderHelpId: Id; remark: string; recommend: string }>(
  `${root}/confirm/update/via`,
)
export const assistRefuse = put<void, { orderHelpId: Id; confirmRefuse: string }>(
  `${root}/confirm/update/refuse`,
)
export const assistDeal = post<void, AssistHandlingSubmission>(`${root}/help_handle`)
export const assistCancel = put<void, { orderHelpId: Id }>(`${root}/cancel/{orderHelpId}`)
export const assistAudit = put<void, ApprovalDecision & { taskId: Id; orderHelpId: Id }>(`${root}/audit`)
export const assistSupply = put<void, AssistantChoice>(`${root}/add/repair_man`)

/** Repairmen of the platform. */
export const getInsiders = get<PageResult<Repairer>, InsiderQuery>(
  '/out-repair/api/user/app/v1/search/page',
  { send: byCity },
)
