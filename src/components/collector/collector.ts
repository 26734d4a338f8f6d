import { shallowReactive, shallowReadonly, watch } from 'vue'
import type { BluetoothDevice } from '@/platform/bluetooth'
import { toast } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import { Interruption, openCollector, type CollectorLink } from './collectorLink'
import { defaultFreq, getDeviceCode, oldDeviceMap, type DeviceCode } from './frames'

/*
 * The vibration collector that works with this phone: one at a time, connected while its user moves between pages.
 */

const state = shallowReactive({
  /** The collector that is connected, or being connected. */
  device: undefined as BluetoothDevice | undefined,
  isConnected: false,
  /** The sampling frequency that measurements are to have, in hertz. */
  freq: defaultFreq,
  isSettingFreq: false,
})
export const collector = shallowReadonly(state)

let link: CollectorLink | undefined
/** The frequency that the collector has acknowledged. */
let ownFreq = ''

const warn = (message: string) => toast(message, { duration: 3000 })

function forget() {
  link = undefined
  ownFreq = ''
  Object.assign(state, { device: undefined, isConnected: false, isSettingFreq: false })
}

/** Links are closed and opened one after the other. */
let work: Promise<unknown> = Promise.resolve()

function disconnect() {
  const closing = link
  forget()
  // What can't be closed is out of reach.
  work = work.then(() => closing?.close()).catch(console.warn)
}

async function open(device: BluetoothDevice, code: DeviceCode) {
  const isWanted = () => state.device === device
  if (!isWanted()) return
  let failure = '获取蓝牙服务ID失败'
  const opened = await openCollector(device, code, () => {
    forget()
    warn('蓝牙已经断开！')
  }).catch(error => {
    console.warn(error)
    failure = '连接失败，请靠近采集器后重试'
  })
  if (!isWanted()) return opened?.close()
  if (!opened) {
    forget()
    return warn(failure)
  }
  link = opened
  state.isConnected = true
  void setFreq()
}

/** Connects a collector in place of the present one, or that one anew: a link may look well and take nothing. */
export function connectCollector(found: BluetoothDevice) {
  if (state.device?.deviceId === found.deviceId && !state.isConnected) return
  const device = { ...found }
  const code = oldDeviceMap[device.deviceId] ?? getDeviceCode(device.name)
  if (!code) return warn('设备名称中没有编号，无法连接')
  disconnect()
  state.device = device
  work = work.then(() => open(device, code)).catch(console.warn)
  // The next user of the phone connects one of his own.
  watch(() => useLoginStore().hasLogin, disconnect, { once: true })
}

/**
 * Brings the collector to a sampling frequency, or to the one that it should have already; without a collector the
 * frequency waits for one. Answers whether measurements will have it.
 */
export async function setFreq(freq = state.freq) {
  state.freq = freq
  const asked = link
  if (!asked || ownFreq === freq) return true
  state.isSettingFreq = true
  // It may take the frequency and its answer come too late.
  ownFreq = ''
  try {
    await asked.setFrequency(freq)
    ownFreq = freq
    toast('设置采样频率成功')
  } catch (error) {
    // The command that has stopped this one goes on.
    if (error instanceof Interruption && error.reason !== 'silent') return false
    warn('设置采样频率失败，请重试')
  }
  state.isSettingFreq = false
  return ownFreq === freq
}

export async function measure() {
  if (!link) throw new Interruption('lost')
  return link.measure()
}

/** Gives up the measurement that is going on. */
export function stopMeasuring() {
  if (!state.isSettingFreq) link?.interrupt()
}
