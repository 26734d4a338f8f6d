import { readNumber, completeNumber, type NumberKind } from '@/common/utils/typed'
import { toast } from '@/runtime'

interface Limits {
  /** Most characters. */
  maxlength?: number
  /** The greatest number, which takes the place of a greater one. */
  max?: number
}

/**
 * Leaves in a field what its new text means, or else what stood there `before`, and says why. It has to hear of the input
 * first, and the field itself has no `maxlength`: that would cut "138 0000 0001" before anybody reads it.
 */
export function takeNumber(
  { target, data, inputType, isComposing }: InputEvent,
  kind: NumberKind,
  before: string,
  { maxlength = Infinity, max = Infinity }: Limits = {},
) {
  // Whoever deletes is on his way to another number.
  if (isComposing || inputType?.startsWith('delete')) return
  const input = target as HTMLInputElement
  const { value: typed, selectionEnd } = input
  const read = readNumber(typed, kind, maxlength)
  let text = before
  if (read === undefined) toast(`请输入${kind === 'number' ? '整数' : '数字'}`)
  else if (completeNumber(read).length > maxlength) toast(`最多输入${maxlength}位`)
  else if (Number(read) > max) {
    toast(`最多${max}`)
    text = String(max)
  }
  // What comes all at once is complete.
  else text = data?.length === 1 ? read : completeNumber(read)
  if (text === typed) return
  input.value = text
  // Neither the cursor moves nor, when nothing has changed, what was to be replaced.
  const end = selectionEnd! - typed.length + text.length
  input.setSelectionRange(text === before && data ? selectionEnd! - data.length : end, end)
}
