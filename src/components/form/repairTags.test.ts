import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { h, reactive } from 'vue'
import { startTestBackend } from '@/common/testBackend'
import UniPopupTree from '@/components/picker/UniPopupTree.vue'
import { feedback } from '@/runtime'
import { faultTagsOf } from './faultTags'
import OutRepairType from './OutRepairType.vue'
import RepairTags from './RepairTags.vue'

class ResizeObserver {
  observe() {}
  disconnect() {}
}
beforeEach(() => void vi.stubGlobal('ResizeObserver', ResizeObserver))

const dictionary = [
  { id: 1, parentId: 0, dicValue: '机械故障' },
  { id: 11, parentId: 1, dicValue: '主轴', tag: '异响,过热' },
  { id: 12, parentId: 1, dicValue: '导轨', tag: '过热' },
  { id: 13, parentId: 1, dicValue: '刀库' },
]

it('chooses kinds of fault by their whole names, and shows a choice that it was opened with', async () => {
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

  // The draft comes a moment after the field.
  const form = reactive({ ids: [] as string[] })
  const reopened = mount(() => h(OutRepairType, { modelValue: form.ids }))
  await flushPromises()
  form.ids.push('12')
  await flushPromises()
  expect(reopened.get('.text').text()).toBe('机械故障-导轨')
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
  const tags = faultTagsOf(dictionary)
  expect(tags.map(({ repairTypeId, id }) => `${repairTypeId} ${id}`)).toEqual(['11 异响', '11 过热'])
  const [loud, hot] = tags
  const field = mount(RepairTags, {
    props: {
      tags,
      modelValue: [hot!],
      'onUpdate:modelValue': chosen => field.setProps({ modelValue: chosen }),
    },
  })
  for (const index of [0, 1, 1]) await field.findAll('button')[index]!.trigger('click')
  expect(field.props('modelValue')).toEqual([loud, hot])
  await field.setProps({ tags: [hot!] })
  expect(field.props('modelValue')).toEqual([hot])
})
