import { industryTree, findPath, type ValueNode } from '@/common/utils'

export { initDictionaryData } from '@/common/utils'
export { fileToDataUrl as pathToBase64 } from '@/platform/file'
export { toast } from '@/runtime'
export * from './modules/codeText'
export * from './modules/currentLocation'
export * from './modules/date'
export * from './modules/media'
export * from './modules/picture'
export * from './modules/planPeriod'
export * from './modules/removeNullOrEmpty'
export * from './modules/repairType'
export * from './modules/statusLabel'
export * from './modules/webPage'

/** The account that an app user has in the chat. */
export const setImUserId = (userId: string | number) => `${userId}-1`

/** The label of an industry; "-" without one. */
export const formatIndustryType = (code?: string | null, tree: ValueNode[] = industryTree) =>
  !code || code === '-' ? '-' : findPath(tree, code, { id: 'value' }).at(-1)?.label
