import { createApp } from 'vue'
import { quitApp } from '@/platform/appLifecycle'
import { platform } from '@/platform/device'
import { hideStartScreen } from '@/platform/screen'
import { storage } from '@/platform/storage'

/** Waits for the user's consent at the first start on Android, whose stores demand it before anything else. */
export async function askPrivacyConsent() {
  if (platform !== 'android' || storage.get('privacyAgreed')) return
  const { default: PrivacyPrompt } = await import('@/components/popup/PrivacyPrompt.vue')
  await new Promise<void>(agree => {
    const prompt = createApp(PrivacyPrompt, {
      onQuit: quitApp,
      onAgree() {
        prompt.unmount()
        agree()
      },
    })
    prompt.mount('#app')
    void hideStartScreen()
  })
  storage.set('privacyAgreed', true, { until: 'uninstall' })
}
