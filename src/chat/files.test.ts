import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { useRecordingClient } from '@/vesk/client/recordingClient'
import type { PickedFile } from '@/vesk/contents/MediaMessageContent'
import type { MessagePayload } from '@/vesk/contents/MessageContent'
import { Conversation } from '@/vesk/conversation'
import { fromJson, type Json } from '@/vesk/json'
import { VeskManager } from '@/vesk/VeskManager'
import { store } from '.'

const phone = useRecordingClient({ getUserId: () => 'me' })
setActivePinia(createPinia())
VeskManager.init(phone.opened)

const path = '/storage/emulated/0/图纸.pdf'

test.each<[string, PickedFile | string, string, string]>([
  ['its own name', { path, name: '主轴.pdf', size: 3 }, '主轴.pdf', '3'],
  ['the end of its path', { path, size: 3 }, '图纸.pdf', '3'],
  ['the end of its path', { path, name: undefined, size: 3 }, '图纸.pdf', '3'],
  ['the end of its path', path, '图纸.pdf', '0'],
])('a document is sent by %s: %j', async (_, file, searchableContent, content) => {
  store.sendFile(new Conversation(0, 'u1'), file)
  await Promise.resolve()
  const [name, , payload] = phone.calls.at(-1)!
  expect(name).toBe('sendMessage')
  expect(fromJson(payload as Json<MessagePayload>)).toMatchObject({ searchableContent, content })
})
