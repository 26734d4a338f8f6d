import type { RepairAddress, ShippingAddress } from '@/common/api'
import { company } from './company'
import type { World } from '.'
import { extra } from './size'
import type { User } from './users'

type Address = RepairAddress | ShippingAddress

const region = {
  code: company.areaCode,
  name: company.areaName,
  province: '江苏省',
  city: '常州市',
  county: '武进区',
}

type Site = [customName: string, consignee: string, contactValue: string]

const sites: Site[] = [
  ['砺岚智造园澄湖路18号 3号厂房', '周启衡', '13800000001'],
  ['砺岚智造园澄湖路18号 备件仓', '麦冬青', '13800000143'],
  ['砺岚智造园望江路6号 二厂区', '许承泽', '13800000102'],
]

/** Goods of a large company go to its workshops and building sites. */
const workshops = extra(200, (index): Site => [
  `望江路${8 + 2 * index}号 ${index + 4}号厂房`,
  '麦冬青',
  '13800000143',
])

/** Somebody without a company of several sites has one workshop. */
const sitesOf = ({ userType, nickname, phone }: User): Site[] =>
  userType === '2' ? [['嘉禾路27号 临街车间', nickname, phone]] : sites

function createBook(user: User, firstId: number, others: Site[]) {
  return [...sitesOf(user), ...others].map(([customName, consignee, contactValue], index): Address => ({
    ...region,
    destinationId: firstId + index,
    companyName: user.companyName,
    consignee,
    contactValue,
    customName,
    isDefault: index === 0 ? 1 : 0,
    companyPosition: company.position,
  }))
}

/** A place where the user has goods sent. */
export const shippingAddressOf = ({ addressBooks }: World, { userId }: User, id: unknown) =>
  addressBooks.shipping.get(userId)?.find(({ destinationId }) => Number(destinationId) === Number(id)) as
    ShippingAddress | undefined

/** Where repairmen come to, and where goods are sent: each user keeps both lists. */
export function createAddressBooks(users: User[]) {
  const books = (firstId: number, others: Site[] = []) =>
    new Map(
      users
        .filter(user => user.manager || user.userType === '2')
        .map((user, index) => [user.userId, createBook(user, firstId + index * 10, others)]),
    )
  return { repair: books(9101), shipping: books(9501, workshops) }
}
