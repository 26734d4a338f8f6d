/*
 * Builds the platform's list of customer companies and the machines in their workshops. A table of
 * places says how many companies of each kind a region has, and a running number per kind decides
 * the id, code, name, state and dates of each, so the same table gives the same companies. The
 * first formal and the first individual one take their data from known users. Companies registered
 * later continue the numbering, and the device list is derived from the finished companies.
 */
import type { AdminCompanyDetail } from '@/common/api'
import { companyStateMap } from '@/common/constant/company'
import { company } from './company'
import type { Device } from './devices'
import { around } from './repairers'
import { isLarge } from './size'
import { dateOn, now, onDay } from './time'
import type { User } from './users'

/** 1 formal, 2 on trial, 3 an individual customer's. */
type Kind = 1 | 2 | 3

/**
 * Adds what the sandbox needs for itself: the kind drives numbering and filtering, and tenantId
 * ties a company to its users and devices.
 */
export interface PlatformCompany extends AdminCompanyDetail {
  kind: Kind
  tenantId: number
  areaCode: string
  position: string
}

/**
 * The company's own region has to stay first, because the known users' companies are number 0 of
 * their kind and so land in the first place that has that kind.
 */
type Place = [areaCode: string, position: string, counts: Record<Kind, number>]

const count = (formal: number, trial: number, individual: number) => ({ 1: formal, 2: trial, 3: individual })

/** Where the platform's customers are, and how many of each kind. */
const places: Place[] = [
  ['320412', company.position, count(isLarge ? 3000 : 22, 4, 5)],
  ['320411', '119.974060,31.830390', count(9, 2, 1)],
  ['320205', '120.357610,31.585010', count(8, 2, 3)],
  ['320508', '120.617560,31.336060', count(11, 1, 4)],
  ['320114', '118.779290,31.992010', count(6, 1, 1)],
  ['310114', '121.265760,31.374890', count(9, 3, 2)],
  ['330106', '120.130260,30.259240', count(7, 2, 2)],
  ['330203', '121.551290,29.886930', count(4, 1, 1)],
  ['370202', '120.382440,36.066920', count(3, 0, 1)],
  ['440306', '113.883110,22.553710', count(8, 2, 4)],
  ['420111', '114.343530,30.499930', count(3, 0, 2)],
  ['510104', '104.083470,30.655740', count(2, 1, 0)],
  ['610113', '108.948900,34.222500', count(1, 0, 1)],
  ['210102', '123.420380,41.789740', count(1, 0, 0)],
]

/** The middle of a region with customers: longitude and latitude, joined by a comma. */
export const centreOf = (areaCode: string) => places.find(([code]) => code === areaCode)![1]

const words =
  '启明 澄湖 云栈 远岫 长汀 东篱 南浦 北辰 西畴 短亭 青岚 白露 清溪 石桥 竹里 疏影 横塘 平野 寒江 晓峰 松涛 柏舟 沧浪 鹿鸣'.split(
    ' ',
  )
/**
 * Names run through the 24 words before the trade changes. Formal number 25 gets the second word
 * and the second trade; with five trades, names repeat after 120 companies.
 */
const trades: Record<Kind, string[]> = {
  1: '精密零件有限公司 汽车部件有限公司 模具有限公司 重工装备有限公司 轴承有限公司'.split(' '),
  2: '新材料科技有限公司 自动化设备有限公司'.split(' '),
  3: '精密加工店 模具工作室 钣金铺'.split(' '),
}
const people =
  '沐知秋 乔望舒 祁连城 屈子墨 终明朗 边若水 冉再思 越千帆 权思远 逄春生 过云楼 晁补之 桓景行 达子渊 上官越 欧阳述 司徒清 东方朔宁'.split(
    ' ',
  )

/**
 * The kind picks the prefix, so kind 1 with number 7 gives QY00007.
 */
const codeOf = (kind: Kind, number: number) =>
  `${['QY', 'SY', 'GR'][kind - 1]}${String(number).padStart(5, '0')}`

