import { toValue, type MaybeRefOrGetter, type Ref } from 'vue'
import { toast } from '@/runtime'

type Key = string | number

interface SelectionOptions<T> {
  /** What an entry is known by; a number equals its text. */
  keyOf: (entry: T) => Key
  /** False lets a choice replace the one before. */
  multiple?: MaybeRefOrGetter<boolean>
  limit?: MaybeRefOrGetter<number>
  /** Refuses a choice beyond the limit. */
  limitText?: (limit: number) => string
}

/** Choosing entries of a list by tapping them. `chosen` holds them in the order of the taps. */
export function useSelection<T>(
  chosen: Ref<readonly T[]>,
  {
    keyOf,
    multiple = true,
    limit = Infinity,
    limitText = max => `您最多可以选择${max}个`,
  }: SelectionOptions<T>,
) {
  const indexOf = (entry: T) => chosen.value.findIndex(other => String(keyOf(other)) === String(keyOf(entry)))

  function toggle(entry: T) {
    const index = indexOf(entry)
    if (!toValue(multiple)) chosen.value = [entry]
    else if (index >= 0) chosen.value = chosen.value.toSpliced(index, 1)
    else if (chosen.value.length >= toValue(limit)) toast(limitText(toValue(limit)))
    else chosen.value = [...chosen.value, entry]
  }

  return { isChosen: (entry: T) => indexOf(entry) >= 0, toggle }
}

/** The entries as an object by their keys lists them: whole numbers first and rising, the others as they came. */
export const inKeyOrder = <T>(entries: readonly T[], keyOf: (entry: T) => Key): T[] =>
  Object.values(Object.fromEntries(entries.map(entry => [keyOf(entry), entry])))
