import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { TodoApproval } from '@/common/api'
import { bus } from '@/common/bus'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { navigateHelper } from '@/router'
import { navigateBack, topPage } from '@/runtime'
import approve from './index.vue'
import { approvalPage } from './modules/approvalPage'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const approval = (typeId: number, state: number, deviceName = '', toDoId = 17): TodoApproval => ({
  toDoId,
  toDoListId: `${typeId}-${state}-${toDoId}`,
  typeId,
  state,
  createdTime: '2026-03-04 08:30:00',
  extJson: { deviceName, orderType: 1, taskItemIds: [5, 6] },
})

it.each([
  [1, 1, navigateHelper.deviceApprove, ''],
  [10, 1, navigateHelper.sparepartStockDetail, ''],
  [13, 2, navigateHelper.outRepairDetail, ''],
  [33, 13, navigateHelper.outRepairDetail, 'offerInfo'],
  [33, 14, navigateHelper.outRepairDetail, 'billInfo'],
  [14, 1, '', undefined],
])('an approval of type %i that waits for %i is decided at "%s"', (typeId, state, page, part) => {
  const [path, query] = approvalPage(approval(typeId, state)).split('?')
  expect(path).toBe(page)
  const { currentKey, taskItemIds, id } = Object.fromEntries(new URLSearchParams(query))
  if (page)
    expect({ currentKey, taskItemIds, id }).toEqual({ currentKey: part, taskItemIds: '5,6', id: '17' })
})

async function open(records: TodoApproval[], modules: number[] = []) {
  const page = { records, current: 1, pages: 1 }
  const requests = startTestBackend({
    '/to/do/list/query/page': page,
    '/to/do/list/statistic': {
      get toDoListAll() {
        return page.records.length
      },
      toDoListCheckPatrolPreserve: 1,
    },
    '/query/list': modules.map(resourceId => ({ resourceId })),
  })
  const { view, tap } = await openTestPage(approve, navigateHelper.approveList)
  return {
    view,
    page,
    tap,
    asked: () =>
      requests
        .filter(({ line }) => line.includes('/list/query/page'))
        .map(({ line }) => decodeURIComponent(line)),
    tabs: () => view.findAll('[role=tab]').map(tab => tab.text()),
    cards: () => view.findAll('.card-frame').map(card => card.get('h3').text() + card.get('dd').text()),
  }
}

it('has a tab for each family of documents that the company’s modules know', async () => {
  const { tap, tabs, asked } = await open([approval(4, 1, '车床')], [55, 789])
  expect(tabs()).toEqual(['全部审批(1)', '点巡保审批(1)', '售后单(0)'])
  await tap('最早的在前')
  expect(asked().at(-1)).toContain('typeIds=&xfields=created_time&xorders=asc')
  await tap('点巡保审批')
  expect(asked().at(-1)).toContain('typeIds=2,3,4,5&xfields=created_time&xorders=desc')
  expect(asked()).toHaveLength(3)
})

it('takes out the card that was opened where approvals have no id of their own', async () => {
  const nameless = (name: string, toDoId: number) => ({
    ...approval(1, 1, name, toDoId),
    toDoListId: undefined as never,
  })
  const { view, page, cards } = await open([nameless('车床', 1), nameless('冲床', 2)])
  await view.findAll('.card-frame')[1]!.trigger('click')
  page.records = [nameless('车床', 1)]
  navigateBack()
  await flushPromises()
  expect(cards()).toEqual(['设备台账待审批车床'])
})

it('shows what has come in; what was decided goes, or gives its place to the next step', async () => {
  const [lathe, press, grinder] = [approval(6, 1, '车床'), approval(6, 4, '冲床', 18), approval(1, 1, '磨床')]
  const { view, page, cards, tabs } = await open([lathe, press])
  const choose = async (index: number) => {
    await view.findAll('.card-frame')[index]!.trigger('click')
    await flushPromises()
  }
  await choose(0)
  expect(topPage.value).toMatchObject({
    entry: { name: 'repairDetail' },
    query: { id: '17', type: '6', state: '1' },
  })
  // Only looked at, while somebody else wants a decision.
  page.records = [grinder, lathe, press]
  navigateBack()
  await flushPromises()
  expect(cards()).toEqual(['设备台账待审批磨床', '新建维修待审批车床', '维修单挂起待审批冲床'])
  expect(tabs()).toEqual(['全部审批(3)'])

  await choose(1)
  page.records = [grinder, approval(6, 3, '车床'), press]
  bus.emit('changed', { type: 6, id: 17 })
  await flushPromises()
  // Before he is back.
  expect(cards()).toEqual(['设备台账待审批磨床', '维修单待分配车床', '维修单挂起待审批冲床'])
  navigateBack()
  await flushPromises()

  await choose(1)
  page.records = [grinder, press]
  bus.emit('changed', { type: 6, id: 17 })
  await flushPromises()
  expect(cards()).toEqual(['设备台账待审批磨床', '维修单挂起待审批冲床'])
  expect(tabs()).toEqual(['全部审批(2)'])
})
