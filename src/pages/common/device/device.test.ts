import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { lastQuery, startTestBackend } from '@/common/testBackend'
import { feedback } from '@/runtime'
import { openTestPage, settle } from '@/common/testPage'
import device from './device.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const lathe = { id: 3, assetId: 5, deviceName: '数控车床', assetNumber: 'LL-3', deviceTypeId: 9, state: 13 }
const unknown = { id: 4, deviceName: '冲床', assetNumber: 'LL-4' }

async function open(query: string) {
  const requests = startTestBackend({ '/query/page': { records: [lathe, unknown], current: 1, pages: 1 } })
  const take = vi.fn()
  const picker = await openTestPage(device, `/pages/common/device/device?${query}`, { device: take })
  const choose = async (name: string) => {
    await picker.view
      .findAll('.device-card')
      .find(card => card.text().includes(name))!
      .trigger('click')
    await settle()
  }
  return { ...picker, take, choose, asked: () => lastQuery(requests) }
}

it('offers the devices in use, and only those that outsiders repair unless all are asked for', async () => {
  const order = { xfields: 'device_name,da.created_time', xorders: 'desc,desc' }
  const inUse = { state: '13', current: '1', size: '10', searchName: '', ...order }
  expect((await open('showALLDevice=true')).asked()).toEqual(inUse)
  const { view, asked } = await open('type=callback')
  expect(asked()).toEqual({ ...inUse, repairEnable: '1' })
  await view.get('input').setValue('车床 ')
  await settle()
  expect(asked()).toMatchObject({ searchName: '车床', current: '1' })
})

it('answers the chosen device, once, and none that the orders could not name', async () => {
  const { choose, take, isOpen } = await open('')
  await choose('冲床')
  expect([feedback.toast?.text, isOpen(), take.mock.calls]).toEqual(['设备选择失败', true, []])
  await choose('数控车床')
  expect(isOpen()).toBe(false)
  const { state: _, ...choice } = lathe
  expect(take.mock.calls).toEqual([[choice]])
})
