import { SystemBars, SystemBarsStyle, SystemBarType } from '@capacitor/core'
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
  // Older web views of Android end below the bar, which is white then.
  const top = getComputedStyle(document.documentElement).getPropertyValue('--safe-top')
  const { Dark, Light } = SystemBarsStyle
  const style = color === 'white' && parseFloat(top) > 0 ? Dark : Light
  await SystemBars.setStyle({ style, bar: SystemBarType.StatusBar })
}

/** Takes the start screen away; it has covered the app since the tap on its icon. */
export async function hideStartScreen() {
  if (isNative) await (await import('@capacitor/splash-screen')).SplashScreen.hide()
}
