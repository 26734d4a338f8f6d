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
    label: '数控系统：',
    required: true,
    placeholder: '请选择数控系统',
  },
  {
    type: 'manufacturer',
    prop: 'manufacturerId',
    name: 'manufacturer',
    label: '设备厂家：',
    required: false,
    placeholder: '请选择设备厂家(选填)',
  },
] as const

/** The fields for the traits of a device: rows of the page's own form. They hide while only its own company has to know it. */
export function useDeviceTraits(traits: DeviceTraits, isHidden = () => false) {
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
    ...choices.map(({ type, prop, name, ...row }) => ({
      ...row,
      prop,
      type: 'input-select' as const,
      hidden: isHidden(),
      disabled: traits.known.includes(prop),
      props: {
        defaultName: traits[name],
        click: () =>
          openPage('cascaderTree', { type, title: row.placeholder.replace('(选填)', ''), ids: traits[prop] }),
      },
    })),
    {
      prop: 'deviceModel',
      type: 'input',
      label: '型号：',
      placeholder: '请输入型号(选填)',
      maxlength: 30,
      hidden: isHidden(),
      disabled: traits.known.includes('deviceModel'),
    },
  ])
}
