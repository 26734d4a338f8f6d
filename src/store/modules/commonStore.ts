import { defineStore } from 'pinia'
import { storage } from '@/platform/storage'

/** Short-lived values that one page leaves for another. */
export const useCommonStore = defineStore('commonStore', {
  state: () => ({
    patrolCollectIcons: {} as Record<string, boolean>,
    showRepairModule: true,
    /** The workshop whose monitoring shows, and its name; empty for all. */
    warnOrganId: null as string | number | null,
    warnOrganName: '',
    timeRecord: storage.get<string>('timeRecord') ?? '',
    isReminderHandled: false,
    quicklyReminder: false,
  }),
  actions: {
    setPatrolCollectIcons(icon?: { id: string | number; enable: boolean }) {
      if (icon) this.patrolCollectIcons = { ...this.patrolCollectIcons, [icon.id]: icon.enable }
    },
    setIsShowRepair(show: unknown) {
      this.showRepairModule = Boolean(show)
    },
    setWarnOrganId(id: string | number | null, name = '') {
      this.warnOrganId = id
      this.warnOrganName = name
    },
    setTimeRecord(day: string) {
      this.timeRecord = day
      storage.set('timeRecord', day, { until: 'signOut' })
    },
    setReminder(handled: boolean) {
      this.isReminderHandled = handled
    },
    setQuicklyReminder(handled: boolean) {
      this.quicklyReminder = handled
    },
  },
})
