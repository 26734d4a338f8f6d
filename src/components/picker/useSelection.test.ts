import { expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { feedback } from '@/runtime'
import { useSelection } from './useSelection'

it('refuses a choice beyond the limit until one is taken back', () => {
  vi.useFakeTimers()
  const chosen = ref<readonly (string | number)[]>([1, '2'])
  const { toggle, isChosen } = useSelection(chosen, { keyOf: id => id, limit: 2 })

  toggle(3)
  expect(chosen.value).toEqual([1, '2'])
  expect(feedback.toast?.text).toBe('您最多可以选择2个')

  toggle(2)
  toggle(3)
  expect(chosen.value).toEqual([1, 3])
  expect(isChosen('3')).toBe(true)
  vi.useRealTimers()
})

it('replaces a single choice and keeps it when tapped again', () => {
  const chosen = ref<readonly number[]>([])
  const { toggle } = useSelection(chosen, { keyOf: id => id, multiple: false })
  for (const id of [1, 2, 2]) toggle(id)
  expect(chosen.value).toEqual([2])
})
