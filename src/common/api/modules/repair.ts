import type { Header } from '../http'
import { del, get, nothing, post, put, type ById, type Id, type PageResult, type Paging } from '../operation'
import type { UploadedFile } from '../types'
import type { ApprovalDecision } from './approve'
import type { SparePart } from './sparepart'

/** A row of a list of in-house orders. */
export interface RepairOrderRow {
  id: Id
  /** Order number. */
  repNumber: string
  /** `repairStatusEnu` */
  state: number
  deviceName: string
  faultDesc: string
  /** Time of the report. */
  createdTime: string
  /** Deadline. */
  repExpEndTime?: string
  organName?: string
}

/** What the repairman reported as done, and what became of it. */
export interface CompletionRecord {
  recordId: Id
  /** Missing where an order was cancelled before any work was reported. */
  createdTime?: string
  repRecordDesc: string
  files?: UploadedFile[]
  /** Why acceptance failed. */
  remark?: string
  cancelReason?: string
  cancelTime?: string
}

/** An in-house order, be it repair or maintenance. */
export interface RepairOrder extends RepairOrderRow {
  /** Second id of the order: cancelling it and handing it to an outside provider ask for this one. */
  orderId: Id
  /** 1 repair, 2 maintenance. */
  subtype: number
  organId: Id
  assetId: Id
  assetNumber: string
  typeName?: string
  drawPath?: string
  responsible?: string
  /** 0 the device is stopped, 1 it still runs. */
  haltFlag: number
  voiceFiles?: UploadedFile[]
  /** Pictures of the fault. */
  repairFiles?: UploadedFile[]
  /** The assigned repairman. */
  userInfo?: { userId: Id; nickname: string }
  /** Names of the assistants. */
  helpNames?: string
  /** 1 while a request for assistants waits. */
  helpFlag?: number
  helpNum?: number
  /** Users who decide on that request. */
  assistantConfirms?: Id[]
  /** Set while a request to hang the order (挂起) waits. */
  hangFlag?: boolean | number
  /** Users who accept the finished work. */
  checkMan?: Id[]
  /** Why the approval was refused. */
  comments?: string
  recordHis?: CompletionRecord[]
  /** Spare parts applied for: each text joins names with "、". */
  supplyInfos?: string[]
  cancelReason?: string
  cancelTime?: string
  /** 0: outside providers don't serve the device. */
  repairEnable?: number
}

/** An order that is still being written. */
export interface RepairDraft {
  assetId: Id
  assetNumber: string
  deviceName: string
  haltFlag: number
  faultDesc: string
  fileArchives?: Pick<UploadedFile, 'viewPath'>[]
}

export interface RepairOrderForm {
  /** Of the draft being saved again. */
  id?: Id
  /** 1 submit for approval, 0 keep as draft. */
  subCode: number
  assetId: Id
  /** "0" the device is stopped, "1" it still runs. */
  haltFlag: string
  /** "1" repair, "2" maintenance. */
  subtype: string
  faultDesc: string
  files?: Partial<UploadedFile>[]
  voiceFiles: UploadedFile[]
}

export interface RepairOrderQuery extends Paging {
  /** 1 orders that concern the user, 2 all that the user may see. */
  accessMode?: Id
  state?: Id
}

export interface RepairRecordQuery extends Paging {
  assetId: Id
}

export interface CompletionForm {
  id: Id
  repairTypeId: Id
  /** Name of the repair type. */
  repairType: string
  faultLevelId: Id
  faultLevel: string
  repRecordDesc: string
  files: Partial<UploadedFile>[]
}

export interface SpareApplication {
  id: Id
  /** The chosen parts with the number asked for. */
  products: (SparePart & { stockOutNum: number })[]
}

export interface RepairAssignment {
  id: Id
  repUserId: Id
  repUserName: string
}

/** When the repairman expects to be done. */
export interface RepairDeadline {
  id: Id
  repExpEndTime: string
}

/** 1 agrees, 2 refuses. */
export interface RepairCheck {
  id: Id
  checkStatus: number
  remark?: string
}

/** Agrees and names the assistants, or refuses and says why. */
export interface HelpDecision {
  id: Id
  approveStatus: number
  userIds?: Id[]
  helpRejectReason?: string
}

/**
 * What can be done with a repair order and with a maintenance order alike: `api.inHouse.maintenance.getList(…)`. `kind`
 * stands in every path.
 */
/* @__NO_SIDE_EFFECTS__ */
function operations(kind: 'repair' | 'maintenance', header?: Header) {
  const orders = `/repair/api/${kind}` as const
  const ownOrders = `/repair/app/${kind}` as const
  return {
    getList: get<PageResult<RepairOrderRow>, RepairOrderQuery>(`${ownOrders}/query/page`),
    /** The orders of a device. */
    getDeviceList: get<PageResult<RepairOrderRow>, RepairRecordQuery>(`${ownOrders}/record/query/page`),
    /** That of repair orders answers maintenance orders, too. */
    getDetail: get<RepairOrder, ById>(`${orders}/queryInfo/{id}`, { send: nothing }),
    getBrief: get<RepairDraft, ById>(`${orders}/query/{id}`, { send: nothing }),
    /** Answers the id of the order, as `put` does. */
    post: post<Id, RepairOrderForm>(`${orders}/save`),
    put: put<Id, RepairOrderForm>(`${orders}/update`, { header }),
    delete: del<void, ById>(`${orders}/deleteById/{id}`),
    audit: put<void, ApprovalDecision>(`${orders}/audit`),
    assign: post<void, RepairAssignment>(`${orders}/assign`),
    /** Answers true when the order still needs its deadline before the work can start. */
    checkDate: get<unknown, ById>(`${ownOrders}/{id}/execute/check`, { send: nothing }),
    start: post<void, RepairDeadline>(`${orders}/receive`),
    alterTime: post<void, RepairDeadline>(`${orders}/alterTime`),
    applyParts: post<void, SpareApplication>(`${orders}/applyProduct`),
    complete: post<void, CompletionForm>(`${orders}/finish`),
    accept: post<void, RepairCheck>(`${orders}/check`),
  }
}

export const inHouse = {
  repair: operations('repair'),
  maintenance: operations('maintenance', { 'Content-Type': 'application/json' }),
}

/* These serve orders of both kinds. */
export const applyHangRepair = post<void, { id: Id; remark: string }>('/repair/api/repair/applyHang')
export const auditHangRepair = post<void, RepairCheck>('/repair/api/repair/auditHang')
export const applyHelp = put<void, { id: Id; helpReason: string }>('/repair/api/repair/apply/help')
export const repairAuditHelp = put<void, HelpDecision>('/repair/api/repair/audit/help')
export const putCancelOrder = put<void, { orderId: Id; cancelReason: string }>('/repair/api/repair/cancel')

/** The modules that the company `id` has. */
export const getRepairAuth = get<{ resourceId: number }[], ById>(
  '/organization/api/company/resource/{id}/query/list',
  { send: nothing },
)

/** Decides on the transfer of an out-repair order to another repairman. */
export interface RemoteTransferDecision {
  orderId: Id
  /** 1 agrees, 0 refuses. */
  result: number
  userId?: Id
  nickname?: string
  transferRejectReason?: string
}

export const remoteOrderVi = put<void, RemoteTransferDecision>(
  '/out-repair/api/company/outRepairOrder/app/v1/transfer/via',
)
export const remoteOrderRefuse = put<void, RemoteTransferDecision>(
  '/out-repair/api/company/outRepairOrder/app/v1/transfer/refuse',
)
