type Moment = 'change' | 'blur'

/** A condition on a value. Without a trigger it is tested when the form is sent. */
export interface FormRule {
  required?: boolean
  pattern?: RegExp
  validator?: (value: unknown) => boolean
  /** Shows under the field while the value fails. */
  message: string
  /** When it is tested besides: as the value changes, or as a text field is left. */
  trigger?: Moment | readonly Moment[]
}

export type FormRules<Model extends object> = { readonly [Prop in keyof Model]?: readonly FormRule[] }

export const mobileNumber = /^1[3-9]\d{9}$/

export const isEmpty = (value: unknown) =>
  value === undefined || value === null || (Array.isArray(value) ? !value.length : !String(value).trim())

function passes(value: unknown, { required, pattern, validator }: FormRule) {
  if (isEmpty(value) ? required : pattern && !pattern.test(String(value))) return false
  return validator?.(value) ?? true
}

/** The message of the first rule that the value fails; at a moment, only of the rules that are due then. */
export function findFault(value: unknown, rules: readonly FormRule[], moment?: Moment) {
  const due = moment ? rules.filter(({ trigger }) => [trigger].flat().includes(moment)) : rules
  return due.find(rule => !passes(value, rule))?.message
}
