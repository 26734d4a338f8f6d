import { expect, test, vi } from 'vitest'
import { parseEmoji } from './emojiText'

test('emoji codes become characters as soon as their list is there; times stay times', async () => {
  expect(parseEmoji(':grinning_face:')).toBe(':grinning_face:')
  await vi.dynamicImportSettled()
  expect(parseEmoji(':grinning_face:')).toBe('😀')
  const cases = {
    ':grin: 好的 :grin:': '😀 好的 😀',
    '08:10:30': '08:10:30',
    '08:10:grin:': '08:10😀',
    ':no_such_thing:': ':no_such_thing:',
    '比例 1:2': '比例 1:2',
  }
  for (const [text, shown] of Object.entries(cases)) expect(parseEmoji(text)).toBe(shown)
})
