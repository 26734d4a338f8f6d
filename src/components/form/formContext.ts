import { inject, onBeforeUnmount, type InjectionKey } from 'vue'
import type { PageDataState } from '@/components/list/usePageData'
import type { PickedMedia } from '@/components/media/useMediaTiles'

/** What the checks go by, and may still be on its way. */
export type FormSource = Pick<PageDataState<unknown>, 'known'>

/** What the fields of a form tell it, wherever on the page they stand. */
interface FormContext {
  /** What must hold before it is sent. */
  checks: Set<() => boolean>
  /** The form waits for them when it is sent. */
  sources?: Set<FormSource>
  /** The person has entered something. */
  touch?: () => void
  /** By field, the picked files that are still on their way into the form. */
  unsent?: Record<string, readonly PickedMedia[] | undefined>
}

export const formKey: InjectionKey<FormContext> = Symbol('form')

/** The label of the row around a field, which stands outside it. */
export const labelKey: InjectionKey<() => string | undefined> = Symbol('label')

/** Runs every check, so that all faults show at once. */
export const passesAll = (checks: Iterable<() => boolean>) =>
  [...checks].map(isRight => isRight()).every(Boolean)

/**
 * Adds what must hold before the form around the component is sent; `check` also shows what is wrong. It may go by
 * something that the page loads beside the form: until that is there, nothing is wrong.
 */
export function useFormCheck(check: () => boolean, source?: PageDataState<unknown>) {
  const { checks, sources } = inject(formKey, undefined) ?? {}
  const isRight = () => source?.phase === 'loading' || check()
  checks?.add(isRight)
  if (source) sources?.add(source)
  onBeforeUnmount(() => {
    checks?.delete(isRight)
    if (source) sources?.delete(source)
  })
}

/** Waits for what is on its way. */
export const awaitSources = (sources: Iterable<FormSource>) =>
  Promise.all([...sources].map(source => source.known()))
