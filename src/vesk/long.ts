/**
 * Message uids and server times are signed 64-bit integers, and a number holds no more than 53 bits of them. They come
 * as `bigint`, as numbers and as decimal text.
 */
export type Long = bigint | number | string

export const longValue = (value: Long) =>
  BigInt.asIntN(64, BigInt(typeof value === 'number' ? Math.trunc(value) : value))

export const stringValue = (value: Long) => String(longValue(value))

export function compare(a: Long, b: Long) {
  const [left, right] = [longValue(a), longValue(b)]
  return left < right ? -1 : left > right ? 1 : 0
}

export const eq = (a: Long, b: Long) => compare(a, b) === 0
export const gt = (a: Long, b: Long) => compare(a, b) > 0
export const gte = (a: Long, b: Long) => compare(a, b) >= 0
export const lt = (a: Long, b: Long) => compare(a, b) < 0
export const lte = (a: Long, b: Long) => compare(a, b) <= 0

/** For times, which a number holds. A value that is too large comes back as it is: better whole than rounded. */
export function numberValue(value: Long) {
  if (lte(value, Number.MAX_SAFE_INTEGER)) return Number(value)
  console.warn(`${value} is too large for a number`)
  return value as number
}

/** Takes the quotes off a member's digits, for peers read them as a 64-bit integer. */
export const _patchToJavaLong = (json: string, key: string) =>
  json && json.replaceAll(new RegExp(`"${key}":"(\\d+)"`, 'g'), `"${key}":$1`)

/** Puts quotes around a member's digits, so that parsing keeps them all. */
export const _reverseToJsLongString = (json: string, key: string) =>
  json && json.replaceAll(new RegExp(`"${key}":(\\d+)`, 'g'), `"${key}":"$1"`)

/** Writes JSON; the named members, at any depth, stand there as bare 64-bit integers. */
export function stringifyLongs(value: object, ...keys: string[]) {
  const json = JSON.stringify(value, (_, member) => (typeof member === 'bigint' ? String(member) : member))
  return keys.reduce(_patchToJavaLong, json)
}

/**
 * Reads JSON; the named members, at any depth, become `bigint`, whether they stand there bare or quoted. A member without
 * a value is absent: some peers write null.
 */
export function parseLongs(json: string, ...keys: string[]): unknown {
  return JSON.parse(keys.reduce(_reverseToJsLongString, json), (key, member) =>
    keys.includes(key) && member !== null ? longValue(member) : (member ?? undefined),
  )
}
