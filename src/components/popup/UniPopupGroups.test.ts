import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { feedback } from '@/runtime'
import UniPopupGroups from './UniPopupGroups.vue'

const groups = [
  { id: 7, planGroupName: '日常点检', taskItemCount: 12 },
  { id: 8, planGroupName: '周点检', taskItemCount: 5 },
]

it('answers the chosen group, and only one that is still offered', async () => {
  const chooser = mount(UniPopupGroups, { props: { groups } })
  const confirm = () => chooser.findAll('button').at(-1)!.trigger('click')

  await confirm()
  expect(feedback.toast?.text).toBe('请选择分组')
  expect(chooser.emitted()).not.toHaveProperty('confirm')

  await chooser.findAll('.group-card')[1]!.trigger('click')
  await confirm()
  expect(chooser.emitted('change')).toEqual([[groups[1]]])
  expect(chooser.emitted('confirm')).toEqual([[8]])

  await chooser.setProps({ groups: [{ id: 9, planGroupName: '月点检', taskItemCount: 3 }] })
  await confirm()
  expect(chooser.emitted('confirm')).toHaveLength(1)
})
