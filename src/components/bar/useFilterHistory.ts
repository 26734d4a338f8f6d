import { shallowRef } from 'vue'
import type { Id } from '@/common/api'
import { storage } from '@/platform/storage'

/** What the filters keep, by storage key. */
export interface FilterHistories {
  'history-team-list': { tenantId: Id; teamName: string }
  'history-goodat-list': { goodAtId: Id; goodAtName: string }
  'history-region-list': { areaCode: Id; label: string }
}

type Fields<Entry> = { value: keyof Entry & string; text: keyof Entry & string }

/** Which fields of an entry hold the value of the filter and its name. */
const fields: { [Name in keyof FilterHistories]: Fields<FilterHistories[Name]> } = {
  'history-team-list': { value: 'tenantId', text: 'teamName' },
  'history-goodat-list': { value: 'goodAtId', text: 'goodAtName' },
  'history-region-list': { value: 'areaCode', text: 'label' },
}

const maxEntries = 6

/** The last choices of a filter, newest first. Filters of the same kind share them. */
export function useFilterHistory<Name extends keyof FilterHistories>(name: Name) {
  type Entry = FilterHistories[Name]
  const optionMap: Fields<Entry> = fields[name]
  const entries = shallowRef(storage.get<Entry[]>(name) ?? [])

  const find = (list: readonly Entry[], value: unknown) =>
    list.find(entry => String(entry[optionMap.value]) === String(value))

  /** A choice that is there already keeps its place. */
  function add(entry: Entry) {
    if (find(entries.value, entry[optionMap.value])) return
    entries.value = [entry, ...entries.value].slice(0, maxEntries)
    storage.set(name, entries.value)
  }

  return { entries, optionMap, find, add }
}
