import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import type { Repairer } from '@/common/api'
import { refusal, startTestBackend } from '@/common/testBackend'
import { navigateHelper, pageTable } from '@/router'
import { navigateTo, reLaunch, startPages, topPage } from '@/runtime'
import { openChat } from '@/session/chat'
import { useLoginStore } from '@/store/modules/loginStore'
import RepairmanCard from './RepairmanCard.vue'

const man: Repairer = { userId: 9, realName: '周志远', total: 88, teamName: '精工队', repUserType: [1, 2] }

startPages({ pages: pageTable, tabPages: [], guard: () => undefined })
beforeEach(() => void reLaunch(navigateHelper.setting))

it.each<[string, Repairer, string[]]>([
  ['a repairman', man, ['4.4分', '精工队（机械,电气）']],
  ['one without a score', { ...man, total: undefined, repUserType: [] }, ['0分', '精工队（-）']],
  ['an assistant', { repUserType: [-1], total: 100 }, ['5.0分', '-（外部协助员）']],
  ['an assistant with a trade', { ...man, type: 3 }, ['4.4分', '精工队（外部协助员）']],
])('tells about %s', (_, info, texts) => {
  startTestBackend({})
  const card = mount(RepairmanCard, { props: { info } })
  expect([card.get('.score').text(), card.get('.team').text()]).toEqual(texts)
})

it.each([
  [1, 3, '工作中(3/3)', false],
  [0, 3, '休息中(3/3)', true],
  [0, 2, '休息中(2/3)', false],
])('marks in state %i with %i orders who can take no more', (state, repairOrderCount, text, isFull) => {
  startTestBackend({})
  const info = { ...man, state, repairOrderCount, outRepairLimit: 3 }
  const label = mount(RepairmanCard, { props: { info, showWorkState: true } }).get('.work-state')
  expect(label.text()).toBe(text)
  expect(label.classes('full')).toBe(isFull)
})

it.each([
  ['1,0', [0, 0], '111.32km'],
  ['120.5,31.3', [120.5, 31.3], '0.00km'],
  ['', [0, 0], ''],
  ['1,0', [], ''],
  [refusal, [0, 0], ''],
])('shows from %s to %s the distance "%s"', async (position, repairLocation, expected) => {
  startTestBackend({ '/position/9': position })
  const card = mount(RepairmanCard, { props: { info: man, showDistance: true, repairLocation } })
  await flushPromises()
  expect(card.get('.place').text().replace('-', '').trim()).toBe(expected)
})

it('opens the profile of a repairman of the platform only', async () => {
  startTestBackend({})
  const outsider = mount(RepairmanCard, { props: { info: { ...man, repUserType: [-1] } } })
  await outsider.trigger('click')
  expect(outsider.emitted('click')).toHaveLength(1)
  expect(topPage.value!.path).toBe(navigateHelper.setting)
  await mount(RepairmanCard, { props: { info: man } }).trigger('click')
  expect(topPage.value).toMatchObject({ path: navigateHelper.repairMan, query: { userId: '9' } })
})

const conversationPage = '/pages/IM/conversation/ConversationView'

async function contact(bound: unknown) {
  const requests = startTestBackend({ '/getByKey': bound })
  useLoginStore().userInfo = { userId: 5 }
  const card = mount(RepairmanCard, { props: { info: man, showChatIcon: true, orderId: 7 } })
  await card.get('.chat').trigger('click')
  await card.get('.chat').trigger('click')
  await flushPromises()
  return requests.filter(({ body }) => body).map(({ body }) => body)
}

it.each([
  [
    [3, 7],
    [7, 3],
  ],
  [
    [3, '7', 5],
    [7, 3, 5],
  ],
  [undefined, [7]],
])('puts the order first among %j in the chat', async (bound, outRepairIds) => {
  const { store } = (await openChat())!
  const setCurrentConversation = vi.spyOn(store, 'setCurrentConversation')
  const sent = await contact(bound && { outRepairInfos: bound.map(id => ({ id })) })
  expect(sent).toEqual([{ key: '5-9', value: JSON.stringify({ outRepairIds }) }])
  expect(setCurrentConversation).toHaveBeenCalledWith({ type: 0, target: '9-4', line: 0 })
  expect(topPage.value).toMatchObject({
    path: conversationPage,
    query: { displayName: '周志远', orderConnectKey: '5-9' },
  })
})

it('leaves the open conversation alone when the person has gone on before the answer', async () => {
  const { store } = (await openChat())!
  const setCurrentConversation = vi.spyOn(store, 'setCurrentConversation')
  const answer = contact(null)
  navigateTo(navigateHelper.setting)
  const open = topPage.value
  await answer
  expect(setCurrentConversation).not.toHaveBeenCalled()
  expect(topPage.value).toBe(open)
})

it('goes back to a conversation page that lies open', async () => {
  navigateTo(`${conversationPage}?displayName=a`)
  const open = topPage.value
  navigateTo(navigateHelper.setting)
  await contact(null)
  expect(topPage.value).toBe(open)
})

it('opens no chat whose orders it could not read', async () => {
  vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  expect(await contact(refusal)).toEqual([])
  expect(topPage.value!.path).toBe(navigateHelper.setting)
})
