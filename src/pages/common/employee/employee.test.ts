import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { bus } from '@/common/bus'
import { refusal, startTestBackend } from '@/common/testBackend'
import { feedback, topPage } from '@/runtime'
import { openTestPage } from '@/common/testPage'
import employee from './employee.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const names = ['方志衡', '许承泽', '邵立群', '樊振业']
const people = names.map((name, index) => ({
  userId: index + 1,
  nickname: name,
  repUserId: index + 1,
  repUserName: name,
  state: name === '樊振业' ? '派单已满' : '空闲',
}))
const page = { records: people, current: 1, pages: 1 }
const lists = { '/getScheduleUser': page, '/user/query/page': page, '/list/organTree': page }

async function open(query: string, answers = {}) {
  const requests = startTestBackend({ ...answers, ...lists })
  const setUser = vi.fn()
  const picker = await openTestPage(employee, `/pages/common/employee/employee?${query}`, {
    employee: setUser,
  })
  const chosen = () => picker.view.findAll('.employee-card.chosen-card').map(card => card.get('b').text())
  return { ...picker, setUser, requests, chosen }
}

const several = 'multiple=true&limit=2'
const transfer = 'id=17&taskItemIds=171,172&applicantId=8&toDoListId=90'
const transferred = {
  userId: 2,
  approveStatus: 400,
  ids: ['171', '172'],
  id: '17',
  applicantId: '8',
  toDoListId: '90',
  taskItemIds: ['171', '172'],
}

it.each([
  ['type=6&id=17', 'POST /repair/api/repair/assign', { id: '17', repUserId: 2, repUserName: '许承泽' }],
  ['type=7&id=17', 'POST /repair/api/maintenance/assign', { id: '17', repUserId: 2, repUserName: '许承泽' }],
  [
    `type=14&id=17&${several}`,
    'PUT /repair/api/repair/audit/help',
    { id: '17', approveStatus: 400, userIds: [3, 2] },
  ],
  [`type=3&${transfer}`, 'PUT /check/api/check/transfer/audit', transferred],
  [`type=4&${transfer}`, 'PUT /patrol/api/plan/transfer', transferred],
  [`type=5&${transfer}`, 'POST /preserve/api/preservePlan/transfer', transferred],
])('%s sends %s', async (query, line, body) => {
  const changed = vi.fn()
  const stop = bus.on('changed', changed)
  const { tap, requests, isOpen } = await open(query)
  await tap('邵立群')
  await tap('许承泽')
  await tap('确定')
  expect(requests.at(-1)).toEqual({ line, body })

  await vi.advanceTimersByTimeAsync(500)
  expect(isOpen()).toBe(false)
  const isTransfer = body === transferred
  expect(topPage.value!.entry.name).toBe(isTransfer ? 'home' : 'setting')
  expect(changed).toHaveBeenCalledTimes(isTransfer ? 0 : 1)
  stop()
})

it.each([
  ['type=13', { userId: 2, userName: '许承泽' }],
  [`type=13&${several}`, { userId: [3, 2], userName: ['邵立群', '许承泽'] }],
])('%s answers the page below', async (query, answer) => {
  const { tap, setUser, isOpen } = await open(query)
  await tap('确定')
  expect(feedback.toast!.text).toBe('请选择人员!')
  await vi.advanceTimersByTimeAsync(1000)

  for (const name of ['邵立群', '许承泽', '方志衡', '许承泽', '许承泽']) await tap(name)
  await tap('确定')
  expect(setUser).toHaveBeenCalledExactlyOnceWith(answer)
  expect(isOpen()).toBe(false)
})

it('offers nobody who is off duty or has enough orders', async () => {
  const { tap, chosen } = await open('type=6')
  await tap('樊振业')
  expect(chosen()).toEqual([])
})

it.each([
  ['forgets one', 'type=6', []],
  ['keeps several', `type=14&${several}`, ['方志衡']],
])('%s with a search', async (_, query, kept) => {
  const { view, tap, chosen, requests } = await open(query)
  await tap('方志衡')
  expect(chosen()).toEqual(['方志衡'])
  await view.get('input').setValue('许')
  await vi.advanceTimersByTimeAsync(300)
  expect(requests.at(-1)!.line).toContain(`repUserName=${encodeURIComponent('许')}`)
  expect(chosen()).toEqual(kept)
})

it.each([
  ['type=6&id=17', '/repair/assign', [], 2],
  [`type=3&${transfer}`, '/transfer/audit', ['方志衡'], 1],
])('%s stays open when it is refused', async (query, path, kept, loads) => {
  const { tap, chosen, requests, isOpen } = await open(query, { [path]: refusal })
  await tap('方志衡')
  await tap('确定')
  await vi.advanceTimersByTimeAsync(500)
  expect(isOpen()).toBe(true)
  expect(chosen()).toEqual(kept)
  expect(requests.filter(({ line }) => line.startsWith('GET'))).toHaveLength(loads)
})
