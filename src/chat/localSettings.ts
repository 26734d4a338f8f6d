import { storage } from '@/platform/storage'
import { VeskManager } from '@/vesk/VeskManager'
import { state } from './state'

const { misc } = state

/** What the user has chosen for this phone. */
type Flag =
  | 'enableNotification'
  | 'enableNotificationMessageDetail'
  | 'enableCloseWindowToExit'
  | 'enableAutoLogin'
  | 'enableMinimize'

const ownKey = (suffix: string) => () => `${VeskManager.getUserId()}-${suffix}`

/** Where each is stored, and what holds before anything was chosen. */
const localSettings: Record<Flag, { key: () => string; usual: boolean }> = {
  enableNotification: { key: ownKey('notification'), usual: true },
  enableNotificationMessageDetail: { key: ownKey('notificationDetail'), usual: true },
  enableCloseWindowToExit: { key: ownKey('closeWindowToExit'), usual: false },
  enableAutoLogin: { key: ownKey('autoLogin'), usual: false },
  enableMinimize: { key: () => 'minimizable', usual: true },
}
const flags = Object.keys(localSettings) as Flag[]

export function _loadUserLocalSettings() {
  for (const flag of flags) {
    const { key, usual } = localSettings[flag]
    const stored = storage.get<string>(key())
    misc[flag] = stored ? stored === '1' : usual
  }
}

const setter = (flag: Flag) => (enable: boolean) => {
  misc[flag] = enable
  storage.set(localSettings[flag].key(), enable ? '1' : '0')
}

export const setEnableNotification = setter('enableNotification')
export const setEnableNotificationDetail = setter('enableNotificationMessageDetail')
export const setEnableCloseWindowToExit = setter('enableCloseWindowToExit')
export const setEnableAutoLogin = setter('enableAutoLogin')
export const setEnableMinimize = setter('enableMinimize')
