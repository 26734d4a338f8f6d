import dayjs from 'dayjs'
import * as api from '@/common/api'
import { outRepairStateMap, releasedStatusList, repairStateMap } from '@/common/constant/repairStatus'
import { flattenTreeToList } from '@/common/utils/tree'
import type { Backend } from '../backend'
import { missing, paged } from '../envelope'
import { outRepairRow } from '../outRepairView'
import type { PlatformCompany } from '../world/companies'
import { deviceTypes, nameOf } from '../world/lookups'
import { ended, underWarranty, type OutRepair } from '../world/outRepairs'
import type { Repair } from '../world/repairs'
import { byTime } from '../world/time'
import { isWithin } from './places'

const outside = outRepairStateMap.codes
const inside = repairStateMap.codes

const released: readonly number[] = releasedStatusList.map(({ value }) => value)
const unreleased: readonly number[] = [inside.draft, inside.approving, inside.refused]

/** Hours late from which on an order belongs to the levels 1 to 4. */
const overdueFrom = [96, 48, 24, 0]

function lateness({ repExpEndTime, state }: OutRepair) {
  const overdueTime = dayjs().diff(repExpEndTime ?? dayjs(), 'minute')
  if ([...underWarranty, ...ended].includes(state) || overdueTime <= 0) return { overdueLevel: -1 }
  return { overdueTime, overdueLevel: 1 + overdueFrom.findIndex(hours => overdueTime >= hours * 60) }
}

const outsideRow = (order: OutRepair): api.AdminRepairRow => ({
  ...outRepairRow(order),
  companyName: order.companyName,
  hangReason: order.hangInfo?.reason,
  // What somebody describes himself is in no ledger and no contract.
  inContract: order.device ? 1 : 0,
  ...lateness(order),
})

