import type { Paging } from '@/common/api'
import type { RecordPage } from './usePagedList'

/** All records of a list, page by page, for whoever looks for one of them and stops there. */
export async function* eachRecord<Item>(ask: (paging: Paging) => Promise<RecordPage<Item> | undefined>) {
  for (let current = 1; ; current++) {
    const page = await ask({ current, size: 100 })
    yield* page?.records ?? []
    if (!(current < Number(page?.pages))) return
  }
}
