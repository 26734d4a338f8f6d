import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { h } from 'vue'
import { getDate } from '@/common/help'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { storage } from '@/platform/storage'
import { navigateHelper } from '@/router'
import { runHooks, topPage } from '@/runtime'
import AcceptanceReminderPop from './AcceptanceReminderPop.vue'

enableAutoUnmount(afterEach)

const several = { showAlert: 1, jumpType: 2 }
const single = { showAlert: 1, jumpType: 1, repNumber: 'WX-7', deviceName: '冲床' }

async function open(answer: object | null, silencedOn = getDate('yestorday'), isHandled = false) {
  startTestBackend({ '/check/alert': answer })
  storage.set('day', silencedOn)
  const page = () => h(AcceptanceReminderPop, { dateKey: 'day', isHandled })
  const { view, tap } = await openTestPage(page, navigateHelper.myTask)
  const reminder = view.getComponent(AcceptanceReminderPop)
  return { reminder, text: () => (view.find('.popup').exists() ? view.get('.popup').text() : ''), tap }
}

it.each<[string, ...Parameters<typeof open>]>([
  ['nothing waits', null],
  ['the backend does not mean to remind', { ...several, showAlert: 0 }],
  ['the user wants to hear no more of it today', several, getDate()],
  ['the user has followed it already', several, undefined, true],
])('stays closed when %s', async (_, ...given) => {
  expect((await open(...given)).text()).toBe('')
})

it('names the one order, and leads to it', async () => {
  const { reminder, text, tap } = await open(single)
  expect(text()).toContain('编号为【WX-7】的【冲床】')
  await tap('前往处理')
  expect(reminder.emitted('follow')).toEqual([[single]])
})

it('is silent for the rest of the day when asked to be, and back on the next one', async () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 4, 10) })
  const { reminder, text, tap } = await open(several)
  const isOpen = () => reminder.getComponent({ name: 'van-popup' }).props('show')
  async function comeBack(day: number, hour: number) {
    vi.setSystemTime(new Date(2026, 2, day, hour))
    runHooks(topPage.value, 'show')
    await flushPromises()
  }
  expect(text()).toContain('前往查看')
  await tap('今日不再提醒')
  await comeBack(4, 23)
  expect(isOpen()).toBe(false)
  await comeBack(5, 7)
  expect(isOpen()).toBe(true)
  vi.useRealTimers()
})
