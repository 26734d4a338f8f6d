import dayjs from 'dayjs'

const text = (moment: dayjs.Dayjs) => moment.format('YYYY-MM-DD HH:mm:ss')

export const now = () => text(dayjs())

/** So many hours ago: never later than now, whatever the time of day. */
export const hoursAgo = (hours: number) => text(dayjs().subtract(hours * 60, 'minute'))

/** So many hours ago, but not yesterday. */
export function earlierToday(hours: number) {
  const midnight = `${dateOn(0)} 00:00:00`
  const time = hoursAgo(hours)
  return time < midnight ? midnight : time
}

/** A time of the day that lies so many days ahead. */
export const onDay = (days: number, time: string) => `${dateOn(days)} ${time}:00`

export const dateOn = (days: number) => dayjs().add(days, 'day').format('YYYY-MM-DD')

export const monthsAgo = (months: number) => dayjs().subtract(months, 'month')

/** What a document is called, as "CG2612240007": letters for its kind, the day, and a number that counts on. */
export const documentNumber = (letters: string, time: string, number: number, digits = 0) =>
  `${letters}${time.slice(2, 10).replaceAll('-', '')}${String(number).padStart(digits, '0')}`

export const byTime = <T extends { createdTime: string }>(records: T[], oldestFirst = false) =>
  records.toSorted((one, other) => (oldestFirst ? 1 : -1) * one.createdTime.localeCompare(other.createdTime))
