import { storage } from '@/platform/storage'
import { joinNames } from './tree'

type Id = string | number

export interface DictionaryEntry {
  id: Id
  dicCode?: string
  dicName?: string
  dicValue?: string
  childList?: DictionaryEntry[] | null
}

export interface Dictionary<T = DictionaryEntry> {
  dicCode: string
  dicName?: string
  data: T[]
}

/** The entries of each dictionary by its code. */
export function initDictionaryData<T extends Pick<DictionaryEntry, 'dicCode' | 'dicName'>>(
  list?: readonly T[] | null,
) {
  if (!list) return undefined
  const dictionaries: Record<string, Dictionary<T>> = {}
  for (const entry of list) {
    const { dicCode = '', dicName } = entry
    dictionaries[dicCode] = { dicCode, dicName, data: [...(dictionaries[dicCode]?.data ?? []), entry] }
  }
  return dictionaries
}

/* Names from the dictionaries that the home pages store. */

/** The names of the ids in the dictionary of that code, or in `list` without one. */
export function formatTypeName(
  code: string | undefined,
  ids?: readonly Id[] | null,
  list: DictionaryEntry[] = [],
) {
  if (!ids) return '-'
  const stored = code ? storage.get<Record<string, Dictionary>>('dictionary')?.[code]?.data : list
  return joinNames(stored ?? [], ids, { name: 'dicValue', children: 'childList' })
}

export const formatTypeNameByRepUser = (ids?: readonly Id[] | null) =>
  formatTypeName('rep_user_type', ids) || '-'

export const formatTypeNameByUser = (ids?: readonly Id[] | null) =>
  formatTypeName('rep_user_type', ids).replaceAll(',', '/')

export const formatTypeNameByRepair = (ids?: readonly Id[] | null) =>
  formatTypeName('repair_type', ids) || '-'
