import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { feedback } from '@/runtime'
import { useWarehouseTabs } from './useWarehouseTabs'

const houses = [
  { warehouseId: 7, warehouseName: '一号库' },
  { warehouseId: 8, warehouseName: '二号库' },
]

async function open(options?: Parameters<typeof useWarehouseTabs<{ keyword: string }>>[2], found = houses) {
  let tabs!: ReturnType<typeof useWarehouseTabs<{ keyword: string }>>
  mount({
    setup() {
      tabs = useWarehouseTabs(async () => found, { keyword: '' }, options)
      return () => null
    },
  })
  await flushPromises()
  return tabs
}

it('gives each warehouse filters of its own', async () => {
  const { index, current, filters } = await open({ start: '8', given: { keyword: '轴承' } })
  expect(current.value).toEqual(houses[1])
  expect(filters.applied.keyword).toBe('轴承')
  index.value = 0
  expect(filters.applied.keyword).toBe('')
  filters.set({ keyword: '皮带' })
  index.value = 1
  expect(filters.applied.keyword).toBe('轴承')
  index.value = 0
  expect(filters.draft.keyword).toBe('皮带')
})

it('says so when there is no warehouse', async () => {
  expect((await open({}, [])).current.value).toBeUndefined()
  expect(feedback.toast?.text).toContain('未获取到你可以访问的备件库')
})
