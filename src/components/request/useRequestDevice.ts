import { computed, reactive, watch } from 'vue'
import { getAssetInfo, quiet, type Id } from '@/common/api'
import type { FormItemConfig } from '@/components/form/formItems'
import type { useForm } from '@/components/form/useForm'
import { useFixedData } from '@/components/list/usePageData'
import { usePageAnswer } from '@/router'
import { onPageShow } from '@/runtime'
import { useLedgerDevice, type LedgerDevice } from './useLedgerDevice'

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

  const take = ({ assetId, deviceName, assetNumber = '', drawPath = '' }: LedgerDevice) =>
    Object.assign(device, { assetId, deviceName, assetNumber, drawPath })
  const { choose, takeCode } = useLedgerDevice(take)
  usePageAnswer('device', choose)

  type Form = Pick<ReturnType<typeof useForm>, 'opening' | 'load'>
  let form: Form

  async function describe() {
    const { assetId, deviceName } = device
    if (!assetId || deviceName) return
    const record = await getAssetInfo({ id: assetId }, quiet)
    // What the person has chosen meanwhile is his entry, and may still be on its way.
    if (record && device.assetId === assetId) await form.load(async () => take(record))
  }
  const description = useFixedData(describe, { waits: true })

  /** Brings what is shown of a device that was handed over by its id alone: no entry of the person. */
  function describeIn(itsForm: Form) {
    form = itsForm
    const start = () => void (form.opening.phase === 'loaded' && description.reload())
    watch(() => form.opening.phase, start)
    onPageShow(start)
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
        contentList: device.deviceName
          ? [
              { title: '设备名称', content: device.deviceName },
              { title: '设备编号', content: device.assetNumber },
            ]
          : [],
        description: device.assetId && !device.deviceName ? description : undefined,
      },
    },
  ])

  return { device, items, describeIn }
}
