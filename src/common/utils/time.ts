import dayjs from 'dayjs'

export type Time = string | number | Date

/** Reads a time as the backend writes it: seconds or milliseconds, also as text, or a date text. */
export function readTime(time: Time) {
  if (time instanceof Date || !/^\d+$/.test(String(time))) return dayjs(time)
  const number = Number(time)
  return dayjs(String(number).length === 10 ? number * 1000 : number)
}

const tokens: Record<string, string> = { y: 'YYYY', m: 'MM', d: 'DD', h: 'HH', i: 'mm', s: 'ss' }

/** Fills the braces of a pattern with the parts of a time; `{a}` is the weekday. */
export function parseTime(time: Time, pattern = '{y}-{m}-{d} {h}:{i}:{s}') {
  const date = readTime(time)
  if (!date.isValid()) return ''
  return pattern.replace(/\{[ymdhisa]*([ymdhisa])\}/g, (_, part: string) =>
    part === 'a' ? '日一二三四五六'[date.day()]! : date.format(tokens[part]),
  )
}

const units = [
  { name: '天', length: 86_400_000 },
  { name: '小时', length: 3_600_000 },
  { name: '分钟', length: 60_000 },
]

/** A duration in days, hours and minutes, or down to the hour; never less than one of the smallest unit. */
export function calculateRemainTime(milliseconds: number, smallest: 'hour' | 'minute' = 'minute') {
  const used = smallest === 'hour' ? units.slice(0, 2) : units
  const { name, length } = used.at(-1)!
  if (milliseconds < length) return `1${name}`
  let rest = milliseconds
  return used
    .map(unit => {
      const count = Math.floor(rest / unit.length)
      rest %= unit.length
      return count ? count + unit.name : ''
    })
    .join('')
}
