import { ref } from 'vue'
import { ApiError, TransportError } from '@/common/api'
import { settleUploads } from '@/components/media/settleUploads'

/**
 * Lets a form be sent once at a time: taps are ignored until `send` has settled, which includes its way off the page.
 * A failure only lets the person try again; the request layer has reported it. What is still being uploaded on the page
 * arrives first, so that no picture is missing from the form.
 */
export function useSubmit<Args extends unknown[]>(send: (...args: Args) => Promise<unknown>) {
  const isSubmitting = ref(false)

  async function submit(...args: Args) {
    if (isSubmitting.value) return
    isSubmitting.value = true
    try {
      if (await settleUploads()) await send(...args)
    } catch (error) {
      if (!(error instanceof ApiError || error instanceof TransportError)) console.error(error)
    }
    isSubmitting.value = false
  }

  return { submit, isSubmitting }
}
