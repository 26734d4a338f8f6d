/*
 * Plays the native push plugin and the backend to see what notifications and registration ids lead
 * to. Events go straight into `handleNotification`; effects are then read from the bus, the login
 * store, the page on top or the recorded requests. Effects that need an answer or a navigation are
 * awaited, while bus events must have come by the time the call returns.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { defineComponent } from 'vue'
import { bus } from '@/common/bus'
// What is loaded on demand would come too late for the order of events here.
import '@/common/service'
import { startTestBackend } from '@/common/testBackend'
import { storage } from '@/platform/storage'
import { navigateHelper, pageTable, tabPages } from '@/router'
import { reLaunch, startPages, topPage } from '@/runtime'
import PageStack from '@/runtime/PageStack.vue'
import { useLoginStore } from '@/store/modules/loginStore'
import { handleNotification, startPushNotifications } from './pushNotifications'

/**
 * `vi.mock` is moved above the imports, so the object its factory uses has to be hoisted with it.
 */
const push = vi.hoisted(() => ({
  initJPushService: vi.fn(),
  addConnectEventListener: vi.fn(),
  getRegistrationID: vi.fn(),
  addNotificationListener: vi.fn(),
  setBadge: vi.fn(),
}))
vi.mock('@/platform/push', () => ({ push }))

const page = defineComponent(() => () => null)

beforeEach(() => storage.clear())

/**
 * Starts the app's page table at a path, with an empty component for each page and the tab bar,
 * and no guard in the way.
 */
async function open(path: string) {
  startPages({ pages: pageTable, tabPages, guard: () => undefined })
  reLaunch(path)
  mount(PageStack, { props: { load: async () => page, tabBar: page } })
  await flushPromises()
}

// Both counts have an answer ready, 4 and 9; the one of the other system must stay 0.
it.each([
  ['company', { unReadMesgCount: 4, unReadAdminMesgCount: 0 }],
  ['admin', { unReadMesgCount: 0, unReadAdminMesgCount: 9 }],
])('an arriving message is counted in the %s system, and pages hear of it', async (system, counts) => {
  const reload = vi.fn()
  const stop = bus.on('notified', reload)
  startTestBackend({
    'dmpMessage/queryUnreadMsgNumById': 4,
    'back/message/queryUnreadMsgNumById': 9,
  })
  storage.set('systemType', system)
  handleNotification({ notificationEventType: 'notificationArrived' })
  expect(reload).toHaveBeenCalledTimes(1)
  stop()
  await vi.waitFor(() => expect(useLoginStore()).toMatchObject(counts))
})

it('a notice with a picture pops up; an address in its place does no harm', async () => {
  const notice = { notificationId: 7, popupImage: 'https://a.test/notice.png', state: 1 }
  const shown = vi.fn()
  const stop = bus.on('notice', shown)
  // No JSON, JSON without a picture, and a whole notice: only the last may reach the bus, with
  // `type: 1` added.
  for (const url of ['https://a.test', '{"notificationId":7}', JSON.stringify(notice)])
    handleNotification({ notificationEventType: 'other', extras: { url } })
  expect(shown.mock.calls).toEqual([[{ ...notice, type: 1 }]])
  stop()
})

it('a tapped message leads to the messages', async () => {
  await open(navigateHelper.setting)
  handleNotification({ notificationEventType: 'notificationOpened' })
  await vi.waitFor(() => expect(topPage.value!.path).toBe(navigateHelper.message))
})

it('registers an id that comes after the sign-in, and none without a user', async () => {
  const requests = startTestBackend({})
  const login = useLoginStore()
  startPushNotifications()
  // The listener that was handed to the plugin; calling it stands for the phone's answer.
  const [tell] = push.getRegistrationID.mock.lastCall!
  tell({ registerID: 'early' })
  await flushPromises()
  login.setLoginInfo({ accessToken: 'token' })
  expect(requests).toEqual([])
  tell({ registerID: 'late' })
  // Arrays must match in length, too: a request for the early id beside this one would fail.
  await vi.waitFor(() => expect(requests).toMatchObject([{ body: { registrationId: 'late', appType: 1 } }]))
})
