import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { loginService } from '@/common/service'
import { feedback, toast, type Page } from '@/runtime'
import { stack } from '@/runtime/openPages'
import { enter } from '@/session/start'
import OneClickLogin from './OneClickLogin.vue'

const authorisation = { openid: 'phone', access_token: 'carrier' }

const carrier = vi.hoisted(() => ({
  isAvailable: vi.fn(),
  preLogin: vi.fn(),
  login: vi.fn(),
  closeView: vi.fn(async () => {}),
}))
vi.mock('@/platform/oneClick', () => ({ oneClick: carrier }))
vi.mock('@/common/service', () => ({ loginService: vi.fn() }))
vi.mock('@/session/start', () => ({ enter: vi.fn() }))

beforeEach(() => {
  vi.resetAllMocks()
  carrier.isAvailable.mockResolvedValue({ available: true })
  carrier.preLogin.mockResolvedValue(undefined)
  carrier.login.mockResolvedValue(authorisation)
  toast('before')
})

async function open() {
  const method = mount(OneClickLogin)
  await flushPromises()
  return method
}

it('opens the view of the carrier by itself and signs in with what it grants', async () => {
  const outcome = { type: 'company', result: {} } as const
  vi.mocked(loginService).mockResolvedValue(outcome)
  await open()
  expect(loginService).toHaveBeenCalledExactlyOnceWith({ ...authorisation, type: 'unicloud' })
  expect(enter).toHaveBeenCalledExactlyOnceWith(outcome)
  expect(carrier.closeView).toHaveBeenCalledOnce()
})

it('opens no view over the page that the person has gone on to', async () => {
  let answer!: (result: object) => void
  carrier.isAvailable.mockReturnValue(new Promise(resolve => (answer = resolve)))
  await open()
  stack.value = [{} as Page]
  answer({ available: true })
  await flushPromises()
  expect(carrier.preLogin).toHaveBeenCalledOnce()
  expect(carrier.login).not.toHaveBeenCalled()
})

it('offers the button again after the view was left', async () => {
  carrier.login.mockRejectedValueOnce(new Error('left'))
  const method = await open()
  expect(loginService).not.toHaveBeenCalled()
  await method.get('button').trigger('click')
  await flushPromises()
  expect(enter).toHaveBeenCalledOnce()
})

it.each([
  ['preLogin', '预登录失败，请查看系统权限或者数据流量是否打开'],
  ['isAvailable', '当前设备不支持本机一键登录'],
] as const)('says why it can not when %s fails, but only when asked', async (step, reason) => {
  carrier[step].mockRejectedValue(new Error('no mobile data'))
  const method = await open()
  expect(method.text()).toContain('未获取到本机号码')
  expect(feedback.toast?.text).toBe('before')
  await method.get('button').trigger('click')
  await flushPromises()
  expect(feedback.toast?.text).toBe(reason)
  expect(carrier.login).not.toHaveBeenCalled()
})
