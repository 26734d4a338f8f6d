// Comes first: whatever is loaded after it may use what it brings.
import './platform/olderWebViews'
import { createApp } from 'vue'
import App from './App.vue'
import { askPrivacyConsent } from './askPrivacyConsent'
import { followTaps } from './components/bar/useStrayTaps'
import { launch } from './launch'
import { loadStorage } from './platform/storage'
import { pageTable, tabPages } from './router'
import { listenToKeys, startPages } from './runtime'
import { guard } from './session/guard'
import { pinia, restoreState } from './store/persistence'
import './styles/global.css'

/** Awaited outside, this would never end: the files that load meanwhile need the one that this module stands in. */
async function start() {
  await loadStorage()
  await askPrivacyConsent()
  restoreState()

  const app = createApp(App).use(pinia)
  launch()
  startPages({ pages: pageTable, tabPages, guard })
  listenToKeys()
  followTaps()
  app.mount('#app')
}
void start()

// Pickers, sliders and swipes listen to touches alone.
if (!('ontouchstart' in window)) void import('@vant/touch-emulator')
