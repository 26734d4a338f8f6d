import { findPath, industryTree, type ValueNode } from '@/common/utils'

/** The label of an industry; "-" without one. */
export const formatIndustryType = (code?: string | null, tree: ValueNode[] = industryTree) =>
  !code || code === '-' ? '-' : findPath(tree, code, { id: 'value' }).at(-1)?.label
