import { settings } from './settings'
import type { SearchParams } from './source'

const storageKey = 'graphSearch.searchParams'

/** The last search, also after a reload; at first the codes of the default model. */
export function readSearch(): SearchParams {
  let stored: Partial<SearchParams> | null = null
  try {
    stored = JSON.parse(localStorage.getItem(storageKey) ?? 'null')
  } catch {
    // What can't be read counts as nothing.
  }
  return { name: String(stored?.name ?? settings.defaultModel), code: String(stored?.code ?? '') }
}

export function storeSearch(search: SearchParams) {
  try {
    localStorage.setItem(storageKey, JSON.stringify(search))
  } catch {
    // A browser that stores nothing begins with the default model again.
  }
}
