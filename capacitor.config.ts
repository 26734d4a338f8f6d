import type { CapacitorConfig } from '@capacitor/cli'

const config: CapacitorConfig = {
  appId: 'com.tamsel.app',
  appName: 'Tamsel',
  webDir: 'dist',
  backgroundColor: '#ffffffff',
  plugins: {
    // Requests leave through the phone's own client: the backend serves apps and knows no browser origins.
    CapacitorHttp: { enabled: true },
    // The start screen stays until the first page has been drawn (src/App.vue).
    SplashScreen: { launchAutoHide: false, backgroundColor: '#ffffff' },
    // Pages draw behind the phone's bars and leave room for them themselves; older web views end beside them.
    SystemBars: { insetsHandling: 'native', initialViewportFitValueHint: 'cover', style: 'LIGHT' },
    Keyboard: { resize: 'native' },
  },
}

export default config
