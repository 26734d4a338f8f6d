import { deepCopy } from '@/common/utils'

/** A copy without empty texts, null and false: what a query leaves unsaid. */
export function removeNullOrEmpty<T extends object>(record?: T | null) {
  if (!record) return undefined
  return Object.fromEntries(
    Object.entries(deepCopy(record)).filter(([, value]) => value || value === 0),
  ) as Partial<T>
}
