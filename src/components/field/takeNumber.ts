import { readNumber, settleNumber, type NumberKind } from '@/common/utils/typed'
import { toast } from '@/runtime'

interface Limits {
  /** Most characters. */
  maxlength?: number | string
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
  let text = readNumber(typed, kind, Number(maxlength))
  const isLong = text !== undefined && text.length > Number(maxlength)
  if (text === undefined || isLong) {
    toast(isLong ? `最多输入${maxlength}位` : `请输入${kind === 'number' ? '整数' : '数字'}`)
    input.value = before
    const cursor = Number(selectionEnd) - typed.length + before.length
    input.setSelectionRange(cursor, cursor)
    return
  }
  // What comes all at once is complete.
  if (data?.length !== 1) text = settleNumber(text, kind)
  if (Number(text) > max) {
    toast(`最多${max}`)
    text = String(max)
  }
  if (text !== typed) input.value = text
}
