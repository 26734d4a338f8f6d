import { inject, onBeforeUnmount, type InjectionKey } from 'vue'
import type { PickedMedia } from '@/components/media/useMediaTiles'

/** What the fields of a form tell it, wherever on the page they stand. */
interface FormContext {
  /** What must hold before it is sent. */
  checks: Set<() => boolean>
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

/** Adds what must hold before the form around the component is sent; `check` also shows what is wrong. */
export function useFormCheck(check: () => boolean) {
  const checks = inject(formKey, undefined)?.checks
  checks?.add(check)
  onBeforeUnmount(() => checks?.delete(check))
}
