import { expect, it } from 'vitest'
import { operatorsCard } from './orderRows'

const order = {
  id: 1,
  repNumber: 'WX1',
  orderType: 1,
  deviceName: '冷却塔',
  companyName: '砺岚',
  createdTime: '2026-01-05 08:00:00',
  hangReason: '等待备件',
}

it.each([
  [39, true],
  [718, true],
  // The repairman only wants it to hang.
  [31, false],
])('tells operators of an order in state %i why it hangs: %s', (state, isTold) => {
  const reason = operatorsCard({ ...order, state }).rows!.find(({ title }) => title === '挂起原因')
  expect(reason).toMatchObject({ content: '等待备件', show: isTold })
})
