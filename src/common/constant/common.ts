/** Kinds of business documents: the `type` or `typeId` of to-dos, approvals and notices. */
export const billTypeEnu = {
  device: 1,
  verification: 2,
  check: 3,
  patrol: 4,
  preserve: 5,
  repair: 6,
  maintenance: 7,
  product: 8,
  stock_out: 9,
  stock_in: 10,
  out_repair: 13,
  assist: 14,
  production: 33,
} as const

/** What a to-do waits for. */
export const pendingTypeEnu = {
  pending: 1,
  acceptance: 2,
  distribution: 3,
  hang: 4,
  transfer: 5,
  support: 6,
  assign: 13,
  payment: 14,
} as const

export const taskType: Record<number, string> = {
  1: 'device',
  2: 'verification',
  3: 'check',
  4: 'patrol',
  5: 'preserve',
  6: 'repair',
  13: 'out_repair',
}

export const mesgStateEnu = { unRead: 0, haveRead: 1 } as const

export const planPeriodTypeEnu = { daily: 0, regular: 1 } as const

export const dailyPeriodTypeEnu = { day: 0, week: 1, month: 2, quarterly: 3, year: 4 } as const

/** Weekdays that a plan skips, counted from Sunday. */
export const dailySkipDaysEnu = {
  sunday: 1,
  monday: 2,
  tuesday: 3,
  wednesday: 4,
  thursday: 5,
  friday: 6,
  saturday: 7,
} as const

export const datePickerFilter = [
  { text: '今天', value: 0 },
  { text: '昨天', value: 1 },
  { text: '本周', value: 2 },
  { text: '本月', value: 3 },
  { text: '自定义', value: 4 },
]
