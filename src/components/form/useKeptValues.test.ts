import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { reactive, ref } from 'vue'
import { pageKey, type Page } from '@/runtime'
import { useKeptValues } from './useKeptValues'

/** A page that is built anew, as by a reload, finds what the last one has kept. */
function open(kept: Page['kept'], step?: string) {
  const page = { kept: structuredClone(kept) } as Page
  const answer = reactive({ remark: '', isRefused: undefined as boolean | undefined })
  const task = ref(step)
  mount(
    { setup: () => useKeptValues('decision', answer, () => task.value), render: () => null },
    { global: { provide: { [pageKey as symbol]: { page } } } },
  )
  return { page, answer, task }
}

/** The phone closes the app right after that. */
function write(step: string) {
  const { page, answer, task } = open(undefined, step)
  Object.assign(answer, { remark: '价格偏高', isRefused: true })
  return { page, answer, task }
}

const written = { remark: '价格偏高', isRefused: true }
const blank = { remark: '', isRefused: undefined }

it.each([
  ['the same step', '请购', written],
  ['another step', '用印', blank],
])('a reload brings words back for %s', (_, step, found) => {
  const { page } = write('请购')
  const later = open(page.kept)
  // Nobody knows yet which step it is.
  expect(later.answer).toEqual(written)
  later.task.value = step
  expect(later.answer).toEqual(found)
})

it('begins anew when the next step comes up, also for a reload right after it', () => {
  const { page, answer, task } = write('请购')
  task.value = '用印'
  expect(answer).toEqual(blank)
  expect(open(page.kept, '用印').answer).toEqual(blank)
})
