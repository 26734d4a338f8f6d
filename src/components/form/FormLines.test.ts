import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import applyForSpares from '@/pages/user/spare-part-purchase/apply/index.vue'
import * as drafts from '@/platform/drafts'
import { navigateHelper } from '@/router'
import { feedback } from '@/runtime'

vi.mock('@/platform/camera', async original => ({
  ...(await original<object>()),
  pickMedia: async () => [new File(['x'], 'a.png', { type: 'image/png' })],
  compressPicture: async (file: File) => file,
}))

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

it('takes a line away with the picture that is on its way: neither the next one nor a draft gets it', async () => {
  const saveDraft = vi.spyOn(drafts, 'saveDraft')
  startTestBackend({ '/getToken': new Promise(() => {}) })
  const { view, tap } = await openTestPage(applyForSpares, navigateHelper.applySparePurchase)
  await view.get('[placeholder=请输入名称]').setValue('轴承')
  await view.get('[placeholder=请输入规格型号]').setValue('6205')
  await tap('增加备件')
  await view.findAll('.add').at(-1)!.trigger('click')
  feedback.sheets[0]!.answer(1)
  await vi.waitFor(() => expect(view.findAll('.tile')).toHaveLength(1))
  await tap('删除备件2')
  await tap('增加备件')
  expect(view.text()).toContain('备件2')
  expect(view.findAll('.tile')).toEqual([])
  view.unmount()
  expect(JSON.stringify(saveDraft.mock.lastCall)).not.toContain('blob:')
})
