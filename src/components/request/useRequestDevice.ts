import { computed, reactive } from 'vue'
import type { Id } from '@/common/api'
import type { FormItemConfig } from '@/components/form/formItems'
import { usePageAnswer } from '@/router'
import { useLedgerDevice } from './useLedgerDevice'

interface Options {
  /** What the person is told who has chosen none. */
  required: string
  /** The request stays about the device that it was opened with. */
  isFixed?: boolean
}

/** The device of a request to people of the company, and the field for it: `<PubForm :form="device" :items="items" />`. */
export function useRequestDevice({ required, isFixed }: Options) {
  const device = reactive({ assetId: '' as Id, deviceName: '', assetNumber: '', drawPath: '' })

  const { choose, lookUp, takeCode } = useLedgerDevice(
    ({ assetId, deviceName, assetNumber, drawPath = '' }) =>
      Object.assign(device, { assetId, deviceName, assetNumber, drawPath }),
  )
  usePageAnswer('device', choose)

  const items = computed<FormItemConfig<typeof device>[]>(() => [
    {
      prop: 'assetId',
      type: 'device-choose',
      required,
      props: {
        chooseTitle: '',
        chooseText: '选择设备',
        showALLDevice: true,
        hidenChooseDeviceBtn: isFixed,
        scanCallback: takeCode,
        drawPath: device.drawPath,
        contentList: device.assetId
          ? [
              { title: '设备名称', content: device.deviceName },
              { title: '设备编号', content: device.assetNumber },
            ]
          : [],
      },
    },
  ])

  return { device, items, lookUp }
}
