import type { RetailDeviceType } from '@/common/api'

/** What stands under a tab: a type to choose, or where a group of them begins and ends. */
type TypeEntry =
  { type: 'label'; name: string } | { type: 'leaf'; leaf: RetailDeviceType } | { type: 'end-line' }

export const flattenTypes = (types: readonly RetailDeviceType[]): TypeEntry[] =>
  types.flatMap<TypeEntry>(type =>
    type.children?.length
      ? [{ type: 'label', name: type.dicName }, ...flattenTypes(type.children), { type: 'end-line' }]
      : [{ type: 'leaf', leaf: type }],
  )
