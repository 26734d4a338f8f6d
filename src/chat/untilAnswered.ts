import { toast } from '@/runtime'

/** For a tap that waits for the chat, which answers by callbacks. Tells whether it went well, and the person if not. */
export const untilAnswered = (
  name: string,
  failureText: string | ((code: number) => string),
  ask: (succeed: () => void, fail: (code: number) => void) => void,
) =>
  new Promise<boolean>(answer =>
    ask(
      () => answer(true),
      code => {
        console.error(`${name} error`, code)
        toast(typeof failureText === 'string' ? failureText : failureText(code))
        answer(false)
      },
    ),
  )
