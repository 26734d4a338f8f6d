/*
 * Looks up the native push plugin once, when the module loads, and describes the methods it is
 * used by. Answers and events come back through listeners, not promises.
 */
import { findPlugin } from './findPlugin'

export interface NotificationEvent {
  notificationEventType: string
  extras?: { url?: string; [field: string]: unknown }
}

/** The native push plugin. */
interface PushPlugin {
  initJPushService(): void
  addConnectEventListener(listener: (event: { connectEnable: boolean }) => void): void
  getRegistrationID(listener: (answer: { registerID?: string }) => void): void
  addNotificationListener(listener: (event: NotificationEvent) => void): void
  setBadge(options: { badge: number }): void
}

export const push = findPlugin<PushPlugin>('JG-JPush')
