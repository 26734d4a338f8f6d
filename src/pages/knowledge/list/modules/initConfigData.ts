import * as api from '@/common/api'
import { flattenTreeToList } from '@/common/utils'
import { hotWordCache, maxRecentTags, recentTags, treeCache } from './caches'
import { categories, type Category } from './categories'
import { fetchTemplatesFields } from './useLayouts'

const hotWordsPerCategory = 3

/** Brings up to date what the other pages of the knowledge base read. The request layer tells what fails. */
export function initConfigData() {
  const hotWords: api.TagNode[] = []
  hotWordCache.write(hotWords)

  /** Keeps the tags of a category for its filter, some of them as hot words and, at first, as recent tags. */
  async function fetchTags({ key, rootId }: Category) {
    const tree = (await api.findTags({ id: rootId }))?.children ?? []
    treeCache(key).write(tree)
    const tags = flattenTreeToList(tree)
    hotWords.push(...tags.filter(tag => tag.suggest).slice(0, hotWordsPerCategory))
    hotWordCache.write(hotWords)
    const recent = recentTags(key)
    if (!recent.isStored()) recent.write(tags.filter(tag => tag.popular).slice(0, maxRecentTags))
  }

  return Promise.allSettled([fetchTemplatesFields(), ...categories.map(fetchTags)])
}
