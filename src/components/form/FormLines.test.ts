import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import applyForSpares from '@/pages/user/spare-part-purchase/apply/index.vue'
import { navigateHelper } from '@/router'

enableAutoUnmount(afterEach)

it('shows a fault in the last of many lines, however far away, and sends nothing until it is right', async () => {
  const shown = vi.spyOn(Element.prototype, 'scrollIntoView')
  const products = Array.from({ length: 40 }, (_, id) => ({
    id,
    productName: '深沟球轴承',
    productModel: id < 39 ? '6205' : '',
    stockNum: 1,
  }))
  const requests = startTestBackend({
    '/purchase/query/detail/7': { organId: 3, organName: '机修班', products },
  })
  const sent = () => requests.filter(({ line }) => line.startsWith('POST')).map(({ body }) => body)
  const { view, tap } = await openTestPage(
    applyForSpares,
    `${navigateHelper.applySparePurchase}?id=7&purchaseId=8`,
  )
  // A fault is looked for in the document.
  document.body.append(view.element)
  // Nobody has scrolled down.
  expect(view.findAll('.pub-form').length).toBeLessThan(products.length)
  await tap('提交')
  await vi.waitFor(() => expect(shown).toHaveBeenCalled())
  const [fault] = shown.mock.contexts as Element[]
  expect(fault!.closest('.pub-form')!.textContent).toContain('备件40')
  expect(sent()).toEqual([])

  await view.findAll('[placeholder=请填写规格型号]').at(-1)!.setValue('6308')
  await tap('提交')
  await vi.waitFor(() => expect(sent()).toHaveLength(1))
  expect(sent()[0]).toMatchObject({
    products: products.map(({ id }) => ({ id, productModel: id < 39 ? '6205' : '6308' })),
  })
})
