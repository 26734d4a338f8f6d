import { computed, ref, type Ref } from 'vue'
import * as api from '@/common/api'
import type { FormItemConfig } from '@/components/form/formItems'
import type { useForm } from '@/components/form/useForm'
import type { FaultReport } from '@/components/request/faultReport'
import { changeDevice } from '@/components/request/requestedDevice'
import { useDeviceTraits } from '@/components/request/useDeviceTraits'
import { useLedgerDevice } from '@/components/request/useLedgerDevice'
import { openPage, usePageAnswer } from '@/router'
import { onPageShow, toast } from '@/runtime'
import { fromLedger, fromType, type CompanyDevice } from './companyDevice'

export const notRepairable = '设备非白名单设备，无法申请报修！'

interface Options {
  /** The request stays about the device that it was opened with. */
  isFixed: boolean
  /** The maker pays. */
  isFree: Ref<boolean>
  /** Whoever comes has to be told what machine it is. */
  hasTraits: Ref<boolean>
  /** A repairman of the platform comes, who wants to know its control system. */
  needsCnc: Ref<boolean>
}

/** The fields for the company's device, and the ways to choose one: `<PubForm :form="device" :items="items" />`. */
export function useDeviceFields(
  device: CompanyDevice,
  fault: FaultReport,
  { isFixed, isFree, hasTraits, needsCnc }: Options,
) {
  const { lookUp, lookUpProduct, takeCode } = useLedgerDevice(
    record => {
      changeDevice(device, fromLedger(record), fault)
      if (!device.isRepairable) toast(notRepairable)
    },
    { hasProducts: true },
  )
  usePageAnswer('device', ({ assetId }) => takeCode({ type: 'device', assetId }))
  usePageAnswer('quicklyDeviceType', ({ deviceQuickAdd, ...type }) => {
    const next = Number(deviceQuickAdd)
      ? fromType(type)
      : { retailDeviceTypeId: type.id, deviceName: type.dicName }
    changeDevice(device, next, fault)
  })

  /** Its warranty may have ended since it was chosen. What the record doesn't say stays the person's word. */
  async function renew(load: ReturnType<typeof useForm>['load']) {
    const { assetId } = device
    const record = assetId ? await api.getAssetInfo({ id: assetId }, api.background) : null
    if (!record || device.assetId !== assetId) return
    const said = Object.entries(fromLedger(record)).filter(([, value]) => value !== '' && value !== null)
    // What the person has chosen meanwhile is his entry.
    await load(async () => Object.assign(device, Object.fromEntries(said)))
  }

  const mayAddQuickly = ref(true)
  onPageShow(async () => {
    mayAddQuickly.value = (await api.getQuickRepairFlag({}, api.background).catch(() => 1)) === 1
  })

  const facts = computed(() => {
    if (!device.name) return []
    if (device.isQuickAdded) return [{ title: '设备分类', content: device.name }]
    return [
      { title: '设备名称', content: device.name },
      device.mftrCompanyName
        ? { title: '制造厂商', content: device.mftrCompanyName }
        : { title: '设备编号', content: device.assetNumber },
    ]
  })

  const traits = useDeviceTraits(device, {
    isHidden: () => !hasTraits.value,
    needsCnc: () => needsCnc.value,
  })

  const items = computed<FormItemConfig<CompanyDevice>[]>(() => [
    {
      prop: 'name',
      type: 'device-choose',
      required: '请选择维修设备',
      props: {
        hidenChooseDeviceBtn: isFixed,
        scanCallback: takeCode,
        drawPath: device.drawPath,
        contentList: facts.value,
        inputSelectTip: '设备在质保期内，此次维修免费',
        showInputSelectTip: isFree.value,
        showAddDeviceType: !isFixed && mayAddQuickly.value,
      },
    },
    {
      prop: 'deviceName',
      type: 'input-select',
      label: '设备分类',
      placeholder: '请选择设备分类',
      required: true,
      hidden: !device.lacksType,
      props: { defaultName: device.deviceName, click: () => openPage('quicklyDeviceType') },
    },
    ...traits.value,
  ])

  /** What has to be known before the kinds of fault. */
  const obstacle = computed(() => {
    if (!device.name) return '请选择维修设备'
    return device.retailDeviceTypeId ? undefined : '请选择设备分类'
  })

  return { items, obstacle, lookUp, lookUpProduct, renew }
}
