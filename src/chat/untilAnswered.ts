import { toast } from '@/runtime'

/** For a tap that waits for the chat, which answers by callbacks. Tells whether it went well, and the person if not. */
export const untilAnswered = (
  name: string,
  failureText: string,
  ask: (succeed: () => void, fail: (code: number) => void) => void,
) =>
  new Promise<boolean>(answer =>
    ask(
      () => answer(true),
      code => {
        console.error(`${name} error`, code)
        toast(failureText)
        answer(false)
      },
    ),
  )
