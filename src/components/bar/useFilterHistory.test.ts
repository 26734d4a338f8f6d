import { expect, it } from 'vitest'
import { useFilterHistory } from './useFilterHistory'

it('keeps the last six choices in the order in which they were new', () => {
  const { add } = useFilterHistory('history-team-list')
  for (const tenantId of [1, 2, 3, 4, 5, 6, '2', 7]) add({ tenantId, teamName: `${tenantId}队` })
  const { entries } = useFilterHistory('history-team-list')
  expect(entries.value.map(({ tenantId }) => tenantId)).toEqual([7, 6, 5, 4, 3, 2])
})
