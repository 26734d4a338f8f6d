import * as api from '@/common/api'
import { flattenTreeToList } from '@/common/utils'
import { hotWordCache, maxRecentTags, recentTags, treeCache } from './caches'
import { categories, type Category } from './categories'
import { fetchTemplatesFields } from './useLayouts'

const hotWordsPerCategory = 3

export async function fetchTree({ key, rootId }: Category, header?: api.Header) {
  const tree = (await api.findTags({ id: rootId }, header))?.children ?? []
  treeCache(key).write(tree)
  return tree
}

/** Brings up to date what the other pages of the knowledge base read. The request layer tells what fails. */
export function initConfigData() {
  const hotWords: api.TagNode[] = []
  hotWordCache.write(hotWords)

  /** Keeps the tags of a category for its filter, some of them as hot words and, at first, as recent tags. */
  async function fetchTags(category: Category) {
    const recent = recentTags(category.key)
    const isFirstTime = !recent.isStored()
    const tags = flattenTreeToList(await fetchTree(category))
    hotWords.push(...tags.filter(tag => tag.suggest).slice(0, hotWordsPerCategory))
    hotWordCache.write(hotWords)
    if (!isFirstTime) return
    const used = recent.read()
    const popular = tags.filter(tag => tag.popular && !used.some(({ id }) => id === tag.id))
    recent.write([...used, ...popular].slice(0, maxRecentTags))
  }

  return Promise.allSettled([fetchTemplatesFields(), ...categories.map(fetchTags)])
}
