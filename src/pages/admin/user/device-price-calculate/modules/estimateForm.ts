import type { EvaluatedDevice } from '@/common/api'
import type { SelectOption } from '@/components/field/OptionSelect.vue'

/** Options in the order of their codes, which begin at 1. */
const options = (names: string) => names.split(' ').map((text, index) => ({ text, value: index + 1 }))

export const companyTypes = options('国企 普通民营企业 上市公司 合资/外资')
export const origins = options('大陆 日本 韩国 台湾 欧美 合资')

export const codeOf = (list: readonly SelectOption[], name: string) =>
  list.find(({ text }) => text === name)?.value ?? ''

export type DeviceRow = Omit<EvaluatedDevice, 'placeOfProduction'> & { id: number }

/** The id tells the rows apart, also after a reload. */
export const createDeviceRow = (id: number): DeviceRow => ({
  id,
  deviceTypeId: '',
  deviceName: '',
  placeOfProductionName: '',
  serviceLife: 1,
  originalValue: '',
  number: '',
})

/** Where the last estimate lies for the result page. */
export const estimateKey = 'device-price-calculate'
