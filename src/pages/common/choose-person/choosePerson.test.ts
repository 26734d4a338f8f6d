import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { lastQuery, startTestBackend } from '@/common/testBackend'
import { feedback } from '@/runtime'
import { openTestPage } from '@/common/testPage'
import choosePerson from './index.vue'
import chooseRepairman from './repairman.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const user = (id: number, nickname: string) => ({ id: id + 100, userId: id, nickname })

it('keeps the marks over a search and answers the users it has seen, by their keys', async () => {
  const answers = { '/user/query/list': [user(9, '程若溪'), user(2, '顾明川'), user(5, '纪北辰')] }
  startTestBackend(answers)
  const setUserData = vi.fn()
  const address = '/pages/common/choose-person/index?sourceType=copy&max=3&ids=9,77'
  const { view, tap } = await openTestPage(choosePerson, address, { choosePerson: setUserData })
  await tap('顾明川')
  await tap('纪北辰')
  expect(feedback.toast!.text).toBe('最多可以选择3个人员')

  answers['/user/query/list'] = []
  await view.get('input').setValue('无')
  await vi.advanceTimersByTimeAsync(300)
  expect(view.findAll('.user')).toHaveLength(0)
  await tap('确定(3/3)')
  const list = [user(2, '顾明川'), user(9, '程若溪')]
  expect(setUserData).toHaveBeenCalledExactlyOnceWith({ sourceType: 'copy', list, ids: '102,109' })
})

it('keeps who was chosen earlier, also when a search comes before the first list', async () => {
  const all = [user(9, '程若溪'), user(2, '顾明川')]
  const answers = { '/user/query/list': new Promise(() => {}) as unknown }
  const requests = startTestBackend(answers)
  const heard = vi.fn()
  const address = '/pages/common/choose-person/index?ids=9,77'
  const { view, tapAtOnce } = await openTestPage(choosePerson, address, { choosePerson: heard })
  answers['/user/query/list'] = all
  await view.get('input').setValue('顾')
  await tapAtOnce('确定(2/10)')
  expect(requests.at(-1)).toMatchObject({ body: { nickname: '' } })
  expect(heard).toHaveBeenCalledExactlyOnceWith({
    sourceType: 'adminUser',
    list: all.slice(0, 1),
    ids: '109',
  })
})

it('draws a long answer to its end, and only that of the latest search', async () => {
  const seen = new Set<() => void>()
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(private tell: (entries: object[]) => void) {}
      see = () => this.tell([{ isIntersecting: true }])
      observe = () => seen.add(this.see)
      disconnect = () => seen.delete(this.see)
    },
  )
  const crowd = (name: string) => Array.from({ length: 45 }, (_, index) => user(index + 1, `${name}${index}`))
  let answerLate: (users: object[]) => void
  const answers = { '/user/query/list': new Promise<object[]>(resolve => (answerLate = resolve)) as unknown }
  startTestBackend(answers)
  const { view } = await openTestPage(choosePerson, '/pages/common/choose-person/index')
  answers['/user/query/list'] = crowd('赵')
  await view.get('input').setValue('赵')
  await vi.advanceTimersByTimeAsync(300)
  answerLate!(crowd('钱'))
  for (const count of [20, 40, 45]) {
    await vi.waitFor(() => expect(view.findAll('.user')).toHaveLength(count))
    for (const see of seen) see()
  }
  expect(view.text()).toContain('赵44')
  expect(view.text()).not.toContain('钱')
})

const repairmen = [
  { id: 1, userId: 7, realName: '樊景澄' },
  { id: 2, userId: 8, realName: '卓云帆', repUserType: [1] },
]

it('answers a repairman who is not on the order yet', async () => {
  startTestBackend({ '/search/page': { records: repairmen, current: 1, pages: 1 } })
  const setData = vi.fn()
  const address = '/pages/common/choose-person/repairman?supplyUserId=5,7'
  const { view, isOpen } = await openTestPage(chooseRepairman, address, { chooseRepairman: setData })
  const [present, other] = view.findAll('.repairman-card')
  await present!.trigger('click')
  expect(feedback.toast!.text).toBe('不可以选择当前维修员')
  expect(isOpen()).toBe(true)
  await other!.get('.place').trigger('click')
  expect(setData).toHaveBeenCalledExactlyOnceWith(repairmen[1])
  expect(isOpen()).toBe(false)
})

it('searches by the confirmed filters, all of which a reset clears', async () => {
  const requests = startTestBackend({
    '/search/page': { records: [], current: 1, pages: 0 },
    '/team/query/page': { records: [{ tenantId: 31, teamName: '恒驱电气服务组' }] },
    '/goodAt/query/list': [],
  })
  const { view, tap } = await openTestPage(
    chooseRepairman,
    '/pages/common/choose-person/repairman?tenantId=31',
  )
  const lastSearch = async () => {
    await vi.advanceTimersByTimeAsync(300)
    const { size: _, current: __, ...filters } = lastQuery(requests, '/search/page')!
    return Object.fromEntries(Object.entries(filters).filter(([, value]) => value))
  }
  expect(await lastSearch()).toEqual({ tenantId: '31' })
  expect(view.text()).toContain('您查询的条件暂无数据')

  await tap('筛选')
  expect(view.get('[aria-pressed=true]').text()).toBe('恒驱电气服务组')
  await tap('恒驱电气服务组')
  await tap('有派单')
  await view.get('input').setValue('樊')
  expect(await lastSearch()).toEqual({ tenantId: '31', search: '樊' })
  await tap('确定')
  expect(await lastSearch()).toEqual({ workingState: '2', search: '樊' })

  await tap('筛选')
  await tap('重置')
  expect(await lastSearch()).toEqual({})
  expect(view.text()).not.toContain('您查询的条件')
})
