import type { Id } from '@/common/api'

/**
 * What somebody has chosen, perhaps days ago in a draft, gets the stock of today. `find` answers records among which it is;
 * what can't be found stays as it was.
 */
export const renewChosen = <Item extends object, Chosen extends Item>(
  chosen: readonly Chosen[],
  find: (item: Chosen) => Promise<{ records?: Item[] | null }>,
  idOf: (item: Item) => Id,
) =>
  Promise.allSettled(
    chosen.map(async item => {
      const { records } = await find(item)
      const now = records?.find(record => String(idOf(record)) === String(idOf(item)))
      if (now) Object.assign(item, now)
    }),
  )
