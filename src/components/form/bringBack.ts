type Values = Record<string, unknown>

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)
const isObject = (value: unknown): value is Values =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** The lines of `FormLines`, as many as there were: each is a model of its own. */
const areLines = (...lists: unknown[]): boolean =>
  lists.every(
    list =>
      Array.isArray(list) &&
      list.length === (lists[0] as unknown[]).length &&
      list.every(line => isObject(line) && 'key' in line),
  )

/**
 * Writes back into a form, or into the models that it consists of, what the person had changed since it was `opened`.
 * Where the form changes a record (`isRecord`), a value that somebody else has changed since then is newer, and stands.
 */
export function bringBack(
  entered: Values,
  opened: Values,
  form: Values,
  isRecord: boolean,
  hasModels = true,
) {
  for (const [name, value] of Object.entries(entered)) {
    const [before, present] = [opened[name], form[name]]
    if (isSame(value, before)) continue
    if (hasModels && areLines(value, before, present))
      bringBack(value as Values, before as Values, present as Values, isRecord)
    else if (hasModels && isObject(value) && isObject(present))
      bringBack(value, isObject(before) ? before : {}, present, isRecord, false)
    else if (isRecord && !isSame(present, before)) continue
    // In place, since the page may hold the list itself.
    else if (Array.isArray(present) && Array.isArray(value)) present.splice(0, present.length, ...value)
    else form[name] = value
  }
}

/** A stored record as it is today, with what the person has changed in it since it was `opened`. */
export function withChanges<Stored extends object>(today: Stored, opened: Stored, entered: Stored): Stored {
  const changed = { ...today }
  bringBack(entered as Values, opened as Values, changed as Values, false, false)
  return changed
}
