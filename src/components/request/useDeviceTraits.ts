import { computed } from 'vue'
import type { Id } from '@/common/api'
import type { FormItemConfig } from '@/components/form/formItems'
import { openPage, usePageAnswer } from '@/router'
import { onPageShow } from '@/runtime'
import { usePubValueTable } from '@/store/modules/pubValueTable'

/** What a provider has to know about a device, as a form holds it: ids with their names, and the model. */
export const createTraits = () => ({
  cncId: '' as Id,
  cnc: '',
  manufacturerId: '' as Id,
  manufacturer: '',
  deviceModel: '',
  /** What the device's record says can't be changed. */
  known: [] as ('cncId' | 'manufacturerId' | 'deviceModel')[],
})

type DeviceTraits = ReturnType<typeof createTraits>

/** The lookup tree that offers each trait, and the field for its name. */
const choices = [
  {
    type: 'cncSystem',
    prop: 'cncId',
    name: 'cnc',
    label: '数控系统',
    title: '选择数控系统',
    placeholder: '请选择数控系统',
  },
  {
    type: 'manufacturer',
    prop: 'manufacturerId',
    name: 'manufacturer',
    label: '设备厂家',
    title: '选择设备厂家',
    placeholder: '请选择设备厂家(选填)',
  },
] as const

interface Options {
  /** Only the device's own company has to know it. */
  isHidden?: () => boolean
  /** Whoever comes has to know the control system. */
  needsCnc?: () => boolean
}

/** The fields for the traits of a device: rows of the page's own form. */
export function useDeviceTraits(
  traits: DeviceTraits,
  { isHidden = () => false, needsCnc = () => true }: Options = {},
) {
  const lookups = usePubValueTable()
  onPageShow(() => {
    for (const loading of [lookups.initCncSystemTree(true), lookups.initManufacturerTree(true)])
      loading.catch(() => {})
  })

  usePageAnswer(
    'cascaderTree',
    ({ type, list, ids }) => {
      const { prop, name } = choices.find(choice => choice.type === type)!
      Object.assign(traits, { [prop]: ids, [name]: list[0]?.totalName ?? '' })
    },
    answer => choices.some(({ type }) => type === answer.type),
  )

  return computed<FormItemConfig<DeviceTraits>[]>(() => [
    ...choices.map(({ type, prop, name, title, ...row }) => ({
      ...row,
      prop,
      type: 'input-select' as const,
      required: prop === 'cncId' && needsCnc(),
      hidden: isHidden(),
      disabled: traits.known.includes(prop),
      props: {
        // Some records hold an id without its name.
        defaultName: traits[name] || lookups[`${type}Map`][traits[prop]]?.totalName || String(traits[prop]),
        click: () => openPage('cascaderTree', { type, title, ids: traits[prop] }),
      },
    })),
    {
      prop: 'deviceModel',
      type: 'input',
      label: '型号',
      placeholder: '请输入型号(选填)',
      maxlength: 30,
      hidden: isHidden(),
      disabled: traits.known.includes('deviceModel'),
    },
  ])
}
