import { onScopeDispose, shallowReactive, watch } from 'vue'
import { tellFailure } from '@/components/form/useSendOnce'
import { useTask } from '@/components/form/useTask'

/**
 * A popup that a function waits for: `await question.ask(about)` opens it, and answers what the person has entered
 * there, or nothing when he closes it or has left the place where it stands. The popup binds to `show`, reads `about`
 * and hands its result to `answer`.
 *
 * With `send`, which takes the answer where it belongs, the popup stays open until that has succeeded.
 */
export function useQuestion<Answer, About = undefined>() {
  let settle: (answer?: Answer) => void = () => {}
  let send: ((answer: Answer) => Promise<unknown>) | undefined
  /** It may stand on a tab that goes while the function still prepares what to ask. */
  let isGone = false

  function end(answer: Answer) {
    settle(answer)
    question.show = false
  }
  const { run: sendFirst } = useTask(async (answer: Answer) => {
    try {
      await send!(answer)
    } catch (error) {
      tellFailure(error)
      throw error
    }
    end(answer)
  })

  const question = shallowReactive({
    show: false,
    about: undefined as About | undefined,
    async ask(about?: About, sendAnswer?: typeof send) {
      if (isGone) return undefined
      send = sendAnswer
      Object.assign(question, { about, show: true })
      return new Promise<Answer | undefined>(resolve => (settle = resolve))
    },
    answer(answer: Answer) {
      // A double tap meets the popup while it closes.
      if (!question.show) return
      if (send) void sendFirst(answer)
      else end(answer)
    },
  })
  // Closing it in any other way is no answer.
  watch(
    () => question.show,
    open => open || settle(),
  )
  onScopeDispose(() => {
    isGone = true
    settle()
  })
  return question
}
