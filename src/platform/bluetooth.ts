import { isNative, platform } from './device'

export interface BluetoothDevice {
  deviceId: string
  name: string
}

/** A connection to a device that takes bytes on one characteristic and sends them on another. */
interface BluetoothLink {
  write: (bytes: Uint8Array) => Promise<void>
  close: () => Promise<void>
}

/** Makes Bluetooth ready: the phone asks for its permission, and to switch it on, where that is needed. */
async function startBluetooth() {
  const { BleClient } = await import('@capacitor-community/bluetooth-le')
  await BleClient.initialize({ androidNeverForLocation: true })
  if (platform === 'android' && !(await BleClient.isEnabled())) await BleClient.requestEnable()
  return BleClient
}

/** Most browsers don't tell what is around: they let the person choose from a list of their own. */
export const hasOwnChooser = () => {
  const { bluetooth } = navigator as { bluetooth?: object }
  return !isNative && Boolean(bluetooth) && !('requestLEScan' in bluetooth!)
}

/** Opens the browser's list of devices that offer the service; rejects when the person closes it. */
export async function chooseDevice(service: string): Promise<BluetoothDevice> {
  const bluetooth = await startBluetooth()
  const { deviceId, name = '' } = await bluetooth.requestDevice({ services: [service] })
  return { deviceId, name }
}

/**
 * Reports every device that is heard and offers the service, again and again, until the function that it answers is
 * called.
 */
export async function searchDevices(service: string, found: (device: BluetoothDevice) => void) {
  const bluetooth = await startBluetooth()
  // A device may name its services only in its scan response, too late for the filter of the scan itself.
  await bluetooth.requestLEScan({ allowDuplicates: true }, ({ device, localName = '', uuids }) => {
    if (uuids?.some(uuid => uuid.toUpperCase() === service))
      found({ deviceId: device.deviceId, name: device.name ?? localName })
  })
  return () => bluetooth.stopLEScan().catch(console.warn)
}

interface LinkOptions {
  /** Parts of the ids of the service and of its two characteristics. */
  service: string
  write: string
  notify: string
  receive: (bytes: Uint8Array) => void
  /** The device has gone, or Bluetooth has been switched off; not called after `close`. */
  lost: () => void
}

/** Connects a device; answers nothing when it has no such service. */
export async function linkDevice(
  deviceId: string,
  { receive, lost, ...wanted }: LinkOptions,
): Promise<BluetoothLink | undefined> {
  const bluetooth = await startBluetooth()
  let state: 'opening' | 'open' | 'closed' = 'opening'
  const end = () => {
    if (state === 'open') lost()
    state = 'closed'
  }
  const close = async () => {
    state = 'closed'
    await bluetooth.disconnect(deviceId)
  }

  await bluetooth.connect(deviceId, end)
  try {
    const find = <Item extends { uuid: string }>(items: readonly Item[] = [], part: string) =>
      items.find(({ uuid }) => uuid.toUpperCase().includes(part))
    const service = find(await bluetooth.getServices(deviceId), wanted.service)
    const input = find(service?.characteristics, wanted.write)
    const output = find(service?.characteristics, wanted.notify)
    if (!service || !input || !output) {
      await close()
      return undefined
    }
    await bluetooth.startNotifications(
      deviceId,
      service.uuid,
      output.uuid,
      ({ buffer, byteOffset, byteLength }) => receive(new Uint8Array(buffer, byteOffset, byteLength)),
    )
    // Android says nothing of the devices that are lost in this way.
    await bluetooth.startEnabledNotifications(isOn => isOn || end())
    if (state !== 'opening') throw new Error('The device has gone while it was being connected')
    state = 'open'
    const write = input.properties.write ? 'write' : 'writeWithoutResponse'
    return {
      close,
      write: bytes => bluetooth[write](deviceId, service.uuid, input.uuid, new DataView(bytes.buffer)),
    }
  } catch (error) {
    await close().catch(console.warn)
    throw error
  }
}
