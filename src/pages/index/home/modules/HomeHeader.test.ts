import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, expect, it } from 'vitest'
import { h } from 'vue'
import { refusal, startTestBackend } from '@/common/testBackend'
import { openTestPage, settle } from '@/common/testPage'
import { storage } from '@/platform/storage'
import { navigateHelper } from '@/router'
import { navigateTo, topPage } from '@/runtime'
import { useAuthStore } from '@/store/modules/authStore'
import HomeHeader from './HomeHeader.vue'

enableAutoUnmount(afterEach)

it.each([1, 2])('asks once for what a manufacturer has, known as one or not (%i)', async known => {
  storage.set('user.companyType', known)
  const requests = startTestBackend({ 'user/query/curUser': { companyType: 2 }, devicesCount: {} })
  await openTestPage(() => h(HomeHeader, { isReady: true }), navigateHelper.home)
  expect(requests.filter(({ line }) => line.includes('/manufacturerAsset/'))).toHaveLength(1)
})

it('opens no repair request for somebody who has gone on before his rights were known', async () => {
  let answer!: (rights: object[]) => void
  startTestBackend({
    '/menuResource/query/list/current': new Promise(resolve => (answer = resolve)),
    '/query/list': refusal,
  })
  useAuthStore().setHomePermission({ outRepair: { boardItemCode: 'outRepair' } })
  const { tap } = await openTestPage(() => h(HomeHeader, { isReady: true }), navigateHelper.home)
  await tap('外部报修')
  navigateTo(navigateHelper.message)
  answer([{ id: 642, path: '/app/index' }])
  await settle()
  expect(topPage.value!.path).toBe(navigateHelper.message)
})
