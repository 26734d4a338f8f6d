import type { RepairAddress, ShippingAddress } from '@/common/api'
import { company } from './company'
import type { World } from '.'
import type { User } from './users'

type Address = RepairAddress | ShippingAddress

const region = {
  code: company.areaCode,
  name: company.areaName,
  province: '江苏省',
  city: '常州市',
  county: '武进区',
}

const sites: [customName: string, consignee: string, contactValue: string][] = [
  ['砺岚智造园澄湖路18号 3号厂房', '周启衡', '13800000001'],
  ['砺岚智造园澄湖路18号 备件仓', '麦冬青', '13800000143'],
  ['砺岚智造园望江路6号 二厂区', '许承泽', '13800000102'],
]

/** Somebody without a company of several sites has one workshop. */
const sitesOf = ({ userType, nickname, phone }: User) =>
  userType === '2' ? [['嘉禾路27号 临街车间', nickname, phone]] : sites

function createBook(user: User, firstId: number) {
  return sitesOf(user).map(([customName, consignee, contactValue], index): Address => ({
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
  const books = (firstId: number) =>
    new Map(
      users
        .filter(user => user.manager || user.userType === '2')
        .map((user, index) => [user.userId, createBook(user, firstId + index * 10)]),
    )
  return { repair: books(9101), shipping: books(9501) }
}
