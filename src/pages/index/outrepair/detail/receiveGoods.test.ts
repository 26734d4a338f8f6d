import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { navigateHelper } from '@/router'
import receiveGoods from './receive-goods.vue'

enableAutoUnmount(afterEach)

it('lets nobody take spares again as long as it is not known whether he has them', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const lost = new TypeError('Failed to fetch')
  const records = [{ purchaseId: 5, purchaseNum: 'CG5', products: [{ productName: '主轴皮带' }] }]
  const answers: Record<string, unknown> = {
    '/purchase/query/page': { records, current: 1, pages: 1 },
    '/consume/purchaseIds': lost,
  }
  const requests = startTestBackend(answers)
  const { view, tap } = await openTestPage(receiveGoods, `${navigateHelper.receiveParts}?id=8010`)
  answers['/purchase/query/page'] = lost
  await tap('提交申请')
  expect(requests.filter(({ line }) => line.includes('/consume/'))).toHaveLength(1)
  expect(view.text()).not.toContain('提交申请')

  answers['/purchase/query/page'] = { records: [], current: 1, pages: 1 }
  await tap('重新加载')
  expect(view.text()).toContain('暂无待领取的备件')
})
