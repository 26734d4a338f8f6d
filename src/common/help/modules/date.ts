import dayjs, { type Dayjs } from 'dayjs'
import { readTime, type Time } from '@/common/utils'

const day = 'YYYY-MM-DD'

const kinds = {
  first: today => today.subtract(60, 'year'),
  last: today => today.add(2, 'year'),
  yestorday: today => today.subtract(1, 'day'),
  'current week': today => today.subtract((today.day() + 6) % 7, 'day'),
  'current month': today => today.startOf('month'),
} satisfies Record<string, (today: Dayjs) => Dayjs>

/** Today, or the day that `kind` names: the bounds of date pickers and the starts of date ranges. */
export function getDate(kind?: keyof typeof kinds) {
  const today = dayjs()
  return (kind ? kinds[kind](today) : today).format(day)
}

/** The full hour that lies `hours` after the current one. */
export const getDateWithHour = (hours = 0) => dayjs().add(hours, 'hour').format(`${day} H:00`)

export const getCurrentDayTime = () => dayjs().format('YYYY-M-D')

/** The first and the last second of a range of days, as a query takes them; empty texts without a range. */
export function dayRange(days?: readonly string[] | '' | null): [start: string, end: string] {
  const [first, last] = days || []
  return first && last ? [`${first} 00:00:00`, `${last} 23:59:59`] : ['', '']
}

const tokens: Record<string, string> = { yyyy: 'YYYY', mm: 'MM', dd: 'DD', hh: 'HH', MM: 'mm' }

/** Formats a time by a pattern such as "yyyy-mm-dd hh:MM:ss"; nothing for what is no time. */
export function timeFormat(value?: Time | null, pattern = 'yyyy-mm-dd') {
  const time = value ? readTime(value) : undefined
  return time?.isValid()
    ? time.format(pattern.replace(/yyyy|mm|dd|hh|MM/g, token => tokens[token]!))
    : undefined
}

/**
 * Date, hour and minute, or the date alone at midnight. What is no moment, such as a range of two dates, comes back
 * unchanged.
 */
export function timeObjFormat<T extends Time | null | undefined>(value: T): T | string {
  if (!value) return value
  if (typeof value === 'string' && (value.length < 10 || value.includes('至'))) return value
  // The backend's times are those of the clock on the wall, whatever zone stands behind them.
  const time = dayjs(typeof value === 'string' && value.includes('+') ? value.slice(0, 19) : value)
  if (!time.isValid()) return value
  return time.format(time.hour() || time.minute() ? `${day} HH:mm` : day)
}

/** The date of a time; what is no date comes back unchanged. */
export function dateObjFormat(value?: Time | null) {
  if (!value) return undefined
  const text = String(timeObjFormat(value))
  return dayjs(text).isValid() ? text.split(' ')[0] : value
}
