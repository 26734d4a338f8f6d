import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { refusal, startTestBackend } from '@/common/testBackend'
import { storage } from '@/platform/storage'
import { useLoginStore } from '@/store/modules/loginStore'
import { openClient } from '@/vesk/client/openClient'
import { useRecordingClient } from '@/vesk/client/recordingClient'
import { connectChat } from './chat'

const phone = useRecordingClient({
  getConversationInfos: () => '[]',
  getClientId: () => 'phone',
  getConnectionStatus: () => -1,
})
vi.mock('@/vesk/client/openClient', () => ({ openClient: vi.fn(async () => phone.opened) }))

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

beforeEach(() => {
  phone.calls.splice(0)
  vi.stubGlobal('requestIdleCallback', (run: () => void) => setTimeout(run))
})

it('connects whoever is signed in as soon as the server lets him in, be it with the same token again', async () => {
  vi.useFakeTimers()
  const answers: Record<string, unknown> = { get_token: new TypeError('offline') }
  const requests = startTestBackend(answers)
  const login = useLoginStore()
  connectChat()
  login.setLoginInfo({ userInfo: { userId: 5 }, accessToken: 'a' })
  await vi.dynamicImportSettled()
  // The page that he has opened comes first.
  expect(openClient).not.toHaveBeenCalled()
  await vi.waitFor(() => expect(requests).toHaveLength(1))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(requests.length).toBeGreaterThan(10)
  expect(connections()).toEqual([])

  answers.get_token = { result: { userId: '5-1', token: 'im5' } }
  await vi.advanceTimersByTimeAsync(5000)
  expect(connections()).toEqual([['connect', '5-1', 'im5']])

  answers.get_token = refusal
  phone.raise('onConnectionStatusChange', -5)
  await vi.advanceTimersByTimeAsync(10_000)
  answers.get_token = { result: { userId: '5-1', token: 'im5' } }
  await vi.advanceTimersByTimeAsync(20_000)
  expect(connections()).toEqual([
    ['connect', '5-1', 'im5'],
    ['connect', '5-1', 'im5'],
  ])

  // Operators don't chat.
  const asked = requests.length
  login.enterSystem('admin', { userInfo: { userId: 5 }, accessToken: 'b' })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(connections().at(-1)![0]).toBe('disconnect')
  expect(requests).toHaveLength(asked)
  login.enterSystem('company', { userInfo: { userId: 5 }, accessToken: 'a' })
  await vi.advanceTimersByTimeAsync(2000)
  expect(connections().at(-1)).toEqual(['connect', '5-1', 'im5'])

  login.clearLoginInfo()
  await vi.advanceTimersByTimeAsync(0)
  expect(connections().at(-1)![0]).toBe('disconnect')
  expect(storage.get('imToken')).toBeUndefined()
  vi.useRealTimers()
})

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
    if (userInfo) login.setLoginInfo({ userInfo, accessToken: 'y' })
    await settle()
    expect(connections()).toEqual(expected)
    delete phone.answers.getUserId
  },
)
