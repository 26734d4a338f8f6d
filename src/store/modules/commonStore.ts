import { defineStore } from 'pinia'
import { storage } from '@/platform/storage'

/** The vibration collector in use; its service and characteristic ids arrive while connecting. */
export interface CollectorDevice {
  deviceId?: string
  name?: string
  serviceId?: string
  [detail: string]: unknown
}

/** A link to a collector does not survive a restart: these fields start afresh with the app. */
const collectorState = () => ({
  device: {} as CollectorDevice,
  connectState: false,
  isSetFreqState: false,
  collectState: 1,
  freq: '416',
  samplingNum: 1,
  localSamplingNum: 0,
  samplingId: '',
  collectData: [] as unknown[],
  pickUpOnce: undefined as (() => void) | undefined,
})

/** Short-lived values that one page leaves for another. */
export const useCommonStore = defineStore('commonStore', {
  state: () => ({
    ...collectorState(),
    patrolTaskId: '' as string | number,
    patrolAssetId: '' as string | number,
    partolTaskItemId: '' as string | number,
    partolCollectPoints: [] as unknown[],
    patrolCollectIcons: {} as Record<string, boolean>,
    showRepairModule: true,
    warnOrganId: null as string | number | null,
    timeRecord: storage.get<string>('timeRecord') ?? '',
    isReminderHandled: false,
    quicklyReminder: false,
  }),
  actions: {
    setDevice(device: CollectorDevice) {
      this.device = { ...this.device, ...device }
    },
    resetDevice() {
      this.device = {}
    },
    resetCollector() {
      Object.assign(this, collectorState())
    },
    setConnectState(connected: boolean) {
      this.connectState = connected
    },
    setIsSetFreqState(waiting: boolean) {
      this.isSetFreqState = waiting
    },
    setCollectState(state: number) {
      this.collectState = state
    },
    setFreq(freq: string) {
      this.freq = freq
    },
    setSamplingNum(count: number) {
      this.samplingNum = count
    },
    setLocalSamplingNum(count: number) {
      this.localSamplingNum = count
    },
    setSamplingId(id: string) {
      this.samplingId = id
    },
    addCollectData(samples: unknown[]) {
      this.collectData.push(...samples)
    },
    setPickUpOnce(operation: () => void) {
      this.pickUpOnce = operation
    },
    setPatrolTaskId(id: string | number) {
      this.patrolTaskId = id
    },
    setPatrolAssetId(id: string | number) {
      this.patrolAssetId = id
    },
    setPartolTaskItemId(id: string | number) {
      this.partolTaskItemId = id
    },
    setPartolCollectPoints(points: unknown[]) {
      this.partolCollectPoints = points
    },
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
