import { nextTick } from 'vue'
import { scrollParent } from '@/components/list/scrollParent'
import { isByFinger } from '@/runtime'

const fields = 'input, textarea, button, [tabindex]'

let search: Promise<HTMLElement | null> | undefined

/**
 * Of all forms on a page the first fault comes into view, and shakes its head. Keys go on there. Answers what it is.
 * Hundreds of forms may be wrong at once: one search serves them all.
 */
export const showFirstFault = (form: Element) => (search ??= findFirst(form))

async function findFirst(form: Element) {
  await nextTick()
  search = undefined
  const fault = scrollParent(form).querySelector<HTMLElement>('.invalid')
  fault?.scrollIntoView({ block: 'center', behavior: 'smooth' })
  fault?.animate?.({ transform: ['', 'translateX(-6px)', 'translateX(6px)', ''] }, 250)
  if (!fault || isByFinger()) return fault
  // Tags may stand above the field.
  const control = fault.querySelector<HTMLElement>('[aria-invalid]') ?? fault
  const field = control.matches(fields) ? control : control.querySelector<HTMLElement>(fields)
  field?.focus({ preventScroll: true })
  return fault
}
