import dayjs from 'dayjs'
import type { TrailPoint } from '@/common/api'
import { company } from './company'
import { centreOf, type PlatformCompany } from './companies'
import { around, type PlatformRepairer } from './repairers'
import { extra } from './size'
import type { User } from './users'

const seeds: [name: string, areaCode: string, attendants: number][] = [
  ['砺岚智造园', company.areaCode, 5],
  ['望江科创园', '320411', 2],
  ['云栈智能制造园', '320205', 1],
  ['澄湖精工园', '320508', 2],
  ['青岚装备园', '310114', 1],
  ['远岫产业园', '330106', 1],
  ['鹿鸣智造园', '440306', 1],
]

/** Parks with the companies in them, and the operators who look after these on the spot. */
export function createParks(companies: PlatformCompany[], users: User[]) {
  const operators = users.filter(user => user.system === 'admin')
  return seeds.map(([name, areaCode, count], index) => ({
    parkId: 101 + index,
    name,
    cityCode: `${areaCode.slice(0, 4)}00`,
    position: centreOf(areaCode),
    companies: companies.filter(one => one.kind === 1 && one.areaCode === areaCode),
    attendants: operators.splice(0, count),
  }))
}

export type Park = ReturnType<typeof createParks>[number]

/** Where everybody was seen last: operators in their parks, repairmen near the company. */
export const createPositions = (parks: Park[], repairers: PlatformRepairer[]) =>
  new Map(
    [
      ...repairers.map(({ userId }) => ({ userId, near: company.position })),
      ...parks.flatMap(({ attendants, position }) =>
        attendants.map(({ userId }) => ({ userId, near: position })),
      ),
    ].map(({ userId, near }, index) => [userId, around(near, index)]),
  )

const trailStates = { online: 1, offline: 2, moved: 3 }

type Step = [time: string, state: keyof typeof trailStates, address?: string]

/** Two of the places have no name. */
const steps: Step[] = [
  ['08:05', 'online', '锻造路9号'],
  ['08:50', 'moved', '砺岚智造园澄湖路18号'],
  ['10:25', 'moved'],
  ['11:40', 'moved', '望江路6号'],
  ['13:20', 'moved', '稻香街102号'],
  ['15:05', 'moved'],
  ['16:10', 'moved', '仓前路31号'],
  ['17:40', 'offline', '锻造路9号'],
]

/** In a large company a repairman moves every minute. */
const day = [
  ...steps,
  ...extra(500, (index): Step => {
    const time = dayjs()
      .startOf('day')
      .add(490 + index, 'minute')
    return [time.format('HH:mm'), 'moved', `中山路${index + 1}号`]
  }),
].toSorted(([one], [other]) => one.localeCompare(other))

/** Somebody's way on a day, as far as the day has come; on Sundays nobody is under way. */
export function trailOf(userId: number, date: string) {
  const past = dayjs(date).day() ? day.filter(([time]) => dayjs(`${date} ${time}`).isBefore(dayjs())) : []
  const trails = past.map(([time, state, address], index): TrailPoint => {
    const [longitude, latitude] = around(company.position, userId + index)
      .split(',')
      .map(Number)
    return {
      state: trailStates[state],
      actionTime: `${date} ${time}:00`,
      address: address && `江苏省常州市武进区${address}`,
      longitude,
      latitude,
    }
  })
  const isUnderWay = trails.length > 0 && trails.length < day.length
  const end = isUnderWay ? dayjs() : dayjs(trails.at(-1)?.actionTime)
  return { trails, onlineMinutes: trails.length ? end.diff(trails[0].actionTime, 'minute') : 0 }
}
