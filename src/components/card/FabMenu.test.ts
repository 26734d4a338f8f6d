import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { refusal, startTestBackend } from '@/common/testBackend'
import { navigateHelper, pageTable } from '@/router'
import { reLaunch, startPages, topPage } from '@/runtime'
import { useAuthStore } from '@/store/modules/authStore'
import FabMenu from './FabMenu.vue'

async function show(modules: unknown, permissions: Record<string, { id: number }> = {}) {
  startTestBackend({ '/query/list': modules, '/repServType': 2 })
  useAuthStore().setAuthList(permissions)
  const menu = mount(FabMenu, { props: { assetId: 88 } })
  await flushPromises()
  const button = menu.find('.menu')
  if (button.exists()) await button.trigger('click')
  return menu
}

const offers = (menu: Awaited<ReturnType<typeof show>>) =>
  menu.findAll('[role=menuitem]').map(action => action.text())

it.each([
  ['a company without own repairs', [{ resourceId: 5 }], { 642: { id: 642 } }, []],
  ['a user who may order no outside repair', [{ resourceId: 97 }], {}, ['内部维修']],
  ['a user who may', [{ resourceId: 97 }], { 642: { id: 642 } }, ['内部维修', '委外维修']],
  ['a company that could not be asked', refusal, {}, ['内部维修']],
])('offers %s what they may order', async (_, modules, permissions, offered) => {
  expect(offers(await show(modules, permissions))).toEqual(offered)
})

it('starts both kinds of order for the device', async () => {
  startPages({ pages: pageTable, tabPages: [], guard: () => undefined })
  reLaunch(navigateHelper.setting)
  const menu = await show([{ resourceId: 97 }], { 642: { id: 642 } })
  await menu.get('[role=menuitem]').trigger('click')
  expect(topPage.value!.url).toBe(`${navigateHelper.newRepair}?type=6&assetId=88`)
  await menu.get('.menu').trigger('click')
  await menu.get('[role=menuitem]:last-child').trigger('click')
  await flushPromises()
  const { quicklyNewRepairByCompany } = navigateHelper
  expect(topPage.value!.url).toBe(`${quicklyNewRepairByCompany}?type=13&assetId=88&repServType=2`)
})
