import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it } from 'vitest'
import { getDate } from '@/common/help'
import { startTestBackend } from '@/common/testBackend'
import { storage } from '@/platform/storage'
import AcceptanceReminderPop from './AcceptanceReminderPop.vue'

enableAutoUnmount(afterEach)

const several = { showAlert: 1, jumpType: 2 }
const single = { showAlert: 1, jumpType: 1, repNumber: 'WX-7', deviceName: '冲床' }

async function open(answer: object | null, silencedOn = getDate('yestorday'), isHandled = false) {
  startTestBackend({ '/check/alert': answer })
  storage.set('day', silencedOn)
  const reminder = mount(AcceptanceReminderPop, { props: { dateKey: 'day', isHandled } })
  await flushPromises()
  return reminder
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
  const reminder = await open(single)
  expect(reminder.text()).toContain('编号为【WX-7】的【冲床】')
  await reminder
    .findAll('button')
    .find(button => button.text() === '前往处理')!
    .trigger('click')
  expect(reminder.emitted('follow')).toEqual([[single]])
})

it('is silent for the rest of the day when asked to be', async () => {
  const reminder = await open(several)
  expect(reminder.text()).toContain('前往查看')
  await reminder
    .findAll('button')
    .find(button => button.text() === '今日不再提醒')!
    .trigger('click')
  expect(storage.get('day')).toBe(getDate())
})
