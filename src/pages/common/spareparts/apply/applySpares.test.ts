import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { navigateHelper } from '@/router'
import ApplySpares from './index.vue'

enableAutoUnmount(afterEach)

it('keeps a chosen spare in sight whose last piece has gone meanwhile', async () => {
  const spare = { id: 1, productName: '滤芯', productModel: 'A1', stockNum: 5 }
  const answers = { '/query/page': { records: [spare], current: 1, pages: 1 } }
  startTestBackend(answers)
  const { view, tap } = await openTestPage(ApplySpares, `${navigateHelper.applyParts}?id=7&assetId=3&type=6`)
  await vi.waitFor(() => expect(view.text()).toContain('滤芯'))
  await tap('增加')
  spare.stockNum = 0
  await tap('提交')
  await vi.waitFor(() => expect(view.get('.source').text()).toContain('库存：0'))
})
