import { shallowReactive, watch } from 'vue'

/**
 * A popup that a function waits for: `await question.ask(about)` opens it, and answers what the person has entered
 * there, or nothing when he closes it. The popup binds to `show`, reads `about` and hands its result to `answer`.
 */
export function useQuestion<Answer, About = undefined>() {
  let settle: (answer?: Answer) => void = () => {}

  const question = shallowReactive({
    show: false,
    about: undefined as About | undefined,
    ask(about?: About) {
      Object.assign(question, { about, show: true })
      return new Promise<Answer | undefined>(resolve => (settle = resolve))
    },
    answer(answer: Answer) {
      settle(answer)
      question.show = false
    },
  })
  // Closing it in any other way is no answer.
  watch(
    () => question.show,
    open => open || settle(),
  )
  return question
}
