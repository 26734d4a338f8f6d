import numberFields from './numberFields.json'

/**
 * What the operations' types call a number: some services send it as text. Ids, names and other texts stay as they come,
 * also when they are made of digits.
 */
const numbers = new Set(numberFields)

/** "07" and what is too long for a number keep their digits. */
function toNumber(value: unknown) {
  if (typeof value !== 'string' || !/^-?(0|[1-9]\d*)(\.\d+)?(E-?\d+)?$/.test(value)) return value
  const number = Number(value)
  return Math.abs(number) <= Number.MAX_SAFE_INTEGER ? number : value
}

/**
 * A record of the backend as the app has it: fields without a value, which come as null, are left out. Lists lose their
 * empty entries; among numbers these hold a place on an axis.
 */
function readValue(value: unknown, isNumber = false): unknown {
  if (Array.isArray(value))
    return value.filter(entry => isNumber || entry !== null).map(entry => readValue(entry, isNumber))
  if (!value || typeof value !== 'object') return isNumber ? toNumber(value) : value
  // What an entry of the knowledge base holds is named by its template: a text may have any name.
  const isTemplated = 'template_id' in value
  return Object.fromEntries(
    Object.entries(value).flatMap(([name, entry]) => {
      // A page without records has an empty list of them.
      if (entry === null) return name === 'records' ? [[name, []]] : []
      return [[name, readValue(entry, !isTemplated && numbers.has(name))]]
    }),
  )
}

/** What an operation answers. A bare value of digits is a code, a count or an id. */
export const readAnswer = (data: unknown) => toNumber(readValue(data))

const tokens = /"[^"\\]*(?:\\.[^"\\]*)*"|-?\d[\d.eE+-]*/g

/** Parses JSON in which ids may be longer than a number can hold: these become text. */
export function parseJson(text: string): unknown {
  const mayHaveLong = /(^|[[:,])\s*-?\d{16}/.test(text)
  const isLong = (token: string) => /^-?\d+$/.test(token) && !Number.isSafeInteger(Number(token))
  return JSON.parse(
    mayHaveLong ? text.replace(tokens, token => (isLong(token) ? `"${token}"` : token)) : text,
  )
}

/** The same for a record that comes as text within another. */
export const readJson = (text: string) => readValue(parseJson(text))
