import { isNative } from './device'

/** Keeps the phone's screen upright. A browser's window is its owner's matter. */
export async function lockPortrait() {
  if (!isNative) return
  const { ScreenOrientation } = await import('@capacitor/screen-orientation')
  await ScreenOrientation.lock({ orientation: 'portrait-primary' })
}

/** Colours the text of the phone's status bar, under which the pages draw. */
export async function setStatusBarText(color: 'black' | 'white') {
  if (!isNative) return
  const { StatusBar, Style } = await import('@capacitor/status-bar')
  await StatusBar.setStyle({ style: color === 'white' ? Style.Dark : Style.Light })
}

/** Takes the start screen away; it has covered the app since the tap on its icon. */
export async function hideStartScreen() {
  if (isNative) await (await import('@capacitor/splash-screen')).SplashScreen.hide()
}
