import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { refusal, startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import register from './register.vue'

vi.mock('@/session/start', () => ({ startSession: () => ({}) }))

it('registers a phone once, also when it can be signed in only at the second try', async () => {
  const answers: Record<string, unknown> = { 'oauth/token': refusal }
  const requests = startTestBackend(answers)
  const { view, isOpen } = await openTestPage(register, '/pages/newLogin/register/register')
  const typed = ['13800000009', '123456', 'Abcdef1_', 'Abcdef1_']
  const inputs = view.findAll('.basic-input input')
  for (const [index, text] of typed.entries()) await inputs[index]!.setValue(text)
  await view.get('.consent input').setValue(true)

  const registrations = () => requests.filter(({ line }) => line.includes('/app/register')).length
  await view.get('form').trigger('submit')
  await flushPromises()
  expect([registrations(), isOpen()]).toEqual([1, true])

  answers['oauth/token'] = { access_token: 'a' }
  await view.get('form').trigger('submit')
  await flushPromises()
  expect([registrations(), isOpen()]).toEqual([1, false])
})
