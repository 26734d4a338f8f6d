import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import UniPopupInput from './UniPopupInput.vue'

it('asks for a reason until there is one, and keeps it for another try at the same question', async () => {
  const dialog = mount(UniPopupInput, { props: { info: '拒绝审批', warnInfo: '请填写拒绝原因' } })
  const confirm = () => dialog.findAll('button').at(-1)!.trigger('click')

  await dialog.get('textarea').setValue('  ')
  await confirm()
  expect(dialog.get('[role=alert]').text()).toBe('请填写拒绝原因')
  expect(dialog.emitted()).not.toHaveProperty('confirm')

  await dialog.get('textarea').setValue('资料不全')
  expect(dialog.find('[role=alert]').exists()).toBe(false)
  await confirm()
  expect(dialog.emitted('confirm')).toEqual([['资料不全']])
  expect(dialog.get('textarea').element.value).toBe('资料不全')

  for (const next of [{ step: 't2' }, { info: '维修失败' }]) {
    await dialog.get('textarea').setValue('资料不全')
    await dialog.setProps(next)
    expect(dialog.get('textarea').element.value).toBe('')
  }
})
