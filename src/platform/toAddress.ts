import { Capacitor } from '@capacitor/core'

/** From where the web view can show, play and fetch a file that is known by its path, as `toLocalPath` gives it. */
export const toAddress = (path: string) => Capacitor.convertFileSrc(path.replace(/^(blob:[^#]+)#.*/, '$1'))
