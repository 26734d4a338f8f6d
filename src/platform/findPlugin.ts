import { Capacitor, registerPlugin } from '@capacitor/core'

/** A native plugin by its name; absent where the app was built without it, as in every browser. */
export const findPlugin = <T>(name: string) =>
  Capacitor.isPluginAvailable(name) ? registerPlugin<T>(name) : undefined
