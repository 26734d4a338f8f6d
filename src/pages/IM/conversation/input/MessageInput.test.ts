import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { store } from '@/chat'
import { type ShownMessage, withChanges } from '@/chat/state'
import * as recorders from '@/platform/recorder'
import { pageKey } from '@/runtime'
import type { MessagePayload } from '@/vesk/contents/MessageContent'
import { useRecordingClient } from '@/vesk/client/recordingClient'
import { fromJson, type Json, toJson } from '@/vesk/json'
import { VeskManager } from '@/vesk/VeskManager'
import MessageInput from './MessageInput.vue'

vi.mock('@/platform/mp3', () => ({ loadMp3: () => ({ sampleRate: 1, encode: () => new Blob() }) }))

let draft = ''
const group = { type: 1, target: 'g1', line: 0 }
const phone = useRecordingClient({
  getUserId: () => 'me',
  getConversationInfo: () =>
    toJson({
      conversation: group,
      draft,
      unreadCount: {},
      timestamp: 1,
      isTop: false,
      isSilent: false,
    } as never),
  setConversationDraft: (_conversation, text) => void (draft = text),
  getUserInfo: uid => toJson({ uid, displayName: uid } as never),
})

const sent = () =>
  phone.calls
    .filter(([name]) => name === 'sendMessage')
    .map(([, , payload]) => fromJson(payload as Json<MessagePayload>) as MessagePayload)

const open = () =>
  mount(MessageInput, {
    props: { conversationInfo: store.state.conversation.currentConversationInfo! },
    attachTo: document.body,
    global: { provide: { [pageKey as symbol]: { page: { hooks: { hide: new Set() } } } } },
  })

beforeEach(() => {
  setActivePinia(createPinia())
  draft = ''
  phone.calls.length = 0
  VeskManager.init(phone.opened)
  store.setCurrentConversation(group)
})
afterEach(() => {
  store.setCurrentConversationInfo(null)
  document.body.replaceChildren()
})

test('whoever was called by name is called, though the person has left in between; at most 200 characters go', async () => {
  const first = open()
  await first.vm.mention({ from: 'u7', conversation: group } as ShownMessage)
  await first.vm.mention({ from: 'u8', conversation: group } as ShownMessage)
  const box = first.get('textarea')
  await box.setValue(box.element.value.replace('@u8 ', '请看'))
  first.unmount()

  const second = open()
  expect(second.get('textarea').element.value).toBe('@u7 请看')
  await second.vm.insertText('一'.repeat(300))
  await second.get('.send').trigger('click')
  expect(sent()).toMatchObject([
    { searchableContent: `@u7 请看${'一'.repeat(194)}`, mentionedType: 1, mentionedTargets: ['u7'] },
  ])
  expect(draft).toBe('')
})

test('a draft that comes late is taken over, but never over what somebody writes', async () => {
  const { conversation } = store.state
  const input = open()
  const box = input.get('textarea')
  const arrive = (text: string) => {
    draft = text
    conversation.currentConversationInfo = withChanges(conversation.currentConversationInfo!, { draft })
    return flushPromises()
  }
  await arrive('主轴')
  await arrive('主轴异响')
  expect(box.element.value).toBe('主轴异响')
  await box.setValue('皮带')
  await arrive('主轴异响，先停机')
  expect(box.element.value).toBe('皮带')
})

test('a word that still has to be chosen is not sent', async () => {
  const input = open()
  const box = input.get('textarea')
  await box.trigger('compositionstart')
  await box.setValue('zhuzhou')
  await input.get('.send').trigger('click')
  expect(sent()).toEqual([])
  await box.setValue('主轴')
  await box.trigger('compositionend')
  await input.get('.send').trigger('click')
  expect(sent()).toMatchObject([{ searchableContent: '主轴' }])
})

/** A finger is laid on the button that records. */
async function speak() {
  const input = open()
  await input.get('[aria-label="语音"]').trigger('click')
  const hold = input.get('.hold')
  hold.element.setPointerCapture = () => {}
  await hold.trigger('pointerdown', { isPrimary: true })
  await flushPromises()
  return hold
}

test('nothing records for whoever lets go while the phone asks for the microphone', async () => {
  let allow!: (recorder: recorders.Recorder) => void
  vi.spyOn(recorders, 'startRecorder').mockReturnValue(new Promise(resolve => (allow = resolve)))
  const cancel = vi.fn()
  const hold = await speak()
  await hold.trigger('pointerup')
  allow({ cancel, getLevel: () => 0, stop: () => Promise.resolve(new Blob()) })
  await flushPromises()
  expect(cancel).toHaveBeenCalledOnce()
  expect(store.state.misc.isRecording).toBe(false)
  expect(sent()).toEqual([])
})

test.each([
  ['goes out', false, 1],
  ['is dropped when its speaker has signed out meanwhile', true, 0],
])('a voice message that has to be encoded first %s', async (_, hasLeft, count) => {
  let encode!: (sound: Blob) => void
  const stop = () => new Promise<Blob>(resolve => (encode = resolve))
  vi.spyOn(recorders, 'startRecorder').mockResolvedValue({ cancel: vi.fn(), getLevel: () => 0, stop })
  const now = vi.spyOn(performance, 'now').mockReturnValue(0)
  const hold = await speak()
  now.mockReturnValue(3000)
  await hold.trigger('pointerup')
  if (hasLeft) void VeskManager.disconnect()
  encode(new Blob())
  await flushPromises()
  expect(sent()).toHaveLength(count)
})
