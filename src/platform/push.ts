import { Capacitor, registerPlugin } from '@capacitor/core'

export interface NotificationEvent {
  notificationEventType: string
  extras?: { url?: string; [field: string]: unknown }
}

/** The native push plugin. */
export interface PushPlugin {
  initJPushService(): void
  addConnectEventListener(listener: (event: { connectEnable: boolean }) => void): void
  getRegistrationID(listener: (answer: { registerID?: string }) => void): void
  addNotificationListener(listener: (event: NotificationEvent) => void): void
  setBadge(options: { badge: number }): void
}

const name = 'JG-JPush'

/** Absent where the app was built without the plugin, as in every browser. */
export const push = Capacitor.isPluginAvailable(name) ? registerPlugin<PushPlugin>(name) : undefined
