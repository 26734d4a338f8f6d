import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import PayPassword from '@/pages/admin/user/pay-password/index.vue'
import ChangePassword from '@/pages/login/changepassword/change-password.vue'
import Register from './register/register.vue'

const pages = { Register, ChangePassword, PayPassword }
const format = '密码8-20位，必须包含大写字母、小写字母、数字、符号'
const long = `Ab1_${'x'.repeat(17)}`

it.each([
  ['Register', ['', ''], ['请输入密码', '请输入密码']],
  ['Register', ['Abc123_密码', 'Abcdefg1'], ['密码不能包含汉字', format]],
  ['Register', ['Abcdef1_', 'Abcdef2_'], ['', '两次密码不一致']],
  ['Register', ['Abcdef1_', 'Abcdef1_'], ['', '']],
  ['ChangePassword', ['', ''], ['请设置登录密码', '']],
  ['ChangePassword', ['Abcdef1_', ''], ['', '请再次输入密码']],
  ['ChangePassword', ['Abcdef1_', 'Abcdef2_'], ['', '两次密码不一致']],
  ['ChangePassword', [long, long], ['密码格式不正确', '']],
  ['PayPassword', ['', '', ''], ['请输入登录密码', '请输入支付密码', '请输入确认支付密码']],
  ['PayPassword', ['x', '12345', '12345'], ['', '请输入6位数字', '']],
  ['PayPassword', ['x', '12345a', '123456'], ['', '请输入6位数字', '两次支付密码不一致']],
] as const)('%s with %o says %o and sends nothing', async (page, typed, messages) => {
  const requests = startTestBackend({})
  const form = mount(pages[page])
  const fields = form.findAll('.basic-input').filter(field => field.find('[type=password]').exists())
  for (const [index, field] of fields.entries()) await field.get('input').setValue(typed[index])
  await form.get('form').trigger('submit')
  await flushPromises()
  expect(fields.map(field => field.get('[role=alert]').text())).toEqual(messages)
  expect(requests).toEqual([])
})

it('takes the message off the repeated password when the first one is corrected', async () => {
  startTestBackend({})
  const form = mount(ChangePassword)
  const [first, repeated] = form.findAll('input')
  await first!.setValue('Abcdef1_')
  await repeated!.setValue('Abcdef2_')
  await form.get('form').trigger('submit')
  expect(form.text()).toContain('两次密码不一致')
  await first!.setValue('Abcdef2_')
  expect(form.text()).not.toContain('两次密码不一致')
})
