import { enableAutoUnmount, flushPromises, type VueWrapper } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import OssUploader from '@/components/media/OssUploader.vue'
import { feedback } from '@/runtime'
import stockInScan from '../stock-in/scan.vue'
import recycle from '../stock-out/recycle.vue'

enableAutoUnmount(afterEach)

/** Shelves of different areas have the same name. */
const area = (locationId: number, locationName: string) => ({
  locationId,
  locationName,
  children: [{ locationId: locationId + 1, locationName: '1号货架' }],
})

async function describePart(view: VueWrapper) {
  await view.get('[aria-label=备件名称]').setValue('旧主轴隔套')
  await view.get('[aria-label=数量]').setValue('2')
  view.getComponent(OssUploader).vm.$emit('finished', [{ type: 0, url: 'https://files.test/1.jpg' }])
  await flushPromises()
}

it.each([
  {
    page: recycle,
    address: 'stock-out/recycle?warehouseId=1',
    fill: describePart,
    buttons: ['请选择存放位置', '1号货架', '提交'],
    list: 'recordFromList',
    name: '1号货架',
  },
  {
    page: stockInScan,
    address: 'stock-in/scan?stockId=7&warehouseId=1&scanState=1',
    fill: flushPromises,
    buttons: ['新类入库', '已确认', '确认提交'],
    list: 'submitInFormList',
    name: 'B区-1号货架',
  },
])('sends from $address a shelf as $name', async ({ page, address, fill, buttons, list, name }) => {
  const requests = startTestBackend({
    '/stockRecord/query/page': { records: [{ recordId: 1, productName: '隔套', num: 1, state: 1 }] },
    '/stockIn/query/detail': { state: 13 },
    '/location/nameTree': [area(10, 'A区'), area(20, 'B区')],
  })
  const { view, tap } = await openTestPage(page, `/pages/admin/spare/${address}`)
  await fill(view)
  const [choose, chooseAgain, submit] = buttons
  await tap(choose!)
  // Into the second area, and onto its shelf.
  for (const _ of [1, 2]) await view.findAll('.tree .node').at(-1)!.trigger('click')
  await tap('确定')
  await tap(chooseAgain!)
  expect(view.get('.tree footer').text()).toContain('B区-1号货架')
  await tap('确定')
  await tap(submit!)
  feedback.modals.at(-1)!.answer({ confirm: true, value: '' })
  await vi.waitFor(() =>
    expect(requests.find(({ line }) => line.startsWith('POST'))?.body).toMatchObject({
      [list]: [{ locationId: 21, locationName: name }],
    }),
  )
})
