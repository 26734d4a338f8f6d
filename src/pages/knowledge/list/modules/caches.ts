import type { KnowledgeEntry, TagNode, TemplateLayout } from '@/common/api'
import { storage } from '@/platform/storage'
import type { CategoryKey } from './categories'

/*
 * What the pages of the knowledge base keep on the phone. What the backend knows ends with the session, what people have
 * looked for stays.
 */

type RecentTag = Pick<TagNode, 'id' | 'name'>

/** A stored value; `otherwise` stands for none. */
function cache<Value>(name: string, otherwise: Value, lifetime?: { until: 'update' }) {
  const key = `knowledge.${name}`
  return {
    isStored: () => storage.get(key) !== undefined,
    read: () => storage.get<Value>(key) ?? otherwise,
    write: (value: Value) => storage.set(key, value, lifetime),
  }
}
const lasting = { until: 'update' } as const

/** The layouts of entries by template id. */
export const layoutCache = cache<Record<string, TemplateLayout>>('templatesFields', {})
export const treeCache = (category: CategoryKey) => cache<TagNode[]>(`${category}TreeList`, [])
export const hotWordCache = cache<RecentTag[]>('hotSearchList', [])
/** The entry that was opened last. */
export const entryCache = cache<KnowledgeEntry | undefined>('detail', undefined)
export const hotWordSwitch = cache('isShowHotContent', true, lasting)

const upperFirstCase = (text: string) => text.charAt(0).toUpperCase() + text.slice(1)

export const recentTags = (category: CategoryKey) =>
  cache<RecentTag[]>(`history${upperFirstCase(category)}List`, [], lasting)

export const maxRecentTags = 6

/** Puts tags before the others, unless all of them are there already. */
export function rememberTags(category: CategoryKey, tags: readonly RecentTag[]) {
  const recent = recentTags(category)
  const known = recent.read()
  const isKnown = (list: readonly RecentTag[], tag: RecentTag) => list.some(({ id }) => id === tag.id)
  if (tags.every(tag => isKnown(known, tag))) return
  const added = tags.map(({ id, name }) => ({ id, name }))
  recent.write([...added, ...known.filter(tag => !isKnown(added, tag))].slice(0, maxRecentTags))
}

const searchHistory = cache<string[]>('historySearchList', [], lasting)

export const readSearches = () => searchHistory.read()
export const clearSearches = () => searchHistory.write([])
/** The latest search comes first, and each only once. */
export const rememberSearch = (text: string) =>
  text.trim() && searchHistory.write([...new Set([text, ...searchHistory.read()])])
