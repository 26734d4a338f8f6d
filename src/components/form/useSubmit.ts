import { settleUploads } from '@/components/media/settleUploads'
import { useTask } from './useTask'

/**
 * Sends a form, once at a time. What is still being uploaded on the page arrives first, so that no picture is missing
 * from the form.
 */
export function useSubmit<Args extends unknown[]>(send: (...args: Args) => Promise<unknown>) {
  const { run, isRunning } = useTask(async (...args: Args) => {
    if (await settleUploads()) await send(...args)
  })
  return { submit: run, isSubmitting: isRunning }
}
