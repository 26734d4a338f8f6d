import { onScopeDispose, shallowReactive, watch } from 'vue'
import { isUndone, tellFailure } from '@/components/form/useSendOnce'
import { GivenUp, useTask } from '@/components/form/useTask'
import { letGoOn } from '@/runtime'

/**
 * A popup that a function waits for. It binds to `show`, reads `about` and hands its result to `answer`.
 *
 * `await question.ask(about)` opens it, and answers what the person has entered there, or nothing when he closes it or has
 * left the place where it stands. `await question.submit(about, send)` is for what is sent at once: it ends when the
 * answer has arrived, and with `GivenUp` when he turns back, so that nobody is told of a success that isn't his.
 */
export function useQuestion<Answer, About = undefined>() {
  /** Nothing while the popup is closed. */
  let asked: { end: (answer?: Answer) => void; take: (answer: Answer) => Promise<void> } | undefined
  /** It may stand on a tab that goes while the function still prepares what to ask. */
  let isGone = false

  function close(answer?: Answer) {
    asked?.end(answer)
    asked = undefined
    question.show = false
  }

  const question = shallowReactive({
    show: false,
    about: undefined as About | undefined,

    /** With `check` the popup stays open until that has agreed to an answer. */
    ask(about?: About, check?: (answer: Answer) => Promise<unknown>) {
      const answered = new Promise<Answer | undefined>(end => {
        if (isGone) return end(undefined)
        close()
        const { run: take } = useTask(async (answer: Answer) => {
          if (check) await check(answer)
          // He may have closed the popup meanwhile, and be asked again.
          if (asked?.take === take) close(answer)
        })
        asked = { end, take }
        Object.assign(question, { about, show: true })
      })
      return letGoOn(() => answered)
    },

    /** The popup stays open when the backend refuses. Closing it doesn't take back what is on its way. */
    async submit(about: About | undefined, send: (answer: Answer) => Promise<unknown>) {
      let sending: Promise<unknown> | undefined
      await question.ask(about, answer => {
        sending = send(answer)
        return sending.catch(error => {
          tellFailure(error)
          // It may have arrived: the popup closes, and the page, which looks again, tells.
          if (!isUndone(error)) return
          sending = undefined
          throw error
        })
      })
      if (!sending) throw new GivenUp()
      await sending
    },

    answer: (answer: Answer) => void asked?.take(answer),
  })
  // Closing it in any other way is no answer.
  watch(
    () => question.show,
    open => open || close(),
    { flush: 'sync' },
  )
  onScopeDispose(() => {
    isGone = true
    close()
  })
  return question
}
