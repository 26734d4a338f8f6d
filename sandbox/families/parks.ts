import * as api from '@/common/api'
import type { Backend } from '../backend'
import { missing, paged } from '../envelope'
import { trailOf, type Park } from '../world/parks'
import { now } from '../world/time'
import { regionOf } from './places'

/** Parks with their companies, and the people who serve these: who they are, where they are and have been. */
export function parks({ world, serve }: Backend) {
  const attendants = (park?: Park): api.ParkAttendant[] =>
    (park?.attendants ?? []).map((one, index) => ({
      attendantId: 5000 + one.userId,
      userId: one.userId,
      nickname: one.nickname,
      realName: one.realName,
      roleName: index ? '驻点客服' : '园区经理',
      phone: one.phone,
      workState: Number(one.atWork ?? false),
      position: world.positions.get(one.userId),
    }))
  const parkOf = (tenantId: number) =>
    world.parks.find(park => park.companies.some(one => one.tenantId === tenantId))

  const parksIn = (region: string) => world.parks.filter(({ cityCode }) => cityCode.startsWith(region))
  const regions = (digits: number, region = '') => [
    ...new Set(parksIn(region).map(({ cityCode }) => cityCode.slice(0, digits))),
  ]
  serve(api.getParksList, () =>
    regions(2).map(province => ({
      provinceCode: `${province}0000`,
      provinceName: regionOf(province).province,
      cities: regions(4, province).map(city => {
        const place = { cityCode: `${city}00`, cityName: regionOf(city).city }
        const parks = parksIn(city).map(({ parkId, name }) => ({ parkId, name, ...place }))
        return { ...place, cityCode: city, parks }
      }),
    })),
  )
  serve(api.getParkInfo, ({ sent }) => {
    const park = world.parks.find(({ parkId }) => String(parkId) === sent.parkId) ?? missing('园区')
    return { companies: park.companies, attendants: attendants(park) }
  })
  serve(api.getCurrentAttendantPark, ({ user }) =>
    world.parks
      .filter(park => park.attendants.includes(user))
      .map(({ parkId, name, cityCode }) => ({ parkId, name, cityCode })),
  )

  /* Who serves a company */

  /** One of the teams of its city, or else the first one. */
  function teamOf(tenantId: number) {
    const city = world.companies.find(one => one.tenantId === tenantId)?.areaCode.slice(0, 4)
    const near = world.teams.filter(team => team.areaCode?.slice(0, 4) === city)
    return near[near.length >> 1] ?? world.teams[0]
  }
  function repairers(tenantId: number, sent: Partial<Record<keyof api.ServiceTeamQuery, string>>) {
    const team = teamOf(tenantId)
    const found = world.repairers.filter(
      one => one.tenantId === team.tenantId && (!sent.workState || String(one.state) === sent.workState),
    )
    return paged(
      found.map(one => ({ ...one, position: world.positions.get(one.userId), trailTime: now() })),
      sent,
    )
  }
  serve(api.getRefTeamRepairer, ({ sent }) => {
    const found = world.companies.find(({ companyCode }) => companyCode === sent.companyCode)
    return repairers((found ?? missing('企业')).tenantId, sent)
  })
  serve(api.getRefTeamRepairerPage, ({ user, sent }) => repairers(user.tenantId, sent))

  serve(api.getAserviceProvider, ({ user }) => {
    const team = teamOf(user.tenantId)
    const leader = world.repairers.find(one => one.realName === team.contactPerson)
    return {
      outRepairTeam: { ...team, teamCode: 'TD0001', contactWay: leader?.phone },
      attendants: attendants(parkOf(user.tenantId)),
    }
  })
  serve(
    api.getCurrentCompnayDetail,
    ({ user }) => world.companies.find(one => one.tenantId === user.tenantId) ?? missing('企业'),
  )
  serve(api.getAttendantPosition, ({ sent }) => world.positions.get(Number(sent.arg)))
  serve(api.getRepairmanTrailByDate, ({ sent }) => trailOf(Number(sent.userId), sent.trailDate))
}
