import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { refusal, startTestBackend } from '@/common/testBackend'
import { useLoginStore } from '@/store/modules/loginStore'
import { useRecordingClient } from '@/vesk/client/recordingClient'
import { connectChat, openChat } from './chat'

const phone = useRecordingClient({
  getConversationInfos: () => '[]',
  getClientId: () => 'phone',
  getConnectionStatus: () => -1,
})
vi.mock('@/vesk/client/openClient', () => ({ openClient: () => Promise.resolve(phone.opened) }))

async function settle() {
  for (const _ of 'abc') {
    await vi.dynamicImportSettled()
    await flushPromises()
  }
}

const connections = () =>
  phone.calls
    .filter(([name]) => name === 'connect' || name === 'disconnect')
    .map(([name, , userId, token]) => [name, userId, token])

beforeEach(() => void phone.calls.splice(0))

it.each([
  ['he signs out while they load', '', undefined, [['disconnect', undefined, undefined]]],
  ['somebody else has come', '3-1', { userId: 4 }, [['disconnect', undefined, undefined]]],
  ['he is still there', '4-1', { userId: 4 }, []],
])(
  'after a reload the phone keeps the chats of whoever is signed in, and no others: %s',
  async (_, holder, userInfo, expected) => {
    startTestBackend({})
    vi.resetModules()
    const [page, { useLoginStore: useLogin }] = await Promise.all([
      import('./chat'),
      import('@/store/modules/loginStore'),
    ])
    phone.answers.getUserId = () => holder
    const login = useLogin()
    login.setLoginInfo({ userInfo: { userId: 4, imToken: 'im4' }, accessToken: 'z' })
    page.connectChat()
    login.clearLoginInfo()
    if (userInfo) login.setLoginInfo({ userInfo })
    await settle()
    expect(connections()).toEqual(expected)
    delete phone.answers.getUserId
  },
)

it('connects whoever is signed in, and asks for his token again when he wants to chat', async () => {
  vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  const answers: Record<string, unknown> = { get_token: refusal }
  const requests = startTestBackend(answers)
  const login = useLoginStore()
  connectChat()
  login.setLoginInfo({ userInfo: { userId: 5 }, accessToken: 'a' })
  await openChat()
  await settle()
  expect(requests).toHaveLength(1)
  expect(connections()).toEqual([])

  answers.get_token = { result: { userId: '5-1', token: 'im5' } }
  await Promise.all([openChat(), openChat()])
  await settle()
  await openChat()
  await settle()
  expect(requests).toHaveLength(2)
  expect(connections()).toEqual([['connect', '5-1', 'im5']])

  // The server refuses the token, which has grown old.
  phone.answers.getConnectionStatus = () => -5
  answers.get_token = refusal
  const failure = vi.spyOn(console, 'error').mockReturnValue()
  vi.useFakeTimers()
  phone.raise('onConnectionStatusChange', -5)
  await vi.advanceTimersByTimeAsync(0)
  expect(failure).toHaveBeenCalled()
  answers.get_token = { result: { userId: '5-1', token: 'im5b' } }
  await vi.advanceTimersByTimeAsync(10_000)
  expect(connections()).toContainEqual(['connect', '5-1', 'im5b'])
  phone.answers.getConnectionStatus = () => 1
  vi.useRealTimers()

  login.clearLoginInfo()
  await settle()
  expect(connections().at(-1)![0]).toBe('disconnect')
})
