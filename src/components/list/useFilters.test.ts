import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { defineComponent, nextTick } from 'vue'
import { pageKey, type PageContext } from '@/runtime'
import { useFilters, type Filters } from './useFilters'

test('after a reload the list goes by what was confirmed, and the panel holds what was chosen since', async () => {
  interface Values {
    type: string
    isMonitored: string
  }
  const page: { kept?: Record<string, unknown> } = {}
  function open() {
    let filters!: Filters<Values>
    const Host = defineComponent({
      setup() {
        filters = useFilters({ type: '', isMonitored: '' })
        return () => null
      },
    })
    // A reload unmounts nothing.
    mount(Host, { global: { provide: { [pageKey as symbol]: { page } as unknown as PageContext } } })
    return filters
  }
  const before = open()
  before.set({ type: '车床' })
  before.draft.isMonitored = '1'
  await nextTick()

  const { applied, draft, cancel } = open()
  expect([applied, draft]).toEqual([
    { type: '车床', isMonitored: '' },
    { type: '车床', isMonitored: '1' },
  ])
  cancel()
  expect(draft).toEqual(applied)
})
