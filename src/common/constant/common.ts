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
