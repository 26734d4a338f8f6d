import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, expect, it } from 'vitest'
import { h } from 'vue'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { storage } from '@/platform/storage'
import { navigateHelper } from '@/router'
import HomeHeader from './HomeHeader.vue'

enableAutoUnmount(afterEach)

it.each([1, 2])('asks once for what a manufacturer has, known as one or not (%i)', async known => {
  storage.set('user.companyType', known)
  const requests = startTestBackend({ 'user/query/curUser': { companyType: 2 }, devicesCount: {} })
  await openTestPage(() => h(HomeHeader, { isReady: true }), navigateHelper.home)
  expect(requests.filter(({ line }) => line.includes('/manufacturerAsset/'))).toHaveLength(1)
})
