import { Capacitor } from '@capacitor/core'
import { version } from '../../package.json'

export type Platform = 'android' | 'ios' | 'web'

export const platform = Capacitor.getPlatform() as Platform
export const isNative = Capacitor.isNativePlatform()

/** The version of the running app. */
export const appVersion: string = version

/** Model and system of the phone, as the push registration names them. */
export async function getDeviceInfo() {
  const { Device } = await import('@capacitor/device')
  const { model, osVersion } = await Device.getInfo()
  return { model, version: osVersion }
}
