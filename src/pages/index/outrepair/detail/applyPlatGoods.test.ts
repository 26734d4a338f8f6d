import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { bus } from '@/common/bus'
import { billTypeEnu } from '@/common/constant'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { typeKeys } from '@/common/testTyping'
import { navigateHelper } from '@/router'
import { topPage } from '@/runtime'
import applyPlatGoods from './apply-plat-goods.vue'

enableAutoUnmount(afterEach)
afterEach(() => void vi.useRealTimers())

it('offers what is in stock once the spare is written down, and asks for no purchase of what was taken', async () => {
  vi.useFakeTimers()
  const found = { productId: 1, productName: '深沟球轴承', warehouseId: 31 }
  startTestBackend({ '/product/query/pageBy': { records: [found], current: 1, pages: 1 } })
  const { view, tap } = await openTestPage(applyPlatGoods, `${navigateHelper.applyPlatParts}?id=8009`)
  // Only what stands in the document tells it of letters.
  document.body.append(view.element)
  await vi.advanceTimersByTimeAsync(1000)

  const [name, model] = ['请输入名称', '请输入规格型号'].map(hint => view.get(`[placeholder=${hint}]`))
  const isOffered = () => view.text().includes('为您匹配到以下备件')
  await typeKeys(name!, '轴承')
  for (const key of '6205-2RS') {
    await vi.advanceTimersByTimeAsync(800)
    await typeKeys(model!, key)
    expect(isOffered()).toBe(false)
  }
  await vi.advanceTimersByTimeAsync(2000)
  expect(isOffered()).toBe(true)

  await tap('去领用')
  expect(topPage.value!.query).toMatchObject({ repairOrderId: '8009', warehouseId: '31' })
  const arrive = async () => {
    bus.emit('changed', { type: billTypeEnu.warehouse_out })
    await vi.advanceTimersByTimeAsync(0)
  }
  const field = () => view.get<HTMLInputElement>('[placeholder=请输入名称]')
  // He has come back before the answer, and asks for something else in the same line.
  await typeKeys(field(), '座')
  await arrive()
  expect(field().element.value).toBe('轴承座')
  await typeKeys(field(), '⌫')
  await arrive()
  expect(field().element.value).toBe('')

  // The line has gone: the next one is no stand-in for it.
  await typeKeys(field(), '轴承')
  await arrive()
  expect(field().element.value).toBe('轴承')
})
