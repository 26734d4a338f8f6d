import { get, type Id } from '../operation'
import type { RepairTeam } from './team'

/** Somebody of the platform who looks after companies on the spot. */
export interface ParkAttendant {
  attendantId: Id
  userId: Id
  nickname: string
  roleName: string
  phone: string
  /** 1: at work. */
  workState: number
  /** Longitude and latitude, joined by a comma. */
  position?: string
}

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
