import type { Id } from '@/common/api'
import { bus } from '@/common/bus'
import { onPageShow, usePage } from '@/runtime'
import type { PagedListState } from './usePagedList'

interface Options<Item> {
  /** Bill type of `billTypeEnu`. */
  type: number
  idOf: (item: Item) => Id | undefined
  /** Whether the list still holds a document in this state; always where it isn't given. */
  belongs?: (state: number) => boolean
}

/**
 * Keeps a list in step with what happens to its documents: one that has moved on shows its new state, or goes where the
 * list no longer holds it, and everything else stays where it is. A document may pass through several states while other
 * pages cover the list; the one in which the person comes back counts.
 */
export function useDocumentChanges<Item extends object>(
  list: PagedListState<Item>,
  { type, idOf, belongs = () => true }: Options<Item>,
) {
  const { isOnTop } = usePage()
  const waiting = new Map<string | undefined, number | undefined>()

  function catchUp() {
    if (!waiting.size) return
    let isUnknown = waiting.has(undefined)
    for (const [id, state] of waiting) {
      const item = list.dataList.find(one => String(idOf(one)) === id) as { state?: Id } | undefined
      if (!item || String(item.state) === String(state)) continue
      if (state === undefined) isUnknown = true
      else if (belongs(state)) item.state = state
      else list.remove(one => one === item)
    }
    waiting.clear()
    if (isUnknown) list.renew()
  }

  function note(change: { type: number; id?: Id; state?: number }) {
    if (change.type !== type) return
    waiting.set(change.id === undefined ? undefined : String(change.id), change.state)
    if (isOnTop()) catchUp()
  }
  bus.use('changed', note)
  bus.use('seen', note)
  onPageShow(catchUp)
}