/** Every company on the platform: the one that the sandbox tells about, its customer, and many that are only listed. */
export function createCompanies(users: User[]): PlatformCompany[] {
  const { enable, disable, expired } = companyStateMap.codes
  // Whoever is found here lends tenant, name and contact to the first company of that kind. Trial
  // companies have nobody, and a user who isn't found leaves the first one to be made up like the
  // rest.
  const known = {
    1: users.find(user => user.manager),
    3: users.find(user => user.userType === '2'),
    2: undefined,
  }
  // Counts on across all places, since ids and codes are unique on the platform and not just
  // within a region.
  const numbers: Record<Kind, number> = { 1: 0, 2: 0, 3: 0 }

  const create = (kind: Kind, areaCode: string, centre: string, index: number): PlatformCompany => {
    const number = numbers[kind]++
    const owner = number ? undefined : known[kind]
    // Formal ids begin at 10001, trial ones at 20001, individual ones at 30001. They stay apart as
    // long as a kind has no more than 10,000 companies.
    const id = kind * 10_000 + number + 1
    // Days since the company was entered. Number 1 is 57 days old and was last updated a third of
    // that ago, 19 days.
    const age = 40 + number * 17
    // Every 13th company of a kind is disabled, and that goes before expiry, which befalls only
    // trial companies: their numbers 4, 9 and 14 have expired, while number 12 is disabled.
    return {
      id,
      kind,
      tenantId: owner?.tenantId ?? 20000 + id,
      companyCode: codeOf(kind, number + 1),
      companyName:
        owner?.companyName ??
        words[number % words.length] + trades[kind][Math.floor(number / words.length) % trades[kind].length],
      state: number % 13 === 12 ? disable : kind === 2 && number % 5 === 4 ? expired : enable,
      areaCode,
      address: owner ? company.address : `锻造路${8 + number * 2}号`,
      industry: ['34', '36', '35', '33'][number % 4],
      // Nobody asks an individual customer for his name.
      contactPerson:
        owner?.nickname ?? (kind === 3 && number % 3 ? undefined : people[number % people.length]),
      contactWay: owner?.phone ?? String(13800001000 + id),
      createdBy: '程若溪',
      createdTime: onDay(-age, '10:15'),
      updateTime: onDay(-Math.floor(age / 3), '16:40'),
      position: owner ? company.position : around(centre, index),
    }
  }

  // index * 3 + kind gives each company of a place its own number for its position: formal ones
  // get 1, 4, 7, trial ones 2, 5, 8, individual ones 3, 6, 9.
  return places.flatMap(([areaCode, centre, counts]) =>
    ([1, 2, 3] as const).flatMap(kind =>
      Array.from({ length: counts[kind] }, (_, index) => create(kind, areaCode, centre, index * 3 + kind)),
    ),
  )
}

/** The company of somebody who has registered himself. */
export function addCompany(
  companies: PlatformCompany[],
  kind: Kind,
  { tenantId, nickname, phone }: User,
  { companyName, areaCode, industry }: Pick<PlatformCompany, 'companyName' | 'areaCode' | 'industry'>,
) {
  // Continues the numbering of createCompanies, which also starts at 1. After 94 formal companies
  // the next has id 10095 and code QY00095. This relies on companies staying in the list.
  const number = companies.filter(one => one.kind === kind).length + 1
  companies.push({
    id: kind * 10_000 + number,
    kind,
    tenantId,
    companyCode: codeOf(kind, number),
    companyName,
    state: companyStateMap.codes.enable,
    areaCode,
    industry,
    contactPerson: nickname,
    contactWay: phone,
    createdBy: nickname,
    createdTime: now(),
    position: company.position,
  })
}

/** What stands in the workshops of the other companies: machines like those of the first one, none of them monitored. */
export const createCompanyDevices = (companies: PlatformCompany[], models: Device[]): Device[] =>
  companies
    .filter(({ kind, tenantId }) => kind !== 3 && tenantId !== company.tenantId)
    .flatMap((owner, place) =>
      Array.from({ length: 1 + (place % 4) }, (_, index) => {
        // Ten numbers are set aside per company, and at most four are used, so ids don't collide.
        // The company at place 2 has three machines; its second is number 21, with device id
        // 40022.
        const number = place * 10 + index
        return {
          ...models[(place * 5 + index * 7) % models.length]!,
          id: 40001 + number,
          assetId: 60001 + number,
          tenantId: owner.tenantId,
          organId: 0,
          organName: '生产部',
          assetNumber: `${owner.companyCode}-${String(index + 1).padStart(3, '0')}`,
          productDate: dateOn(-200 - number * 11),
          responsible: owner.contactPerson ?? '',
          extra: '',
          runState: undefined,
        }
      }),
    )
