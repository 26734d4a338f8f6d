import { isNative, platform } from './device'

interface AppLifecycle {
  show: () => void
  hide: () => void
}

/** Calls `show` whenever the app comes to the foreground and `hide` whenever it leaves it. */
export function watchAppLifecycle({ show, hide }: AppLifecycle) {
  if (isNative) {
    void import('@capacitor/app').then(({ App }) =>
      App.addListener('appStateChange', ({ isActive }) => (isActive ? show() : hide())),
    )
    return
  }
  document.addEventListener('visibilitychange', () => (document.hidden ? hide() : show()))
  // A browser that closes the tab may skip the change of visibility.
  addEventListener('pagehide', hide)
}

/** Calls `back` for the phone's back button; `back` answers whether the app had somewhere to go. */
export function watchBackButton(back: () => boolean) {
  if (!isNative) return
  void import('@capacitor/app').then(({ App }) =>
    App.addListener('backButton', () => {
      if (!back()) void App.minimizeApp()
    }),
  )
}

/** An iPhone has no back button: calls `back` for a swipe from the left edge of the screen. */
export function watchBackSwipe(back: () => void) {
  if (platform !== 'ios') return
  let start: Touch | undefined
  addEventListener(
    'touchstart',
    ({ touches: [first, second] }) => (start = !second && first!.clientX < 24 ? first : undefined),
    { passive: true },
  )
  addEventListener('touchend', ({ changedTouches: [end] }) => {
    if (!start) return
    const [right, down] = [end!.clientX - start.clientX, end!.clientY - start.clientY]
    if (right > 80 && Math.abs(down) < right / 2) back()
  })
}

export async function quitApp() {
  if (isNative) await (await import('@capacitor/app')).App.exitApp()
}
