import { startSpinner } from '@/common/api/http'

/**
 * For a service operation that somebody waits for while it does more than ask the server, as to upload pictures first. A
 * single server operation says by itself whether it shows the spinner.
 */
/* @__NO_SIDE_EFFECTS__ */
export const withSpinner =
  <Args extends unknown[], R>(run: (...args: Args) => Promise<R>) =>
  async (...args: Args) => {
    const stopSpinner = startSpinner()
    try {
      return await run(...args)
    } finally {
      stopSpinner()
    }
  }
