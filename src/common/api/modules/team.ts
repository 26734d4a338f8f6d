import { byCity } from '../byCity'
import {
  get,
  namedGet,
  namedPost,
  nothing,
  put,
  quiet,
  type Id,
  type PageResult,
  type Paging,
} from '../operation'
import type { OrderScore } from './outRepair'

/* Repairmen */

/** Somebody who repairs out-repair orders, as a repairman card shows them. */
export interface Repairer {
  id?: Id
  /** Missing on an assistant from outside the platform. */
  userId?: Id
  realName?: string
  nickname?: string
  headUrl?: string
  phone?: string
  /** Score out of 100. */
  total?: number
  tenantId?: Id
  teamName?: string
  /** 1 mechanical, 2 electrical; a first entry of −1 marks an assistant from outside the platform. */
  repUserType?: number[]
  /** 3 marks an assistant from outside the platform. */
  type?: number
  areaCode?: string
  repairTypes?: string[]
  tags?: string[]
  /** 1 working, otherwise resting. */
  state?: number
  /** Orders in hand, and how many there may be. */
  repairOrderCount?: number
  outRepairLimit?: number
  /** Longitude and latitude, joined by a comma, and since when. */
  position?: string
  trailTime?: string
}

export interface RepairerQuery extends Paging {
  repUserType?: Id
  goodAt?: Id
  tenantId?: Id
  teamName?: string
  searchName?: string
  areaCode?: string
}

export const queryRepairerList = get<PageResult<Repairer>, RepairerQuery>(
  '/out-repair/api/repairer/back/query/page',
  { send: byCity },
)

interface Domain {
  domainId: Id
  /** A path of names; the last one counts. */
  domainName: string
}

/** Scores out of 100. */
export interface TechnicalScore {
  resume?: number
  personal?: number
  profession?: number
  exam?: number
  auth?: number
}

/** Counts of orders, and shares from 0 to 1. */
export interface RepairerResume {
  totalCount?: number
  finishedCount?: number
  finishedRate?: number
  onTimeRate?: number
  bestRate?: number
  rectifyRate?: number
}

export interface RepairerProfile extends Pick<
  Repairer,
  'realName' | 'headUrl' | 'repUserType' | 'total' | 'teamName'
> {
  teamAreaCode?: string
  workingYear?: number
  resumeDetail?: RepairerResume
  domains?: Partial<Record<'deviceTypes' | 'cncs' | 'manufacturers' | 'repairTypes', Domain[]>>
  technicalScore?: TechnicalScore
  skillPictures?: string[]
}

export const repairerHomePage = get<RepairerProfile, { userId: Id }>(
  '/out-repair/api/repairer/homePage/gold/{userId}',
  { send: nothing },
)
export const repairerScorePage = get<PageResult<OrderScore>, Paging & { userId: Id }>(
  '/out-repair/api/repairer/homePage/score/query/page',
)
export const repairerHomePageScoreCount = get<
  { tags?: { dicName: string; count: number }[] },
  { userId: Id }
>('/out-repair/api/repairer/homePage/score/count/{userId}')

export interface CompanyRepairer extends Pick<RepairerResume, 'finishedCount' | 'onTimeRate' | 'totalCount'> {
  repUserInfo?: { nickname?: string; repUserType?: number[]; companyName?: string }
  total?: number
  /** `TechnicalScore` as JSON text. */
  score?: string
}

export const getCompanyRepairerInfo = namedGet<CompanyRepairer, Id>('/repair/api/workMan/query/detail/{arg}')
export const getGodRepairer = get<Repairer[]>('/out-repair/api/repairer/query/gold/list')

/** A field of expertise. */
export interface Expertise {
  id: Id
  parentId: Id
  goodAtId: Id
  goodAtName: string
}

export const queryGoodAtList = get<Expertise[]>('/out-repair/api/goodAt/query/list')

/* Repair teams and the users of the admin system */

export interface RepairTeam {
  tenantId: Id
  teamName: string
  logo?: string
  areaCode?: string
  contactPerson?: string
  repUserCount?: number
}

export const queryRepairTeamList = get<
  PageResult<RepairTeam>,
  Paging & { searchName?: string; areaCode?: string }
>('/system-backstage/api/outRepair/team/query/page', { send: byCity })

/** A user of the admin system. */
export interface AdminUser {
  id: Id
  userId: Id
  realName?: string
  nickname: string
  userUrl?: string
  organName?: string
}

export const queryUserList = namedPost<AdminUser[], Paging & { nickname?: string }>(
  '/system-backstage/api/user/query/list',
  { header: quiet },
)
/** `position`: longitude and latitude in GCJ-02, joined by a comma. */
export const setRepairmanLocation = put<void, { position: string }>(
  '/system-backstage/api/app/user/current/update/position',
  { header: quiet },
)
/** `workState`: 1 at work, 0 resting. */
export const updateUserState = put<void, { workState: number }>(
  '/system-backstage/api/app/user/current/update/workState',
)
/** The parks that the signed-in user attends to. */
export const getCurrentAttendantPark = get<unknown[]>('/system-backstage/api/app/parks/currentUser/attendant')
export const getCurrentUserInfo = get<{ resetFlag: boolean; workState: number }>(
  '/system-backstage/api/user/query/curUser',
)

/* Statistics */

export interface HomeStatistic {
  companyNum: number
  deviceNum: number
  monitorOnlineNum: number
  repOrderFinishedNum: number
  repOrderRepairingNum: number
  repOrderWaitRepairNum: number
  repairTeamNum: number
  repUserNum: number
  provinces: {
    provinceCode: string
    companyNum: number
    trialCompanyNum: number
    personalCompanyNum: number
    outRepairTeamNum: number
  }[]
  deviceClassification: { typeName: string; num: number }[]
}

export const queryHomeStatistic = get<HomeStatistic>('/system-backstage/api/app/overview/statistic')

interface RegionStatistic {
  companyNum: number
  outRepairTeamNum: number
  parkNum: number
}

export interface ProvinceStatistic extends RegionStatistic {
  provinceCode: string
  cities: (RegionStatistic & { cityCode: string })[]
}

export const queryProvinceStatistic = get<{ provinces: ProvinceStatistic[] }>(
  '/system-backstage/api/app/overview/statistic/province',
)
