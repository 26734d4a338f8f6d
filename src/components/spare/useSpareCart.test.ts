import { expect, it } from 'vitest'
import { nextTick, reactive, ref } from 'vue'
import type { PagedListState } from '@/components/list/usePagedList'
import { useSpareCart, type CartLine } from './useSpareCart'

it('knows today’s stock also of what comes back after the list', async () => {
  const bearing = { id: 1, productName: '轴承', stockNum: 6 }
  const lines = ref<CartLine<typeof bearing>[]>([])
  useSpareCart({
    lines,
    list: reactive({ dataList: [bearing] }) as unknown as PagedListState<typeof bearing>,
    idOf: ({ id }) => id,
    search: () => async () => ({ records: [] }),
  })
  lines.value.push({ ...bearing, stockNum: 76, count: 10, checked: true })
  await nextTick()
  expect(lines.value[0]!.stockNum).toBe(6)
})
