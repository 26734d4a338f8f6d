import { effectScope, watch } from 'vue'
import { store } from '@/chat'
import { useVoicePlayer } from '@/components/media/useVoicePlayer'
import type { SoundMessageContent } from '@/vesk/contents/media'

/** Plays the store's current voice message, from the moment it is set until it ends or another takes its place. */
export function useVoicePlayback() {
  const { conversation } = store.state
  watch(
    () => conversation.currentVoiceMessage,
    (message, _, onCleanup) => {
      if (!message) return
      const { address } = message.messageContent as SoundMessageContent
      const scope = effectScope()
      onCleanup(() => scope.stop())
      scope.run(async () => {
        const { isPlaying, toggle } = useVoicePlayer(() => address)
        const end = () => conversation.currentVoiceMessage === message && store.playVoice(null)
        watch(isPlaying, playing => playing || end())
        await toggle()
        if (!isPlaying.value) end()
      })
    },
  )
}
