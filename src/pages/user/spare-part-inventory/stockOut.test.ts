import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { navigateHelper } from '@/router'
import stockOut from './stock-out.vue'

enableAutoUnmount(afterEach)

it('leaves it to the person what goes out when others have taken some of it', async () => {
  const spare = { productId: 1, productCode: 'BJ1', productName: '轴承', productModel: '6205', stockNum: 3 }
  startTestBackend({
    '/tree/houses': [{ warehouseId: 5, warehouseName: '中心库' }],
    '/company/page': { records: [spare], current: 1, pages: 1 },
  })
  const { view, tap } = await openTestPage(stockOut, navigateHelper.spareStockOut)
  await vi.waitFor(() => expect(view.text()).toContain('轴承'))
  for (const _ of [1, 2]) await tap('增加')
  await tap('去领用')
  const line = () => view.get('.bottom-sheet .goods-line')
  await line().get('.name').trigger('click')

  spare.stockNum = 1
  await tap('已选')
  await vi.waitFor(() => expect(line().text()).toContain('库存：1'))
  expect(line().get<HTMLInputElement>('[type=checkbox]').element.checked).toBe(false)
  expect(line().get<HTMLInputElement>('.van-stepper__input').element.value).toBe('2')
})
