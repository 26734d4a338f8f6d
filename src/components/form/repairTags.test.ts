import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import UniPopupTree from '@/components/picker/UniPopupTree.vue'
import { feedback } from '@/runtime'
import { useCommonStore } from '@/store/modules/commonStore'
import OutRepairType from './OutRepairType.vue'
import RepairTags from './RepairTags.vue'

vi.stubGlobal(
  'ResizeObserver',
  class {
    observe() {}
    disconnect() {}
  },
)

const dictionary = [
  { id: 1, parentId: 0, dicValue: '机械故障' },
  { id: 11, parentId: 1, dicValue: '主轴', tag: '异响,过热' },
  { id: 12, parentId: 1, dicValue: '导轨', tag: '过热' },
  { id: 13, parentId: 1, dicValue: '刀库' },
]

it('offers the fault tags of the chosen kinds of fault', async () => {
  startTestBackend({ repair_type: dictionary })
  const field = mount(OutRepairType, {
    props: { 'onUpdate:modelValue': ids => field.setProps({ modelValue: ids }) },
  })
  await field.get('.navigate-line').trigger('click')
  await flushPromises()
  await field.get('.node').trigger('click')
  for (const mark of field.findAll('.mark')) await mark.trigger('click')
  await field.getComponent(UniPopupTree).get('footer button').trigger('click')

  expect(field.props('modelValue')).toEqual([11, 12, 13])
  expect(field.get('.text').text()).toBe('机械故障-主轴\n机械故障-导轨\n机械故障-刀库')
  const offered = useCommonStore().repairTags.map(({ repairTypeId, id }) => `${repairTypeId} ${id}`)
  expect(offered).toEqual(['11 异响', '11 过热', '12 过热'])
})

it.each([
  [{}, '请选择维修设备'],
  [{ assetId: 5 }, '请选择设备类型'],
])('asks for the device first: %o', async (props, message) => {
  startTestBackend({})
  const field = mount(OutRepairType, { props: { requireTypeId: true, ...props } })
  await field.get('.navigate-line').trigger('click')
  expect(feedback.toast?.text).toBe(message)
})

it('chooses among the offered tags, and lets go of one that is offered no more', async () => {
  startTestBackend({})
  const [hot, loud] = ['过热', '异响'].map(name => ({ repairTypeId: 11, tagName: name, id: name }))
  const store = useCommonStore()
  store.setRepairTags([hot!])
  const field = mount(RepairTags)
  expect(store.repairTags).toEqual([])

  store.setRepairTags([hot!, loud!])
  await flushPromises()
  for (const index of [0, 1, 0]) await field.findAll('button')[index]!.trigger('click')
  store.setRepairTags([hot!])
  await flushPromises()
  expect(field.emitted('getValue')).toEqual([[[hot]], [[hot, loud]], [[loud]], [[]]])
})
