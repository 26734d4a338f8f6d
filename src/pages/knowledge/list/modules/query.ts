import type { KnowledgeQuery } from '@/common/api'
import { categories, type CategoryKey } from './categories'

/** What a list of entries goes by: picked tag ids by category, and words, as soon as there have been any. */
export type QueryParams = Record<CategoryKey, string[]> & { keywords?: string }

/** Letters of a search: people paste whole messages of their machines. */
export const longestSearch = 200

export const emptyQuery = () =>
  ({ ...Object.fromEntries(categories.map(({ key }) => [key, []])), keywords: '' }) as unknown as QueryParams

/** Ids may come from an address; one with other characters would be read as part of the query. */
export const isId = (id: string) => /^[\w-]+$/.test(id)

export const tagTerm = (ids: readonly string[]) =>
  ` (${ids.map(id => `all_hierarchy_tag_ids:"${id}"`).join(' OR ')}) `

/** Words that all have to occur. What the query language would take for its own is read as text. */
function wordTerm(keywords = '') {
  const words = keywords
    .replace(/["():\\/[\]{}^~]/g, ' ')
    .split(' ')
    .filter(word => word.trim())
    .map(word => (/^(AND|OR|NOT)$/.test(word) ? word.toLowerCase() : word))
  return words.length ? `${words.join(' AND ')} ` : ''
}

/** The words as typed, and the query that the backend makes of them and the tags. */
export function dealSearchParams(params: QueryParams): KnowledgeQuery {
  const picked = categories.map(({ key }) => params[key].filter(isId)).filter(ids => ids.length)
  return {
    keywords: [wordTerm(params.keywords), ...picked.map(tagTerm)].filter(Boolean).join('AND'),
    rawKeywords: params.keywords,
    tagIds: picked.flat(),
  }
}
