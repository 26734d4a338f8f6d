import { get, namedGet, type Id, type PageResult, type Paging } from '../operation'
import type { AdminCompany } from './oversight'
import type { Repairer, RepairTeam } from './team'

/* Parks, each with the companies in it and the platform's people on the spot */

export interface Park {
  parkId: Id
  name: string
  cityCode: string
  cityName: string
}

export interface ParkProvince {
  provinceCode: string
  provinceName: string
  cities?: { cityCode: string; cityName: string; parks?: Park[] }[]
}

export const getParksList = namedGet<ParkProvince[]>('/system-backstage/api/app/parks/query/list')

/** `position`: longitude and latitude, joined by a comma. */
export interface ParkCompany extends AdminCompany {
  position?: string
}

/** Somebody of the platform who looks after companies on the spot. */
export interface ParkAttendant {
  attendantId: Id
  userId: Id
  nickname: string
  realName?: string
  roleName: string
  phone: string
  /** 1: at work. */
  workState: number
  /** Longitude and latitude, joined by a comma. */
  position?: string
}

export const getParkInfo = namedGet<
  { companies?: ParkCompany[]; attendants?: ParkAttendant[] },
  { parkId: Id }
>('/system-backstage/api/app/parks/query/detail')

/* Who serves a company */

export interface ServiceTeamQuery extends Paging {
  companyCode?: string
  /** 1 working, 0 resting. */
  workState?: number
}

/** The repairmen of the team that serves a company, for operators. */
export const getRefTeamRepairer = namedGet<PageResult<Repairer>, ServiceTeamQuery>(
  '/out-repair/api/app/back/repairer/refTeam/query/page',
)
/** The same for the signed-in company. */
export const getRefTeamRepairerPage = namedGet<PageResult<Repairer>, ServiceTeamQuery>(
  '/out-repair/api/app/repairer/current/refTeam/query/page',
)

/** Where somebody was at a time, and what he did there. */
export interface TrailPoint {
  /** 1 went to work, 2 went off duty, 3 moved. */
  state: number
  actionTime: string
  address?: string
  longitude: number
  latitude: number
}

/** The way of one day, which `trailDate` names as 2026-05-06. */
export const getRepairmanTrailByDate = namedGet<
  { onlineMinutes?: number; trails?: TrailPoint[] },
  { userId: Id; trailDate: string }
>('/out-repair/api/back/trail/query/trails/{userId}')

/** Who serves the signed-in company. */
export interface ServiceProvider {
  outRepairTeam?: RepairTeam & { teamCode: string; contactWay?: string }
  attendants?: ParkAttendant[]
}

export const getAserviceProvider = get<ServiceProvider>(
  '/system-backstage/api/app/parks/serviceProvider/current',
)
/** Like `position` of the attendant; empty when there is none. */
export const getAttendantPosition = get<string | undefined, Id>(
  '/system-backstage/api/app/user/position/{arg}',
)
/** The signed-in company; `position` is like that of an attendant. */
export const getCurrentCompnayDetail = get<{ position?: string }>(
  '/system-backstage/api/app/company/current/detail',
)
