import type { LocalNotificationsPlugin } from '@capacitor/local-notifications'
import { isNative, platform } from './device'
import { findPlugin } from './findPlugin'
import { push } from './push'

export type PermissionKind = 'camera' | 'record' | 'location' | 'photoLibrary' | 'storage'

/**
 * `refused` holds for this time, `denied` until the person changes it in the settings. Where it is `off`, the phone tells its
 * position to no app.
 */
type PermissionAnswer = 'granted' | 'refused' | 'denied' | 'off'

/** What a browser calls the permissions that it keeps; pictures and files come through its own picker. */
const browserNames: Partial<Record<PermissionKind, string>> = {
  camera: 'camera',
  record: 'microphone',
  location: 'geolocation',
}

/** Undecided counts as granted: the browser asks by itself as soon as the camera or position is used. */
async function askBrowser(name: string): Promise<PermissionAnswer> {
  try {
    const { state } = await navigator.permissions.query({ name: name as PermissionName })
    return state === 'denied' ? 'denied' : 'granted'
  } catch {
    return 'granted'
  }
}

/** Android's web view can't tell these permissions; using the device for a moment makes the phone ask. */
async function askByUse(constraints: MediaStreamConstraints): Promise<PermissionAnswer> {
  try {
    const stream = await navigator.mediaDevices.getUserMedia(constraints)
    for (const track of stream.getTracks()) track.stop()
    return 'granted'
  } catch (error) {
    return (error as Error).name === 'NotAllowedError' ? 'denied' : 'granted'
  }
}

async function askForLocation(): Promise<PermissionAnswer> {
  const { Geolocation } = await import('@capacitor/geolocation')
  try {
    const { location, coarseLocation } = await Geolocation.requestPermissions()
    if (location === 'granted' || coarseLocation === 'granted') return 'granted'
    return location === 'denied' ? 'denied' : 'refused'
  } catch {
    return 'off'
  }
}

/** Asks the person for a permission, unless the phone knows the answer. */
export async function requestPermission(kind: PermissionKind): Promise<PermissionAnswer> {
  const name = browserNames[kind]
  if (!name) return 'granted'
  if (isNative && kind === 'location') return askForLocation()
  if (platform === 'android') return askByUse(kind === 'camera' ? { video: true } : { audio: true })
  return askBrowser(name)
}

/** Whether the phone tells the app its position, if only an approximate one. Where it is `off`, it tells nobody. */
export async function getLocationState(): Promise<'on' | 'denied' | 'off'> {
  const { Geolocation } = await import('@capacitor/geolocation')
  try {
    const { location, coarseLocation } = await Geolocation.checkPermissions()
    return location === 'denied' && coarseLocation === 'denied' ? 'denied' : 'on'
  } catch {
    // A browser may know no permissions.
    return isNative ? 'off' : 'on'
  }
}

export const isLocationEnabled = async () => (await getLocationState()) === 'on'

interface SettingsPlugin {
  open(page: { optionAndroid: string; optionIOS: string }): Promise<unknown>
}

const notifications = findPlugin<LocalNotificationsPlugin>('LocalNotifications')
const phoneSettings = findPlugin<SettingsPlugin>('NativeSettings')

/** False only where the phone shows none of the notifications that the app would send. */
export async function areNotificationsEnabled() {
  if (!push || !notifications) return true
  // Since version 13 it calls denied only what the plugin itself has asked for.
  if (platform === 'android') return (await notifications.areEnabled()).value
  return (await notifications.checkPermissions()).display !== 'denied'
}

export const canOpenSettings = Boolean(phoneSettings)

/** Opens the page of the phone's settings that says what the app may do. */
export const openAppSettings = () =>
  phoneSettings?.open({ optionAndroid: 'application_details', optionIOS: 'app' })

export const openNotificationSettings = () =>
  phoneSettings?.open({ optionAndroid: 'app_notification', optionIOS: 'appNotification' })

/** Opens the page of the phone's settings that switches its location service, or the app's own if that has been denied it. */
export async function openLocationSettings() {
  const isDenied = (await getLocationState()) === 'denied'
  await phoneSettings?.open({
    optionAndroid: isDenied ? 'application_details' : 'location',
    optionIOS: 'app',
  })
}
