import { settings } from '@/settings'
import { findPlugin } from './findPlugin'

/** What the carrier's view grants once the person agrees. */
interface OneClickAuthorisation {
  openid: string
  access_token: string
}

/** The look of the carrier's view. */
export interface OneClickView {
  fullScreen: boolean
  logo: string
  phoneNumberColor: string
  /** The button that confirms. */
  authButton: { color: string; pressedColor: string; radius: string }
  /** The button that leaves for another way to sign in. */
  otherButton: { textColor: string }
  terms: {
    checked: boolean
    checkedImage: string
    checkBoxSize: number
    textColor: string
    termColor: string
    items: { title: string; url: string }[]
  }
}

/** The native plugin of the carriers' one-click sign-in service. */
export interface OneClickPlugin {
  /** Whether the phone's carrier takes part. */
  isAvailable(): Promise<{ available: boolean }>
  /** Gets the carrier ready; rejects without mobile data or permission. */
  preLogin(): Promise<void>
  /** Shows the carrier's view; rejects when the person leaves it. */
  login(view: OneClickView): Promise<OneClickAuthorisation>
  closeView(): Promise<void>
}

export const oneClick = settings.oneClickAppId ? findPlugin<OneClickPlugin>('OneClickLogin') : undefined
