import { watch } from 'vue'
import { readJson } from '@/common/api'
import { bus, type NoticePopup } from '@/common/bus'
import { push, type NotificationEvent } from '@/platform/push'
import { storage } from '@/platform/storage'
import { navigateHelper } from '@/router'
import { switchTab, topPage } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'

/** Registers with the push service where the app has it, and listens for the rest of the run. */
export function startPushNotifications() {
  if (!push) return
  const login = useLoginStore()
  const register = () => push!.getRegistrationID(({ registerID }) => login.setJiguangId(registerID))
  // A sign-in registers the id that is there. One that comes later, or changes, is registered then.
  watch(
    () => login.registrationId,
    async () => {
      const { saveJiguangForm } = await import('@/common/service/modules/user')
      if (login.accessToken) saveJiguangForm().catch(() => {})
    },
  )
  push.initJPushService()
  push.addConnectEventListener(({ connectEnable }) => connectEnable && register())
  register()
  // The phone may still get what is meant for somebody who has signed out.
  push.addNotificationListener(event => login.accessToken && handleNotification(event))
}

export function handleNotification({ extras, notificationEventType }: NotificationEvent) {
  if (extras?.url) announce(extras.url)
  if (notificationEventType === 'notificationArrived') void receivedMsg()
  if (notificationEventType === 'notificationOpened') handleMsg()
}

const isCompany = () => (storage.get('systemType') ?? 'company') === 'company'

/** Shows the picture of a notice, when the notification carries one. */
function announce(json: string) {
  try {
    const notice = readJson(json) as NoticePopup | null
    if (notice?.popupImage) bus.emit('notice', { ...notice, type: isCompany() ? 1 : 2 })
  } catch {
    // Other notifications use the field for an address.
  }
}

async function receivedMsg() {
  bus.emit('notified', undefined)
  const { refreshMesgCount } = await import('@/common/service/modules/message')
  void refreshMesgCount(isCompany() ? 'company' : 'admin')
}

function handleMsg() {
  const { path } = topPage.value ?? {}
  // The tap has started the app: the router sends the first page to the messages.
  if (!path) return storage.set('handleMsg', 1)
  const messages =
    useLoginStore().appLoginType === 'admin' ? navigateHelper.adminNewMessage : navigateHelper.message
  if (path !== messages) setTimeout(() => switchTab(messages))
}
