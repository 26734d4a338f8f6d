import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, expect, it, vi } from 'vitest'
import { store } from '@/chat'
import { openTestPage } from '@/common/testPage'
import { goToConversation, navigateHelper } from '@/router'
import { navigateTo } from '@/runtime'
import { useRecordingClient } from '@/vesk/client/recordingClient'
import { toJson } from '@/vesk/json'
import { VeskManager } from '@/vesk/VeskManager'
import ConversationView from './ConversationView.vue'

enableAutoUnmount(afterEach)
// What stands below the title has tests of its own.
vi.mock('@/components/chat/ChatGate.vue', () => ({ default: { render: () => null } }))

const phone = useRecordingClient({
  getUserId: () => 'me',
  getConversationInfo: conversation =>
    toJson({ conversation: JSON.parse(conversation), unreadCount: {}, timestamp: 1 } as never),
  getUserInfo: uid => (uid === '8-4' ? toJson({ uid, displayName: '戈向阳' } as never) : ('' as never)),
})

it('calls nobody by the name of somebody whom he has talked to before on this page', async () => {
  setActivePinia(createPinia())
  VeskManager.init(phone.opened)
  const talkTo = (target: string) => store.setCurrentConversation({ type: 0, target, line: 0 })
  talkTo('7-4')
  const { view } = await openTestPage(
    ConversationView,
    '/pages/IM/conversation/ConversationView?displayName=周志远',
  )
  const title = () => view.get('.conversation-view .title').text()
  expect(title()).toBe('周志远')

  for (const [target, name] of [
    ['9-4', '用户'],
    ['8-4', '戈向阳'],
  ]) {
    navigateTo(navigateHelper.setting)
    talkTo(target!)
    goToConversation({ displayName: '另一位' })
    await flushPromises()
    expect(title()).toBe(name)
  }
})

it('shows whom he has chosen before the chat was connected', async () => {
  phone.answers.getUserId = () => ''
  store.setCurrentConversation({ type: 0, target: '7-4', line: 0 })
  const { view } = await openTestPage(
    ConversationView,
    '/pages/IM/conversation/ConversationView?displayName=周志远',
  )
  const title = () => view.get('.conversation-view .title').text()
  expect(title()).toBe('周志远')
  store.setCurrentConversation({ type: 0, target: '8-4', line: 0 })
  await flushPromises()
  expect(title()).toBe('用户')
  phone.answers.getUserId = () => 'me'
  store.openAwaited()
  await flushPromises()
  expect(title()).toBe('戈向阳')
})