/** What operators see of all companies: these, their devices and orders, and the figures that lead there. */
export function oversight({ world, serve }: Backend) {
  const companyOf = (tenantId: unknown) => world.companies.find(one => one.tenantId === Number(tenantId))
  const insideRow = (order: Repair): api.AdminRepairRow => ({
    id: order.id,
    repNumber: order.repNumber,
    state: order.state,
    orderType: 1,
    afterSales: 0,
    deviceName: order.deviceName,
    companyName: companyOf(order.tenantId)?.companyName ?? '',
    createdTime: order.createdTime,
    hangReason: order.hangReason,
    overdueLevel: -1,
    inContract: 1,
  })

  const outsideOrders = () => byTime(world.outRepairs.filter(({ state }) => released.includes(state)))
  const insideOrders = () => byTime(world.repairs.filter(({ state }) => !unreleased.includes(state)))

  /* Repair orders */

  type Query = Partial<Record<keyof api.AdminRepairQuery, string>>

  function search(rows: (api.AdminRepairRow & { tenantId: number; repUserId?: number })[], sent: Query) {
    const { states, searchName = '', sortType } = sent
    const fields = ['orderType', 'overdueLevel', 'inContract', 'tenantId', 'repUserId'] as const
    const found = rows.filter(
      row =>
        (!states || states.split(',').includes(String(row.state))) &&
        fields.every(field => !sent[field] || String(row[field]) === sent[field]) &&
        `${row.deviceName} ${row.companyName} ${row.repNumber}`.includes(searchName),
    )
    const late = (row: api.AdminRepairRow) => row.overdueTime ?? 0
    if (sortType === '4') found.sort((one, other) => late(other) - late(one))
    if (sortType === '3') found.sort((one, other) => late(one) - late(other))
    return paged(sortType === '2' ? found.toReversed() : found, sent)
  }

  serve(api.getAdminOutRepairList, ({ sent }) =>
    search(
      outsideOrders().map(order => ({
        ...outsideRow(order),
        tenantId: order.tenantId,
        repUserId: order.repairer?.userId,
      })),
      sent,
    ),
  )
  serve(api.getAdminInnerRepairList, ({ sent }) =>
    search(
      insideOrders().map(order => ({
        ...insideRow(order),
        tenantId: order.tenantId,
        repUserId: order.repairman?.userId,
      })),
      sent,
    ),
  )

  const standing = (...states: number[]) =>
    outsideOrders().filter(({ state }) => states.includes(state)).length

  serve(api.getWorkBenchStatistic, () => {
    const levels = outsideOrders().map(order => lateness(order).overdueLevel)
    return {
      countByLevel: [1, 2, 3, 4].map(level => levels.filter(one => one === level).length),
      waitReceive: standing(outside.wait_receive),
      waitRepair: standing(outside.wait_repair),
      repairing: standing(outside.repairing),
      hang: standing(outside.hang),
      waitRectify: standing(outside.wait_rectify),
      rectifying: standing(outside.rectifying),
      waitCheck: standing(outside.wait_check),
      transfer: standing(outside.transferring),
    }
  })

  /* Companies */

  function companies(kind: number, sent: Partial<Record<keyof api.AdminCompanyQuery, string>>) {
    const { state, searchName = '', areaCode } = sent
    const found = world.companies.filter(
      one =>
        one.kind === kind &&
        (!state || String(one.state) === state) &&
        isWithin(areaCode, one.areaCode) &&
        `${one.companyName} ${one.contactWay}`.includes(searchName),
    )
    return paged(found, sent)
  }
  serve(api.getAdminCompanyList, ({ sent }) => companies(Number(sent.type ?? 1), sent))
  serve(api.getAdminPersonalCompanyList, ({ sent }) => companies(3, sent))

  const ownedBy =
    ({ tenantId }: PlatformCompany) =>
    (record: { tenantId?: unknown }) =>
      record.tenantId === tenantId

  serve([api.getAdminCompanyDetail, api.getAdminPersonalCompanyDetail], ({ sent }) => {
    const found = world.companies.find(one => String(one.id) === sent.id) ?? missing('企业')
    const devices = found.kind === 3 ? world.personalDevices : world.devices
    return {
      ...found,
      deviceCount: devices.filter(ownedBy(found)).length,
      orderCount: outsideOrders().filter(ownedBy(found)).length,
      innerOrderCount: insideOrders().filter(ownedBy(found)).length,
    }
  })

  /* Devices */

  serve(api.getAccessDeviceList, ({ sent }) => {
    const { searchName = '', monitorFlag, deviceTypeId } = sent
    const type = flattenTreeToList(deviceTypes).find(({ id }) => String(id) === deviceTypeId)
    const types = type && flattenTreeToList([type]).map(({ id }) => id)
    const found = world.devices
      .map(device => ({
        ...device,
        monitorFlag: device.runState ? 1 : 0,
        companyName: companyOf(device.tenantId)?.companyName,
      }))
      .filter(
        device =>
          (!monitorFlag || String(device.monitorFlag) === monitorFlag) &&
          (!types || types.includes(device.deviceTypeId)) &&
          `${device.deviceName} ${device.companyName}`.includes(searchName),
      )
    return paged(found, sent)
  })

  /* Figures */

  const tally = <Value>(values: Value[]) =>
    [...new Set(values)].map(value => ({ value, num: values.filter(one => one === value).length }))

  /** What there is in the regions whose codes begin alike. */
  function regions(digits: number, area?: string) {
    const places = [
      ...world.companies,
      ...world.teams,
      ...world.parks.map(park => ({ areaCode: park.cityCode })),
    ]
    const codes = places.map(({ areaCode = '' }) => areaCode).filter(code => isWithin(area, code))
    return tally(codes.map(code => code.slice(0, digits).padEnd(6, '0'))).map(({ value }) => {
      const ofKind = (kind: number) =>
        world.companies.filter(one => one.kind === kind && isWithin(value, one.areaCode)).length
      return {
        code: value,
        companyNum: ofKind(1),
        trialCompanyNum: ofKind(2),
        personalCompanyNum: ofKind(3),
        outRepairTeamNum: world.teams.filter(team => isWithin(value, team.areaCode)).length,
        parkNum: world.parks.filter(park => isWithin(value, park.cityCode)).length,
      }
    })
  }

  serve(api.queryHomeStatistic, () => {
    const orders = outsideOrders()
    const waiting = standing(outside.wait_receive, outside.wait_repair)
    const finished = standing(...ended)
    return {
      companyNum: world.companies.filter(({ kind }) => kind === 1).length,
      deviceNum: world.devices.length,
      monitorOnlineNum: world.devices.filter(({ runState }) => runState).length,
      repOrderFinishedNum: finished,
      repOrderWaitRepairNum: waiting,
      repOrderRepairingNum: orders.length - finished - waiting,
      repairTeamNum: world.teams.length,
      repUserNum: world.repairers.length,
      provinces: regions(2).map(({ code, ...counts }) => ({ provinceCode: code, ...counts })),
      deviceClassification: tally(
        [
          ...orders.map(({ device, request }) => device?.typeName ?? nameOf(request.retailDeviceTypeId)),
          ...insideOrders().map(({ device }) => device.typeName),
        ].map(typeName => typeName ?? '其它'),
      )
        .map(({ value, num }) => ({ typeName: value, num }))
        .toSorted((one, other) => other.num - one.num),
    }
  })
  serve(api.queryProvinceStatistic, () => ({
    provinces: regions(2).map(({ code, ...counts }) => ({
      provinceCode: code,
      ...counts,
      cities: regions(4, code).map(city => ({ cityCode: city.code, ...city })),
    })),
  }))
}
