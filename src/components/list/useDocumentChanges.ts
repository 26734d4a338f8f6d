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

/** More documents than these are loaded afresh with the whole list. */
const few = 3

/**
 * Keeps a list in step with its documents. One that the person has opened is asked for again when he comes back, so that
 * its card shows whatever has changed; it goes where the list no longer holds it, and everything else stays where it is. A
 * document may pass through several states while other pages cover the list; the last one counts.
 */
export function useDocumentChanges<Item extends object>(
  list: PagedListState<Item>,
  { type, idOf, belongs = () => true }: Options<Item>,
) {
  const { isOnTop } = usePage()
  const waiting = new Map<string | undefined, number | undefined>()

  function catchUp() {
    const outdated: string[] = []
    for (const [id, state] of waiting) {
      const item = list.dataList.find(one => String(idOf(one)) === id) as { state?: Id } | undefined
      if (id === undefined || !item) continue
      if (state !== undefined && !belongs(state)) list.remove(one => one === item)
      else {
        // The new state shows at once; the rest of the record is loaded again below.
        if (state !== undefined) item.state = state
        outdated.push(id)
      }
    }
    if (waiting.has(undefined) || outdated.length > few) list.renew()
    else for (const id of outdated) void list.renewOne(one => String(idOf(one)) === id)
    waiting.clear()
  }

  function note(change: { type: number; id?: Id; state?: number }) {
    if (change.type !== type) return
    waiting.set(change.id === undefined ? undefined : String(change.id), change.state)
    if (isOnTop()) catchUp()
  }
  bus.use('changed', note)
  bus.use('seen', note)
  // There may be a new one.
  bus.use('unanswered', () => note({ type }))
  onPageShow(catchUp)
}
