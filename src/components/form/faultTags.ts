import type { Id } from '@/common/api'

/** One of the words for what is wrong with a device. */
export interface FaultTag {
  /** The kind of fault that offers it. */
  repairTypeId: Id
  tagName: string
  id: string
}

/** The tags that kinds of fault offer; one that several share stands once, with the first of them. */
export function faultTagsOf(types: readonly { id: Id; tag?: string | null }[]) {
  const tags = new Map<string, FaultTag>()
  for (const { id: repairTypeId, tag } of types)
    for (const name of tag?.split(',') ?? [])
      if (name && !tags.has(name)) tags.set(name, { repairTypeId, tagName: name, id: name })
  return [...tags.values()]
}
