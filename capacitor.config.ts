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
    // Pages draw under the status bar and leave room for it themselves.
    StatusBar: { overlaysWebView: true, style: 'LIGHT' },
    Keyboard: { resize: 'native' },
  },
}

export default config
