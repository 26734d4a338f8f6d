import type { Id } from '@/common/api'
import { bus } from '@/common/bus'
import { onPageShow } from '@/runtime'
import type { PagedListState } from './usePagedList'

interface Options<Item> {
  keyOf: (item: Item) => Id
  /** What the backend still lists of the item's document. */
  lookUp: (item: Item) => Promise<{ records: Item[] }>
}

/**
 * For a list of what waits for the person, who does it on other pages. The item that he opened last is looked up again as
 * soon as its page tells of a change, and when he comes back: it goes when it is done, or gives its place to what the same
 * document waits for next. Answers what remembers an opened item.
 */
export function useOpenedItem<Item extends object>(
  { dataList, remove }: PagedListState<Item>,
  { keyOf, lookUp }: Options<Item>,
) {
  let opened: Item | undefined

  const find = (key: Id) => dataList.findIndex(item => keyOf(item) === key)

  async function check() {
    if (!opened) return
    const key = keyOf(opened)
    // What can't be asked for stays.
    const answer = await lookUp(opened).catch(() => undefined)
    const index = find(key)
    if (!answer || index < 0) return
    const next =
      answer.records.find(item => keyOf(item) === key) ?? answer.records.find(item => find(keyOf(item)) < 0)
    if (next) dataList[index] = next
    else remove(item => keyOf(item) === key)
    if (opened && keyOf(opened) === key) opened = next
  }

  onPageShow(() => void check())
  bus.use('changed', () => void check())

  return (item: Item) => void (opened = item)
}
