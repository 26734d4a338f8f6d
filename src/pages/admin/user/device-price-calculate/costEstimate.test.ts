import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { refusal, startTestBackend } from '@/common/testBackend'
import { answerPage, openTestPage } from '@/common/testPage'
import { storage } from '@/platform/storage'
import { openPage } from '@/router'
import { feedback, goBack, topPage } from '@/runtime'
import form from './index.vue'
import { estimateKey } from './modules/estimateForm'

enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.useFakeTimers()
  storage.remove(estimateKey)
})
afterEach(() => void vi.useRealTimers())

const address = '/pages/admin/user/device-price-calculate/index'
const isOnForm = () => topPage.value!.path === address

async function openFilled(answers: Record<string, unknown>) {
  const requests = startTestBackend(answers)
  const page = await openTestPage(form, address)
  const { tap, view } = page
  await tap('请选择企业性质')
  await tap('上市公司')
  await tap('请选择设备类型')
  answerPage('quicklyDeviceType', { id: 302, dicName: '立式加工中心', ...topPage.value!.query })
  await flushPromises()
  await tap('请选择设备产地')
  await tap('日本')
  const type = async (label: string, text: string) => {
    const field = view.get(`input[aria-label=${label}]`)
    await field.setValue(text)
    await field.trigger('blur')
  }
  await type('单台设备原值', '680000.5')
  await type('设备数量', '4')
  const region = view.findComponent({ name: 'RegionPicker' })
  const chooseRegion = async () => {
    region.vm.$emit('update:modelValue', '江苏省-常州市')
    region.vm.$emit('change', { province: { value: '320000' }, city: { value: '320400' } })
    await flushPromises()
  }
  return { ...page, requests, chooseRegion }
}

const estimate = { totalCost: 138392, devices: [{ deviceName: '立式加工中心', annualCost: 34598 }] }

it('shows what the backend has worked out, unless the person goes back before', async () => {
  const { tap, requests, chooseRegion } = await openFilled({ '/evaluation/maintenance': estimate })
  await tap('快速计算')
  expect(feedback.toast!.text).toBe('表单校验失败')
  expect(requests).toEqual([])

  await chooseRegion()
  await vi.advanceTimersByTimeAsync(1000)
  await tap('快速计算')
  const device = { id: expect.any(Number), deviceTypeId: 302, deviceName: '立式加工中心', serviceLife: 1 }
  expect(requests[0]!.body).toEqual({
    areaName: '江苏省-常州市',
    areaCode: '320400',
    category: 3,
    categoryName: '上市公司',
    devices: [
      {
        ...device,
        placeOfProduction: 2,
        placeOfProductionName: '日本',
        originalValue: '680001',
        number: '4',
      },
    ],
  })
  expect(storage.get(estimateKey)).toEqual(estimate)

  goBack()
  await vi.advanceTimersByTimeAsync(5000)
  expect(isOnForm()).toBe(true)

  // A message leads elsewhere meanwhile.
  await tap('快速计算')
  openPage('feedback')
  await vi.advanceTimersByTimeAsync(5000)
  expect(topPage.value!.path).toMatch(/feedback/)
  goBack()

  await tap('快速计算')
  await vi.advanceTimersByTimeAsync(3000)
  expect(topPage.value!.path).toMatch(/result$/)
})

it.each([
  ['refuses', refusal, '不可以'],
  ['does not answer', new TypeError('offline'), '网络'],
])('stays on the form without figures when the backend %s', async (_, answer, message) => {
  const { tap, chooseRegion } = await openFilled({ '/evaluation/maintenance': answer })
  await chooseRegion()
  await tap('快速计算')
  expect(feedback.toast!.text).toContain(message)
  await vi.advanceTimersByTimeAsync(5000)
  expect(isOnForm()).toBe(true)
  expect(storage.get(estimateKey)).toBeUndefined()
})

it('keeps between 1 and 21 devices', async () => {
  startTestBackend({})
  const { tap, view } = await openTestPage(form, address)
  const count = () => view.findAll('.remove').length
  await tap('删除维保设备1')
  expect([count(), feedback.toast!.text]).toEqual([1, '只剩最后一个维保设备了'])
  for (let added = 0; added < 21; added++) {
    await vi.advanceTimersByTimeAsync(1)
    await tap('添加设备')
  }
  expect([count(), feedback.toast!.text]).toEqual([21, '已达上限，请删除后再添加'])
})

it('makes room for an amount where an empty one has become 0', async () => {
  startTestBackend({})
  const { view } = await openTestPage(form, address)
  const field = view.get<HTMLInputElement>('input[aria-label=设备数量]')
  await field.trigger('blur')
  expect(field.element.value).toBe('0')
  await field.trigger('focus')
  expect(field.element.value).toBe('')

  await field.setValue('.')
  await field.trigger('blur')
  expect(field.element.value).toBe('0')
})
