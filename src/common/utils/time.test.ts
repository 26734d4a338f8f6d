import { describe, expect, it } from 'vitest'
import { calculateRemainTime, parseTime } from './time'

describe('parseTime', () => {
  const noon = new Date(2024, 4, 3, 8, 5, 0)
  const seconds = String(noon.getTime() / 1000)

  it.each([
    [noon, undefined, '2024-05-03 08:05:00'],
    [noon.getTime(), undefined, '2024-05-03 08:05:00'],
    [seconds, undefined, '2024-05-03 08:05:00'],
    ['2024-05-03', '{y}-{m}-{d}', '2024-05-03'],
    [noon, '{yyyy}年{mm}月 周{a}', '2024年05月 周五'],
    ['暂无', undefined, ''],
  ])('%s as %s', (time, pattern, expected) => {
    expect(parseTime(time, pattern)).toBe(expected)
  })
})

const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

it.each([
  [-5, undefined, '1分钟'],
  [minute - 1, undefined, '1分钟'],
  [day + hour + minute, undefined, '1天1小时1分钟'],
  [day, undefined, '1天'],
  [day + 59 * minute, undefined, '1天59分钟'],
  [2 * day + 3 * hour + 59 * minute, 'hour', '2天3小时'],
  [20 * minute, 'hour', '1小时'],
] as const)('writes %i ms down to the %s as %s', (milliseconds, smallest, expected) => {
  expect(calculateRemainTime(milliseconds, smallest)).toBe(expected)
})
