import { defineStore } from 'pinia'
import { storage } from '@/platform/storage'

/** Short-lived values that one page leaves for another. */
export const useCommonStore = defineStore('commonStore', {
  state: () => ({
    patrolCollectIcons: {} as Record<string, boolean>,
    showRepairModule: true,
    warnOrganId: null as string | number | null,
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
    setWarnOrganId(id: string | number | null) {
      this.warnOrganId = id
    },
    setTimeRecord(day: string) {
      this.timeRecord = day
      storage.set('timeRecord', day)
    },
    setReminder(handled: boolean) {
      this.isReminderHandled = handled
    },
    setQuicklyReminder(handled: boolean) {
      this.quicklyReminder = handled
    },
  },
})
