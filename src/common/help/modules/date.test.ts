import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import {
  dateObjFormat,
  dayRange,
  getCurrentDayTime,
  getDate,
  getDateWithHour,
  timeFormat,
  timeObjFormat,
} from './date'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it.each([
  ['2024-03-01', undefined, '2024-03-01'],
  ['2024-03-01', 'yestorday', '2024-02-29'],
  ['2024-10-02', 'current week', '2024-09-30'],
  ['2024-10-06', 'current week', '2024-09-30'],
  ['2024-10-07', 'current week', '2024-10-07'],
  ['2024-05-15', 'current month', '2024-05-01'],
  ['2024-05-15', 'first', '1964-05-15'],
  ['2024-05-15', 'last', '2026-05-15'],
] as const)('on %s the date of %s is %s', (today, kind, expected) => {
  vi.setSystemTime(new Date(`${today}T23:30:00`))
  expect(getDate(kind)).toBe(expected)
})

it('moves full hours across midnight and writes them without padding', () => {
  vi.setSystemTime(new Date(2024, 4, 3, 23, 40))
  expect(getDateWithHour()).toBe('2024-05-03 23:00')
  expect(getDateWithHour(2)).toBe('2024-05-04 1:00')
  expect(getCurrentDayTime()).toBe('2024-5-3')
})

it.each([
  [
    ['2024-05-03', '2024-05-03'],
    ['2024-05-03 00:00:00', '2024-05-03 23:59:59'],
  ],
  [['2024-05-03'], ['', '']],
  ['', ['', '']],
] as const)('asks for the whole days of %j', (days, range) => {
  expect(dayRange(days)).toEqual(range)
})

describe('times of records', () => {
  it.each([
    ['2024-05-03 08:05:09', '2024-05-03 08:05', '2024-05-03'],
    ['2024-05-03 00:00:00', '2024-05-03', '2024-05-03'],
    ['2024-05-03T08:05:09.123+0500', '2024-05-03 08:05', '2024-05-03'],
    [new Date(2024, 4, 3, 8, 5).getTime(), '2024-05-03 08:05', '2024-05-03'],
    ['2024-05-01 至 2024-05-03', '2024-05-01 至 2024-05-03', '2024-05-01 至 2024-05-03'],
    ['长期有效长期有效长期有效', '长期有效长期有效长期有效', '长期有效长期有效长期有效'],
    ['2024-5-3', '2024-5-3', '2024-5-3'],
    [undefined, undefined, undefined],
  ])('shows %s as %s', (value, time, date) => {
    expect(timeObjFormat(value)).toBe(time)
    expect(dateObjFormat(value)).toBe(date)
  })

  it.each([
    ['2024-05-03 08:05:09', 'yyyy-mm-dd hh:MM:ss', '2024-05-03 08:05:09'],
    ['2024-05-03 08:05:09', undefined, '2024-05-03'],
    ['', undefined, undefined],
    ['未知', undefined, undefined],
  ])('formats %s by %s', (value, pattern, expected) => {
    expect(timeFormat(value, pattern)).toBe(expected)
  })
})
