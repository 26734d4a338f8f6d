/** A condition on a value that is there. */
interface FormRule {
  pattern?: RegExp
  validator?: (value: unknown) => boolean
  /** Shows under the field while the value fails. */
  message: string
}

/** What a field asks of its value. */
export interface Demands {
  /** Something must be entered. A text says so in place of the field's hint. */
  required?: boolean | string
  /** Has the mark of what is required, though it may stay empty. */
  isMarked?: boolean
  rules?: readonly FormRule[]
}

export const mobileNumber = /^1[3-9]\d{9}$/

export const isEmpty = (value: unknown) =>
  value === undefined || value === null || (Array.isArray(value) ? !value.length : !String(value).trim())

const passes = (value: unknown, { pattern, validator }: FormRule) =>
  (pattern?.test(String(value)) ?? true) && (validator?.(value) ?? true)

/** What is wrong with the value, in words. */
export function findFault(
  value: unknown,
  { required, rules, placeholder }: Demands & { placeholder?: string },
) {
  if (!isEmpty(value)) return rules?.find(rule => !passes(value, rule))?.message
  if (required) return required === true ? (placeholder ?? '此项必填') : required
}

/** Whether the fields of a form would find something wrong. */
export const hasFault = (
  form: object,
  items: readonly (Demands & { prop: PropertyKey; placeholder?: string; hidden?: boolean })[],
) => items.some(item => !item.hidden && findFault(form[item.prop as keyof typeof form], item))
