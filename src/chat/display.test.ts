import { expect, it, vi } from 'vitest'
import { timeFormat } from './display'

it('gives each message its own time, with no more of the date than it takes', () => {
  vi.setSystemTime('2026-03-05T12:00:00')
  const days = ['2026-03-05', '2026-03-04', '2026-03-01', '2026-01-31', '2025-12-31']
  expect(days.map(day => timeFormat(Date.parse(`${day}T08:30:00`)))).toEqual([
    '08:30',
    '昨天 08:30',
    '星期日 08:30',
    '1月31日 08:30',
    '2025年12月31日 08:30',
  ])
})
