import type { MenuResource } from '@/store/modules/authStore'
import { get, post, put, type Id, type PageResult, type Paging } from '../operation'

export interface EvaluatedDevice {
  deviceTypeId: Id
  deviceName: string
  placeOfProduction: Id
  placeOfProductionName: string
  /** Years. */
  serviceLife: Id
  /** Yuan for one device. */
  originalValue: Id
  number: Id
}

export interface EvaluationForm {
  areaName: string
  areaCode: string
  /** Company type. */
  category: Id
  categoryName: string
  devices: EvaluatedDevice[]
}

/** What maintenance costs in a year, in yuan: in all, and for one device of each row. */
export interface CostEstimate extends EvaluationForm {
  totalCost: number
  devices: (EvaluatedDevice & { annualCost: number })[]
}

export const evaluationMaintenance = post<CostEstimate, EvaluationForm>(
  '/system-backstage/api/evaluation/maintenance',
)

/** Menu resources of the admin system. */
export const getAuthorizationInfo = get<MenuResource[]>('/system-backstage/api/authorization/query/list')

export interface PaymentPassword {
  /** Of the sign-in. */
  password: string
  payPassword: string
  rePayPassword: string
}

export const setPaymentPassword = put<void, PaymentPassword>('/system-backstage/api/user/payment/password')
/** Resolves only when the payment password is right. */
export const paymentPasswordCheck = post<unknown, { payPassword: string }>(
  '/system-backstage/api/user/payment/password/check',
)

export interface PromotedUser {
  createdTime: string
  contactWay?: string
  userName?: string
  companyName?: string
}

export interface PromotedUserQuery extends Paging {
  /** 1 repair masters, 2 personal companies, 3 manufacturing companies. */
  promoteTarget: Id
  startCreatedTime?: string
  endCreatedTime?: string
}

/** How many users each kind of promotion has won. */
export const getPromoteInfo = get<Record<`${'personalCompany' | 'trialCompany' | 'orepUser'}Number`, number>>(
  '/system-backstage/api/promotion/count',
)
export const getPromoteDetails = get<PageResult<PromotedUser>, PromotedUserQuery>(
  '/system-backstage/api/promotion/query/page',
)

/** Whether an approval flow for the bill type runs for the user. */
export const getIsExistFlowInstance = get<unknown, { userId: Id; billType: Id }>(
  '/dmp-flowable/app/dmpFlow/isExistFlowInstance/{userId}/{billType}',
)
