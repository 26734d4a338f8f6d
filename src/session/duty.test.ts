import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { getLocation } from '@/platform/location'
import { useLoginStore } from '@/store/modules/loginStore'
import { changeDuty, dutyStates, refreshDuty, reportPosition } from './duty'

vi.mock('@/platform/location')
vi.mock('@/platform/permission', () => ({ isLocationEnabled: async () => true }))

const here = { longitude: 119.95, latitude: 31.71 }
let requests: ReturnType<typeof startTestBackend>
const reports = () => requests.filter(({ line }) => line.includes('update/position')).map(({ body }) => body)

/** Lets the phone go about its business for so many seconds. */
const pass = async (seconds: number) => {
  await vi.advanceTimersByTimeAsync(seconds * 1000)
  await flushPromises()
}

function start(answers: Record<string, unknown> = {}) {
  vi.useFakeTimers()
  requests = startTestBackend(answers)
  useLoginStore().setLoginInfo({ accessToken: 'token', userInfo: { userId: 9003 } })
  reportPosition()
}

beforeEach(() => void vi.mocked(getLocation).mockResolvedValue(here))
afterEach(() => void vi.useRealTimers())

it('reports where an attendant is while he is at work, and nothing when he rests', async () => {
  start()
  await pass(12)
  expect(reports()).toEqual([])
  await changeDuty(dutyStates.working)
  await pass(0)
  expect(reports()).toEqual([{ position: '119.95,31.71' }])
  await pass(10)
  expect(reports()).toHaveLength(3)
  await changeDuty(dutyStates.resting)
  await pass(20)
  expect(reports()).toHaveLength(3)
})

it('ends with the session, also for a position that is found too late', async () => {
  start()
  await changeDuty(dutyStates.working)
  await pass(1)
  let find: (location: typeof here) => void = () => {}
  vi.mocked(getLocation).mockReturnValue(new Promise(resolve => (find = resolve)))
  await pass(5)
  useLoginStore().clearLoginInfo()
  find(here)
  await pass(20)
  expect(reports()).toHaveLength(1)
})

it('sends nothing while the phone has no position, and goes on when it has', async () => {
  start()
  vi.mocked(getLocation).mockRejectedValue(new Error('denied'))
  await changeDuty(dutyStates.working)
  await pass(20)
  expect(reports()).toEqual([])
  vi.mocked(getLocation).mockResolvedValue(here)
  await pass(5)
  expect(reports()).toHaveLength(1)
})

it.each([
  ['an attendant', [{ parkId: 101 }], 1, 1],
  ['an attendant who has never been at work', [{ parkId: 101 }], null, 0],
  ['somebody whose park was taken from him', [], 1, undefined],
])('knows the duty of %s', async (_, parks, answer, workState) => {
  start({ 'currentUser/attendant': parks, 'query/curUser': { workState: answer } })
  useLoginStore().setLoginInfo({ userInfo: { workState: dutyStates.working } })
  await refreshDuty()
  expect(useLoginStore().userInfo.workState).toBe(workState)
})

it('does not undo what the person has chosen while it was asking', async () => {
  start({ 'currentUser/attendant': [{ parkId: 101 }], 'query/curUser': { workState: 0 } })
  const asking = refreshDuty()
  await changeDuty(dutyStates.working)
  await asking
  expect(useLoginStore().userInfo.workState).toBe(dutyStates.working)
})
