import { expect, it } from 'vitest'
import { bringBack } from './bringBack'

const line = (key: number, productName: string, stockNum: number) => ({ key, productName, stockNum })
const opened = { lines: [line(1, '轴承', 2), line(2, '皮带', 1)] }

it.each([
  ['another line', [line(1, '轴承', 2), line(2, '同步带', 1)], [line(1, '轴承', 5), line(2, '同步带', 1)]],
  [
    'the same line',
    [line(1, '深沟球轴承', 2), line(2, '皮带', 1)],
    [line(1, '深沟球轴承', 5), line(2, '皮带', 1)],
  ],
  // Nobody can tell which of the lines are still the same.
  ['the number of lines', [line(1, '油封', 1)], [line(1, '轴承', 5), line(2, '皮带', 1)]],
])(
  'keeps the number that a person has changed, and what a colleague has changed: %s',
  (_, today, expected) => {
    const form = { lines: structuredClone(today) }
    bringBack({ lines: [line(1, '轴承', 5), line(2, '皮带', 1)] }, opened, form, false)
    expect(form.lines).toEqual(expected)
  },
)

const device = (assetId: number, manufacturer = '') => ({ assetId, manufacturer })

it.each([
  [
    'line',
    { lines: [line(1, '轴承', 1), line(2, '皮带', 1)] },
    { lines: [line(2, '皮带', 1), line(3, '油封', 1)] },
    { lines: [line(1, '轴承', 5), line(2, '皮带', 1)] },
  ],
  ['device', { device: device(1) }, { device: device(2) }, { device: device(1, '岭拓精机') }],
])(
  'gives another %s nothing that was changed in the one in whose place it has come',
  (_, before, entered, today) => {
    const form = structuredClone(today) as Record<string, object>
    const models = { ...form }
    bringBack(entered, before, form, false)
    expect(form).toEqual(entered)
    // The page holds them, too.
    expect(models).toEqual(entered)
  },
)
