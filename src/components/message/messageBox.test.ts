import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { InboxMessage } from '@/common/api'
import { bus } from '@/common/bus'
import { refusal, startTestBackend } from '@/common/testBackend'
import { openTestPage, settle } from '@/common/testPage'
import messageCentre from '@/pages/notice/message/index.vue'
import operatorMessages from '@/pages/admin/notice/index.vue'
import { navigateHelper } from '@/router'
import { goBack, topPage } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const message = (fields: Partial<InboxMessage>): InboxMessage => ({
  id: 1,
  title: '通知',
  message: '<p>内容</p>',
  status: 0,
  sourceBillId: 88,
  sourceBillType: 13,
  createdTime: '2026-03-04 08:30:00',
  ...fields,
})

async function open(
  page: typeof messageCentre,
  path: string,
  records: InboxMessage[],
  count = records.length,
) {
  const answers: Record<string, unknown> = {
    '/query/page': { records, current: 1, pages: 1 },
    queryUnreadMsgNumById: count,
  }
  const requests = startTestBackend(answers)
  useLoginStore().setAppLoginType(path.includes('admin') ? 'admin' : 'companyUser')
  // The bar of the tabs has counted them.
  useLoginStore().setMesgCount(count)
  const { view, tap } = await openTestPage(page, path)
  return { view, answers, requests, tap }
}

it.each<[string, Partial<InboxMessage>, string, Record<string, string>]>([
  [
    'an order',
    { appRoute: 'outRepairDetail', taskId: '-1', taskItemId: [3, 4], extJson: { tab: 'billInfo' } },
    navigateHelper.outRepairDetail,
    { id: '88', type: '13', taskId: '', taskItemIds: '3,4', tab: 'billInfo', showOrder: 'false' },
  ],
  [
    'an order to pay for',
    { appRoute: 'outRepairDetail', title: '维修支付通知', taskId: '7' },
    navigateHelper.outRepairDetail,
    { taskId: '7', taskItemIds: '', showOrder: 'true' },
  ],
  [
    'a bill',
    { appRoute: 'quicklyOrderInfo', extJson: { quotationId: 5 } },
    navigateHelper.quicklyOrderInfo,
    { id: '5', state: '1' },
  ],
  [
    'a plan that nobody hands over',
    { appRoute: 'checkDetail', extJson: { transferFlag: 0 } },
    navigateHelper.checkDetail,
    { id: '88', transferFlag: '' },
  ],
  ['an announcement', { messageType: 2 }, '/pages/notice/notice-detail', { id: '88' }],
])('a message opens %s', async (_, fields, path, query) => {
  const { view } = await open(messageCentre, navigateHelper.message, [message(fields)])
  await view.get('.message-card').trigger('click')
  await settle()
  expect(topPage.value).toMatchObject({ path, query })
})

it.each(['router', 'constructor', 'noSuchPage', 'purchaseOrderDetail', undefined])(
  'a message for the page "%s", which is unknown or not for the reader, stays and shows all of its text',
  async appRoute => {
    const { view } = await open(messageCentre, navigateHelper.message, [message({ appRoute })])
    await view.get('.message-card').trigger('click')
    await settle()
    expect(topPage.value?.path).toBe(navigateHelper.message)
    expect(view.find('.message-card .html-view').exists()).toBe(true)
  },
)

it('takes a message out for a reader who is back before the backend has marked it', async () => {
  const records = [message({ appRoute: 'outRepairDetail' })]
  const { view, answers } = await open(messageCentre, navigateHelper.message, records)
  let mark = () => {}
  answers['/read/1'] = new Promise<void>(resolve => (mark = resolve))
  await view.get('.message-card').trigger('click')
  await settle()
  goBack()
  await settle()
  expect(view.findAll('.message-card')).toHaveLength(1)
  answers['/query/page'] = { records: [] }
  mark()
  await settle()
  expect(view.findAll('.message-card')).toHaveLength(0)
})

it('leaves the message that is being read in its place when another one arrives', async () => {
  const titled = (id: number) => message({ id, title: `第${id}条` })
  const { view, answers } = await open(messageCentre, navigateHelper.message, [3, 2, 1].map(titled))
  await view.findAll('.message-card')[1]!.trigger('click')
  answers['/query/page'] = { records: [4, 3, 1].map(titled), current: 1, pages: 1 }
  bus.emit('notified', undefined)
  await settle()
  expect(view.findAll('.message-card h3').map(title => title.text())).toEqual([
    '第4条',
    '第3条',
    '第2条',
    '第1条',
  ])
  expect(view.find('.html-view').exists()).toBe(true)
})

