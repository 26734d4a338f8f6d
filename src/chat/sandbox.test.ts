import { IDBFactory, IDBKeyRange } from 'fake-indexeddb'
import { Hono } from 'hono'
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { openBrowserClient } from '@/vesk/browser/openBrowserClient'
import { TextMessageContent } from '@/vesk/contents/text'
import { Conversation } from '@/vesk/conversation'
import { VeskManager } from '@/vesk/VeskManager'
import { createBackend } from '../../sandbox/backend'
import { chat } from '../../sandbox/chat'
import { mountPath } from '../../sandbox/paths'
import { createWorld } from '../../sandbox/world'
import { store } from '.'

const [me, colleague, repairman] = ['1001-1', '1004-1', '7806-4']
const { conversation: shown, misc } = store.state

const app = new Hono().basePath(mountPath)
chat(createBackend(app, createWorld()))

/** Somebody else does something; `place` is where, from his side. */
const act = (as: string, place: string, deed: string, text = '') =>
  app.request(`/sandbox/control/chat/act?${new URLSearchParams({ as, place, deed, text })}`)

const texts = () =>
  shown.currentConversationMessageList.map(message => message.messageContent.digest(message))
const findRow = (target: string) =>
  shown.conversationInfoList.find(({ conversation }) => conversation.target === target)!

test('a person chats with the sandbox, and the next one finds nothing of it', async () => {
  // One message is of a type that no version of the app knows.
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.stubGlobal('fetch', app.request)
  vi.stubGlobal('indexedDB', new IDBFactory())
  vi.stubGlobal('IDBKeyRange', IDBKeyRange)
  setActivePinia(createPinia())
  VeskManager.init(await openBrowserClient())
  store.init()
  await VeskManager.connect(me!, 'im.1001')
  await vi.waitFor(() => expect(misc.connectionStatus).toBe(1))
  expect(findRow(repairman!)).toMatchObject({ _unread: 3 })
  expect(findRow(repairman!).conversation._target!._displayName).toBe('戈向阳')

  store.setCurrentConversation(new Conversation(0, colleague!))
  const conversation = shown.currentConversationInfo!.conversation
  await act(colleague!, `0-0-${me}`, 'typing')
  await vi.waitFor(() => expect(shown.inputtingUser?.uid).toBe(colleague))
  await act(colleague!, `0-0-${me}`, 'text', 'from him')
  await vi.waitFor(() => expect(texts().at(-1)).toBe('from him'))
  expect(shown.inputtingUser).toBeNull()

  await app.request('/sandbox/control/chat/cut')
  await vi.waitFor(() => expect(misc.connectionStatus).toBeLessThan(1))
  for (const text of ['one', 'two'])
    VeskManager.sendConversationMessage(conversation, new TextMessageContent(text))
  await vi.waitFor(() => expect(texts().slice(-2)).toEqual(['one', 'two']))
  await act(colleague!, `0-0-${me}`, 'text', 'meanwhile')
  await app.request('/sandbox/control/chat/connect')
  await vi.waitFor(() => expect(texts().slice(-4)).toEqual(['from him', 'meanwhile', 'one', 'two']))
  const isSent = () => shown.currentConversationMessageList.every(({ status }) => status !== 0)
  await vi.waitFor(() => expect(isSent()).toBe(true))

  await act(colleague!, `0-0-${me}`, 'recall')
  await vi.waitFor(() => expect(texts().at(-3)).toBe('顾明川撤回了一条消息'))

  const count = shown.currentConversationMessageList.length
  let hasMore = true
  while (hasMore)
    hasMore = await new Promise<boolean>(resolve =>
      store.loadConversationHistoryMessages(
        () => resolve(true),
        () => resolve(false),
      ),
    )
  const uids = shown.currentConversationMessageList.map(({ messageUid }) => messageUid)
  expect(uids.length).toBeGreaterThanOrEqual(count)
  expect(uids).toEqual([...new Set(uids)].toSorted((one, other) => (one < other ? -1 : 1)))

  const group = shown.conversationInfoList.find(info => info.conversation.type === 1)!
  store.setCurrentConversation(group.conversation)
  const { owner } = VeskManager.getGroupInfo(group.conversation.target)
  await act(owner, `1-0-${group.conversation.target}`, 'remove', me)
  await vi.waitFor(() => expect(shown.currentConversationInfo).toBeNull())
  store.setCurrentConversation(group.conversation)
  expect(shown.currentConversationInfo).toMatchObject({ _hasLeft: true })
  expect(texts().at(-1)).toContain('移除了群组')

  await VeskManager.disconnect()
  expect([shown.conversationInfoList, shown.unreadCount, misc.connectionStatus]).toEqual([[], 0, -1])
}, 60_000)
