import { computed, reactive } from 'vue'
import type { Id } from '@/common/api'
import type { FormItemConfig } from '@/components/form/formItems'
import { usePageAnswer } from '@/router'
import { useLedgerDevice } from './useLedgerDevice'

interface Options {
  /** What the person is told who has chosen none. */
  required: string
  /** The device that the request was opened with, as the address tells it. */
  assetId?: string
  /** The request stays about it. */
  isFixed?: boolean
  /** Offers also the devices that outside providers don't repair. */
  hasAll?: boolean
}

/** The device of a request to people of the company, and the field for it: `<PubForm :form="device" :items="items" />`. */
export function useRequestDevice({ required, assetId, isFixed, hasAll }: Options) {
  const device = reactive({
    // It counts also while its record can't be had.
    assetId: (Number(assetId) ? assetId! : '') as Id,
    deviceName: '',
    assetNumber: '',
    drawPath: '',
  })

  const { choose, lookUp, takeCode } = useLedgerDevice(
    ({ assetId, deviceName, assetNumber, drawPath = '' }) =>
      Object.assign(device, { assetId, deviceName, assetNumber, drawPath }),
  )
  usePageAnswer('device', choose)

  /** Brings what is shown of a device that was handed over. */
  async function describe() {
    if (device.assetId && !device.deviceName) await lookUp(device.assetId)
  }

  const items = computed<FormItemConfig<typeof device>[]>(() => [
    {
      prop: 'assetId',
      type: 'device-choose',
      required,
      props: {
        chooseTitle: '',
        chooseText: '选择设备',
        showALLDevice: hasAll,
        hidenChooseDeviceBtn: isFixed,
        scanCallback: takeCode,
        drawPath: device.drawPath,
        contentList: device.assetId
          ? [
              { title: '设备名称', content: device.deviceName || '加载中...' },
              { title: '设备编号', content: device.assetNumber },
            ]
          : [],
      },
    },
  ])

  return { device, items, describe }
}
