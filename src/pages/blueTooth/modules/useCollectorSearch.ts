import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { collector, connectCollector } from '@/components/collector/collector'
import { collectorService } from '@/components/collector/frames'
import { chooseDevice, hasOwnChooser, searchDevices, type BluetoothDevice } from '@/platform/bluetooth'
import { toast, usePage } from '@/runtime'

/** Looks for collectors while the page is in view, except for the moments in which one is being connected. */
export function useCollectorSearch() {
  const { isVisible } = usePage()
  const found = shallowRef<readonly BluetoothDevice[]>([])
  const hasFailed = ref(false)
  const canSearch = !hasOwnChooser()

  const isFound = ({ deviceId }: BluetoothDevice) => found.value.some(device => device.deviceId === deviceId)

  /** The name may come only with a later message. */
  function add(device: BluetoothDevice) {
    if (device.name && !isFound(device)) found.value = [...found.value, device]
  }

  async function search() {
    hasFailed.value = false
    try {
      return await searchDevices(collectorService, add)
    } catch (error) {
      console.warn(error)
      hasFailed.value = true
      toast('查找设备失败！', { duration: 3000 })
      return undefined
    }
  }

  /** The phone searches once at a time: a new search waits for the end of the one before. */
  let searching: Promise<(() => unknown) | undefined> = Promise.resolve(undefined)
  function turn(isOn: boolean) {
    searching = searching.then(async stop => {
      await stop?.()
      return isOn ? search() : undefined
    })
  }
  const isConnecting = () => Boolean(collector.device) && !collector.isConnected
  watch(() => canSearch && isVisible.value && !isConnecting(), turn, { immediate: true })
  onScopeDispose(() => turn(false))

  /** The one that is connected is silent, but known. */
  const devices = computed(() => {
    const { device } = collector
    return device && !isFound(device) ? [device, ...found.value] : found.value
  })

  async function choose() {
    const device = await chooseDevice(collectorService).catch(console.warn)
    if (!device) return
    add(device)
    connectCollector(device)
  }

  return { devices, hasFailed, canSearch, retry: () => turn(true), choose }
}
