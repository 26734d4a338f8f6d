import type { Tone } from './tones'

/** The backend sends codes as numbers and as text, and sometimes none. */
export type StateCode = number | string | null | undefined

/** What a badge shows. */
export interface StatusLabel {
  title: string
  tone: Tone
}

interface State extends StatusLabel {
  code: number
}

/**
 * The states of one kind of document, in the order in which filters offer them:
 * `defineStates({ pending: { code: 11, title: '待审批', tone: 'azure' } })`.
 */
/* @__NO_SIDE_EFFECTS__ */
export function defineStates<const States extends Record<string, State>>(states: States) {
  type Name = keyof States & string
  const names = Object.keys(states) as Name[]
  const labels = new Map(names.map(name => [String(states[name]!.code), states[name]!]))

  return {
    /** The codes by name: `codes.pending`. */
    codes: Object.fromEntries(names.map(name => [name, states[name]!.code])) as {
      readonly [N in Name]: States[N]['code']
    },

    /** The badge of a state; nothing for a code that the table lacks. */
    label(code: StateCode): StatusLabel | undefined {
      const state = labels.get(String(code))
      return state && { title: state.title, tone: state.tone }
    },

    /** What filters and tabs offer: every state, or those named, in that order. */
    options: (offered: readonly Name[] = names) =>
      offered.map(name => ({ text: states[name]!.title, value: states[name]!.code })),
  }
}
