import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { navigateHelper } from '@/router'
import { feedback } from '@/runtime'
import { isIgnoringTaps } from '@/runtime/ignoreTaps'
import ApplySpares from './index.vue'

enableAutoUnmount(afterEach)

it('keeps a chosen spare in sight whose last piece has gone meanwhile, and asks for none', async () => {
  const spare = { id: 1, productName: '滤芯', productModel: 'A1', stockNum: 5 }
  const answers = { '/query/page': { records: [spare], current: 1, pages: 1 } }
  const requests = startTestBackend(answers)
  const sent = () => requests.find(({ line }) => line.includes('/applyProduct'))?.body
  const { view, tap } = await openTestPage(ApplySpares, `${navigateHelper.applyParts}?id=7&assetId=3&type=6`)
  await vi.waitFor(() => expect(view.text()).toContain('滤芯'))
  await tap('增加')
  spare.stockNum = 0
  await tap('提交')
  await vi.waitFor(() => expect(view.get('.source').text()).toContain('库存：0'))

  await tap('确认')
  await vi.waitFor(() => expect(feedback.toast?.text).toBe('滤芯 A1 已无库存'))
  expect(sent()).toBeUndefined()
  spare.stockNum = 2
  await tap('确认')
  await vi.waitFor(() => expect(sent()).toMatchObject({ products: [{ id: 1, stockOutNum: 1 }] }))
})

it('takes away one spare with a double tap, and not the next one as well', async () => {
  const records = [1, 2].map(id => ({ id, productName: `滤芯${id}`, stockNum: 5 }))
  startTestBackend({ '/query/page': { records, current: 1, pages: 1 } })
  const { view, tap } = await openTestPage(ApplySpares, `${navigateHelper.applyParts}?id=8&assetId=3&type=6`)
  await vi.waitFor(() => expect(view.text()).toContain('滤芯2'))
  for (const plus of view.findAll('[aria-label=增加]')) await plus.trigger('click')
  await tap('提交')
  await vi.waitFor(() => expect(isIgnoringTaps.value).toBe(false))
  await view.get('.source [aria-label=减少]').trigger('click')
  expect(view.findAll('.source [aria-label=减少]')).toHaveLength(1)
  expect(isIgnoringTaps.value).toBe(true)
})
