/*
 * Makes the sandbox's outside repair teams and their repairmen from fixed lists. A person's place
 * in the list of names decides team, skills, state and position by remainders, and the teams count
 * their members by the same remainder. Both sides derive `tenantId` from the team's place in its
 * list, and that links them. Positions are "longitude,latitude" texts, and a workload is counted
 * afresh from the orders on each call.
 */
import type { Repairer, RepairTeam } from '@/common/api'
import { outRepairStatusEnu } from '@/common/constant/repairStatus'
import { ownFiles } from '../paths'
import { company } from './company'
import type { OutRepair } from './outRepairs'

const teams: [teamName: string, areaCode: string, contactPerson: string][] = [
  ['拓锋机床维修队', '320412', '樊景澄'],
  ['恒驱电气服务组', '320412', '卓云帆'],
  ['岚岳设备安装队', '320411', '宁守诚'],
  ['泽润液压维修部', '320205', '邬青松'],
  ['矩阵数控技术组', '320508', '冷星河'],
  ['川越起重检修队', '320114', '戈向阳'],
]

const names =
  '樊景澄 卓云帆 宁守诚 邬青松 冷星河 戈向阳 莫怀远 栾承志 曲长风 蔺海平 仇正林 池明远 牧远山 鲁定波 靳松年 郝立新 庞启明 车文渊 巩建业 常乐山 农知秋 时景行 汤沐阳 柏志坚'.split(
    ' ',
  )

const skills = [
  '主轴维修',
  '刀库维修',
  '伺服驱动',
  '数控系统',
  '液压系统',
  '几何精度调整',
  '电气线路',
  '起重机械',
]
const praise = ['技术过硬', '响应及时', '讲解清楚', '现场整洁', '工具齐全']

/**
 * Steps of 3 share no divisor with the 8 skills or the 5 words of praise, so one person gets no
 * entry twice. From 6, three skills are those at 6, 1 and 4; a list of 3 or 6 entries could
 * repeat.
 */
const pick = <T>(list: T[], start: number, count: number) =>
  Array.from({ length: count }, (_, index) => list[(start + index * 3) % list.length])

export type PlatformRepairer = Repairer & {
  userId: number
  id: number
  tenantId: number
  workingYear: number
}

/** Places that lie around another one, by their number. */
export function around(position: string, index: number) {
  const [longitude, latitude] = position.split(',').map(Number)
  const angle = index * 2.4
  // In degrees, from 0.008 to 0.044. Index 8 lies as far out as index 1, at 0.014, but in another
  // direction.
  const distance = 0.008 + (index % 7) * 0.006
  return `${(longitude + distance * Math.cos(angle)).toFixed(6)},${(latitude + distance * Math.sin(angle)).toFixed(6)}`
}

/** A position somewhat closer to the company. */
export function approach(position: string) {
  const here = position.split(',').map(Number)
  const there = company.position.split(',').map(Number)
  // Each call covers 12% of the gap that is left: 0.01 shrinks to 0.0088, then to about 0.0077.
  return here.map((value, index) => (value + (there[index] - value) * 0.12).toFixed(6)).join(',')
}

export const createRepairers = (): PlatformRepairer[] =>
  names.map((realName, index) => {
    // The first six names are the contact persons in the order of `teams`, so this remainder puts
    // each into the team they speak for. Keep both lists in step.
    const team = index % teams.length
    return {
      id: 7801 + index,
      userId: 7801 + index,
      realName,
      nickname: realName,
      headUrl: `${ownFiles}pictures/people/${index % 6}.svg`,
      phone: String(13800000301 + index),
      total: 82 + ((index * 7) % 18),
      tenantId: 7701 + team,
      teamName: teams[team][0],
      areaCode: teams[team][1],
      repUserType: [[1], [2], [1, 2]][index % 3],
      type: 1,
      repairTypes: pick(skills, index, 3),
      tags: pick(praise, index, 2),
      state: index % 4 === 3 ? 0 : 1,
      outRepairLimit: 3,
      position: around(company.position, index),
      workingYear: 3 + ((index * 5) % 18),
    }
  })

const codes = outRepairStatusEnu
const underWay: readonly number[] = [
  codes.wait_repair,
  codes.transferring,
  codes.repairing,
  codes.hang,
  codes.wait_check,
  codes.wait_rectify,
  codes.rectifying,
]
const finished: readonly number[] = [codes.complete, codes.timeout]

/** How much a repairman has taken on, and how far he has got. */
export function workload(orders: readonly OutRepair[], one: PlatformRepairer) {
  // Compares objects, not ids: a copy of a repairman has no orders.
  const taken = orders.filter(({ repairer }) => repairer === one)
  const count = (states: readonly number[]) => taken.filter(({ state }) => states.includes(state)).length
  // An order in a state of neither list still counts in `total`, which may thus exceed the sum of
  // the other two.
  return { total: taken.length, underWay: count(underWay), finished: count(finished) }
}

export const createTeams = (): RepairTeam[] =>
  teams.map(([teamName, areaCode, contactPerson], index) => ({
    tenantId: 7701 + index,
    teamName,
    areaCode,
    contactPerson,
    repUserCount: names.filter((_, position) => position % teams.length === index).length,
  }))
