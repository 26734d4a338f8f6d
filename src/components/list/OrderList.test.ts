import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { h } from 'vue'
import type { Id, Paging } from '@/common/api'
import { bus } from '@/common/bus'
import { billTypeEnu, repairStateMap } from '@/common/constant'
import { openTestPage, settle } from '@/common/testPage'
import { navigateBack, navigateTo } from '@/runtime'
import OrderList from './OrderList.vue'
import { defineOrders } from './orderTable'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const { pending, running } = repairStateMap.codes
const type = billTypeEnu.repair

async function open(start: string[] = [], more: { renewsOnShow?: boolean } = { renewsOnShow: false }) {
  const orders = [1, 2, 3].map(id => ({ id, state: pending as number, offers: 0 }))
  const load = vi.fn(async ({ state }: { state?: number; accessMode: number } & Paging) => {
    const records = orders.filter(order => !state || order.state === state).map(order => ({ ...order }))
    return { records, current: 1, pages: 1, total: records.length }
  })
  const loadCounts = vi.fn(async () => ({ open: orders.length, all: 0 }))
  const table = defineOrders({
    noun: '维修单',
    type,
    ...more,
    tabs: [
      { name: '未完结', count: 'open', states: repairStateMap.options(['approving', 'pending']) },
      { name: '全部', count: 'all', filter: repairStateMap.options() },
    ],
    filters: { accessMode: 1, name: '' },
    search: { prop: 'name', placeholder: '' },
    load,
    loadCounts,
    card: ({ id, state, offers }) => ({
      title: `单${id}-${offers.toString()}`,
      label: repairStateMap.label(state),
    }),
    open: () => {},
  })
  const page = { render: () => h(OrderList as never, { table, start, filters: { accessMode: 2 } }) }
  const { view, tap } = await openTestPage(page, '/pages/common/detail-page')

  return {
    load,
    tap,
    /** Leaves out of an order what its card reads. */
    spoil: (id: Id) =>
      Object.assign(
        orders.find(one => one.id === id)!,
        { offers: undefined },
      ),
    tabs: () => view.findAll('[role=tab]').map(tab => tab.text()),
    cards: () => view.findAll('.item').map(card => card.text()),
    reason: () => view.get('.empty-state').text(),
    async search(word: string) {
      await view.get('input').setValue(word)
      await view.get('input').trigger('keypress', { keyCode: 13 })
      await settle()
    },
    /** Somebody else reports a fault while another page lies over the list. */
    async report() {
      navigateTo('/pages/user/setting/setting')
      await settle()
      orders.unshift({ id: 4, state: pending, offers: 0 })
      navigateBack()
      await settle()
    },
    /** What happens to an order on a page over the list; somebody makes an offer for it, too. */
    async move(id: Id, ...states: number[]) {
      navigateTo('/pages/user/setting/setting')
      await settle()
      for (const state of states) bus.emit('seen', { type, id, state })
      const order = orders.find(one => one.id === Number(id))!
      Object.assign(order, { state: states.at(-1), offers: order.offers + 1 })
      navigateBack()
      await settle()
    },
  }
}

test('opens at the state that the page was asked for, with the counts behind the tabs', async () => {
  const { load, tap, tabs, cards } = await open(['未完结', '待维修'])
  expect(load.mock.lastCall![0]).toEqual({ accessMode: 2, name: '', state: pending, current: 1, size: 10 })
  expect(cards()).toEqual(['单1-0待维修', '单2-0待维修', '单3-0待维修'])
  expect(tabs()).toEqual(['未完结(3)', '全部', '待审批', '待维修'])
  await tap('待审批')
  expect(cards()).toEqual([])
})

test('blames the search for an empty list only where somebody has searched', async () => {
  const { reason, search } = await open(['待审批'])
  expect(reason()).toBe('暂无维修单')
  await search('车床')
  expect(reason()).toBe('没有符合条件的维修单')
})

test('an order that has moved on leaves its state, and the card of one that stays shows what is new', async () => {
  const { load, tap, move, cards } = await open(['待维修'])
  await move('2', running)
  expect(load).toHaveBeenCalledOnce()
  await move(3, running, pending)
  expect(cards()).toEqual(['单1-0待维修', '单3-1待维修'])

  await tap('全部')
  await move(1, running)
  expect(cards()).toEqual(['单1-1维修中', '单2-1维修中', '单3-1待维修'])
})

test('what the counts tell of is in the list', async () => {
  const { report, tabs, cards } = await open(['待维修'], {})
  await report()
  expect(tabs()[0]).toBe('未完结(4)')
  expect(cards()).toEqual(['单4-0待维修', '单1-0待维修', '单2-0待维修', '单3-0待维修'])
})

test('after an answer got lost the list is there with what may be new', async () => {
  const { load } = await open(['待维修'])
  navigateTo('/pages/user/setting/setting')
  bus.emit('unanswered', undefined)
  expect(load).toHaveBeenCalledOnce()
  navigateBack()
  await vi.advanceTimersByTimeAsync(300)
  expect(load).toHaveBeenCalledTimes(2)
})

test('a record that its card can not show leaves the others where they are', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const { cards, spoil, tap } = await open()
  spoil(2)
  await tap('待维修')
  expect(cards()).toEqual(['单1-0待维修', '', '单3-0待维修'])
  expect(log).toHaveBeenCalled()
})
