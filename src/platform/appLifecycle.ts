import { isNative } from './device'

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

export async function quitApp() {
  if (isNative) await (await import('@capacitor/app')).App.exitApp()
}
