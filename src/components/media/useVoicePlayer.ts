import { onScopeDispose, ref, watch } from 'vue'
import { bus } from '@/common/bus'
import * as helper from '@/common/help'
import { toast, topPage } from '@/runtime'

/** Plays the voice note at an address, which may change: one note at a time, as long as its page is there. */
export function useVoicePlayer(path: () => string | undefined) {
  const audio = new Audio()
  audio.preload = 'metadata'
  /** Length of the note; 0 until it is known. */
  const seconds = ref(0)
  const isPlaying = ref(false)

  audio.addEventListener('loadedmetadata', () => {
    seconds.value = Number.isFinite(audio.duration) ? Math.ceil(audio.duration) : 0
  })
  audio.addEventListener('play', () => (isPlaying.value = true))
  // The end of a note is a pause, too.
  audio.addEventListener('pause', () => (isPlaying.value = false))

  const stop = () => audio.pause()

  watch(
    path,
    address => {
      stop()
      seconds.value = 0
      if (address) audio.src = address
      else audio.removeAttribute('src')
    },
    { immediate: true },
  )
  bus.use('stopVoice', stop)
  watch(topPage, stop)
  onScopeDispose(stop)

  /** Starts from the beginning, or stops. */
  async function toggle() {
    if (!audio.paused) return stop()
    helper.stopVoicePlay()
    audio.currentTime = 0
    await audio.play().catch((error: Error) => {
      isPlaying.value = false
      if (error.name !== 'AbortError') toast('录音无法播放')
    })
  }

  return { seconds, isPlaying, toggle }
}