it('loads the next page below a message that is being read', async () => {
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(private see: (entries: object[]) => void) {}
      observe = () => this.see([{ isIntersecting: true }])
      disconnect() {}
    },
  )
  const { view, answers, requests } = await open(messageCentre, navigateHelper.message, [message({ id: 2 })])
  await view.find('.message-card').trigger('click')
  requests.length = 0
  Object.defineProperty(answers, '/query/page', {
    get: () => (requests.length < 9 ? { records: [message({ id: 1 })], current: 1, pages: 2 } : refusal),
  })
  bus.emit('notified', undefined)
  await settle()
  const asked = requests.flatMap(({ line }) => /current=\d/.exec(line) ?? [])
  expect(asked).toEqual(['current=1', 'current=2'])
})

it('counts down with every message that is read, and asks for the true count after a part was marked', async () => {
  const records = [
    message({ id: 1 }),
    message({ id: 2, status: 1 }),
    message({ id: 3, appRoute: 'patrolDetail' }),
  ]
  const { view, answers, requests, tap } = await open(messageCentre, navigateHelper.message, records, 4)
  const login = useLoginStore()
  login.setChatMesgCount(2)
  expect(login.unReadMesgCount).toBe(6)
  const cards = () => view.findAll('.message-card')
  await cards()[0]!.trigger('click')
  await cards()[0]!.trigger('click')
  await cards()[1]!.trigger('click')
  expect([login.unReadMesgCount, login.unReadChatMesgCount]).toEqual([5, 2])
  expect(cards()[0]!.classes()).not.toContain('unread')

  await tap('巡检')
  answers.queryUnreadMsgNumById = 2
  await tap('全部已读')
  expect(view.text()).toContain('确认设置当前选项卡数据全部已读？')
  await tap('确认')
  const sent = requests.find(({ line }) => line.endsWith('markTheMessageRead'))
  expect(sent?.body).toEqual({ sourceBillType: 4, status: 0 })
  expect(login.unReadMesgCount).toBe(4)
})

it('leaves a message that could not be deleted, and its count', async () => {
  const { answers, tap, view } = await open(messageCentre, navigateHelper.message, [message({})])
  answers['/deleteMsg/1'] = refusal
  await tap('删除')
  expect(view.findAll('.message-card')).toHaveLength(1)
  expect(useLoginStore().unReadMesgCount).toBe(1)
  answers['/deleteMsg/1'] = answers.queryUnreadMsgNumById = 0
  answers['/query/page'] = { records: [] }
  await tap('删除')
  expect(view.text()).toContain('没有未读消息')
  expect(useLoginStore().unReadMesgCount).toBe(0)
})

it('deletes one message after the other while the badge is still being counted', async () => {
  const records = [message({ id: 1 }), message({ id: 2 }), message({ id: 3 })]
  const { answers, requests, tap } = await open(messageCentre, navigateHelper.message, records)
  answers.queryUnreadMsgNumById = new Promise(() => {})
  await tap('删除')
  await tap('删除')
  const deleted = requests.filter(({ line }) => line.startsWith('DELETE')).map(({ line }) => line.at(-1))
  expect(deleted).toEqual(['1', '2'])
})

it('clears the messages though they are still being marked as read', async () => {
  const { answers, requests, tap } = await open(messageCentre, navigateHelper.message, [message({})])
  answers.markTheMessageRead = new Promise(() => {})
  for (const text of ['全部已读', '确认', '清空', '确认']) await tap(text)
  expect(requests.some(({ line }) => line.endsWith('cleanUserMessage'))).toBe(true)
})

it('narrows an operator’s messages by several bill types, and leaves announcements whole', async () => {
  const asked = (requests: { line: string }[]) =>
    requests
      .filter(({ line }) => line.includes('essage/query/page'))
      .at(-1)!
      .line.split('?')[1]
  const operator = await open(operatorMessages, navigateHelper.adminNewMessage, [])
  await operator.tap('采购')
  expect(asked(operator.requests)).toMatch(/^sourceBillTypes=16%2C19%2C20%2C27%2C28%2C29&status=0&/)

  const worker = await open(messageCentre, navigateHelper.message, [])
  await worker.tap('备件')
  await worker.tap('公告通知')
  expect(asked(worker.requests)).toMatch(/^sourceBillType=25&status=&/)
  await worker.tap('业务通知')
  expect(asked(worker.requests)).toMatch(/^sourceBillType=&status=0&/)
  const { length } = worker.requests
  bus.emit('notified', undefined)
  await settle()
  expect(worker.requests.length).toBe(length + 1)
})
