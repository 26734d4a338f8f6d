type Values = Record<string, unknown>

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)
const isObject = (value: unknown): value is Values =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** All are about the same thing, as one line of `FormLines` or one device. The parts of another one don't fit. */
const areSameModel = (...models: unknown[]) =>
  models.every(isObject) &&
  new Set(models.map(({ key, id, assetId }) => [key, id, assetId].join(' '))).size === 1

const areSameLines = (...lists: unknown[]) =>
  lists.every(Array.isArray) &&
  new Set(lists.map(({ length }) => length)).size === 1 &&
  lists[0]!.every((line, index) => 'key' in Object(line) && areSameModel(...lists.map(list => list[index])))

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
    const parts = [value, before, present] as [Values, Values, Values]
    if (hasModels && areSameLines(...parts)) bringBack(...parts, isRecord)
    else if (hasModels && areSameModel(...parts)) bringBack(...parts, isRecord, false)
    else if (isRecord && !isSame(present, before)) continue
    // In place, since the page may hold the list or the model itself.
    else if (Array.isArray(present) && Array.isArray(value)) present.splice(0, present.length, ...value)
    else if (hasModels && isObject(present) && isObject(value)) Object.assign(present, value)
    else form[name] = value
  }
}

/** A stored record as it is today, with what the person has changed in it since it was `opened`. */
export function withChanges<Stored extends object>(today: Stored, opened: Stored, entered: Stored): Stored {
  const changed = { ...today }
  bringBack(entered as Values, opened as Values, changed as Values, false, false)
  return changed
}
