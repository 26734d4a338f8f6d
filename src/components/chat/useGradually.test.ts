import { effectScope, nextTick, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { useGradually } from './useGradually'

const rows = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => from + index)

it('shows many new rows frame by frame, in order, and forgets at once what has gone', async () => {
  const list = ref(rows(1, 30))
  const scope = effectScope()
  const drawn = scope.run(() =>
    useGradually(
      () => list.value,
      row => row,
    ),
  )!
  expect(drawn.value).toEqual(rows(1, 30))
  // The last one waits to be sent, and stays at the end.
  list.value = [...rows(1, 29), ...rows(31, 100), 30]
  await nextTick()
  expect(drawn.value).toEqual([...rows(1, 29), ...rows(31, 50), 30])
  await vi.waitFor(() => expect(drawn.value).toEqual(list.value))
  list.value = []
  await nextTick()
  expect(drawn.value).toEqual([])
  scope.stop()
})
