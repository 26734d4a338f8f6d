import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { refusal, startTestBackend } from '@/common/testBackend'
import { navigateHelper, pageTable } from '@/router'
import { feedback, goBack, navigateTo, pageKey, reLaunch, startPages, topPage } from '@/runtime'
import { useAuthStore } from '@/store/modules/authStore'
import ExecutionEnd from './ExecutionEnd.vue'
import { inspectionFamilies } from './families'

startPages({ pages: pageTable, tabPages: [], guard: () => undefined })
enableAutoUnmount(afterEach)

const [offer, repair, outRepair] = [682, 683, 684]

const rights = (...ids: number[]) => ids.map(id => ({ id, path: '/app/index' }))

/** Ends a check for a user with these permissions, or one whose permissions are not known yet. */
async function end(permissions: number[] | undefined, results: number[], flags = {}, answers = {}) {
  const requests = startTestBackend({ '/repServType': 2, ...answers })
  if (permissions) useAuthStore().setAuthList(Object.fromEntries(permissions.map(id => [id, { id }])))
  reLaunch(navigateHelper.home)
  navigateTo(navigateHelper.executeCheckPro)
  const execution = {
    steps: results.map((resultState, id) => ({
      id,
      resultState,
      getItem: vi.fn().mockResolvedValue({ part: '主轴', annotation: '异响' }),
      submit: vi.fn(),
    })),
    emptyText: '',
    canTransfer: false,
    canOutRepair: true,
    hasCollection: false,
    asksShift: false,
    ...flags,
  }
  const view = mount(ExecutionEnd, {
    props: { family: inspectionFamilies[3], execution, assetId: 7 },
    global: { provide: { [pageKey as symbol]: { page: topPage.value, scroller: () => undefined } } },
  })
  await flushPromises()
  const buttons = () => view.findAll('footer button').filter(button => button.isVisible())
  return {
    view,
    requests,
    labels: () => buttons().map(button => button.text()),
    async tap(label: string) {
      await view
        .findAll('button')
        .find(button => button.text() === label)!
        .trigger('click')
      await flushPromises()
    },
  }
}

it.each([
  [[offer, repair, outRepair], true, ['申请外部维修', '申请内部维修']],
  [[offer, repair, outRepair], false, ['取消', '申请内部维修']],
  [[offer, repair], true, ['取消', '申请内部维修']],
  [[offer, outRepair], true, ['取消', '申请外部维修']],
  [[offer, outRepair], false, ['确定']],
])('with permissions %j and repairs from outside %s offers %j', async (permissions, canOutRepair, labels) => {
  const done = await end(permissions, [0, 1], { canOutRepair })
  expect(done.labels()).toEqual(labels)
  expect(done.view.text()).toContain('有点检项目异常')
})

it('tells that all is well, and leaves', async () => {
  const { view, labels, tap } = await end([offer, repair], [0, 0])
  expect(labels()).toEqual(['确定'])
  expect(view.text()).toContain('当前点检计划项目已全部执行')
  await tap('确定')
  expect(topPage.value!.path).toBe(navigateHelper.home)
})

it.each([[[offer]], [[repair, outRepair]]])('leaves at once with permissions %j', async permissions => {
  await end(permissions, [1])
  expect(topPage.value!.path).toBe(navigateHelper.home)
})

it('tells also somebody without permissions that he could not do all of it', async () => {
  const { view, labels } = await end([], [1, -1])
  expect(view.text()).toContain('其余点检项目不能执行')
  expect(labels()).toEqual(['确定'])
})

it.each([
  ['申请内部维修', navigateHelper.newRepair, { assetId: '7', type: '6', faultDesc: '主轴：异响' }],
  [
    '申请外部维修',
    navigateHelper.quicklyNewRepairByCompany,
    { assetId: '7', type: '13', repServType: '2', faultDesc: '主轴：异响' },
  ],
])('%s opens in place of the page and knows the fault', async (label, path, query) => {
  const { tap } = await end([offer, repair, outRepair], [1])
  await tap(label)
  expect(topPage.value).toMatchObject({ path, query })
  goBack()
  expect(topPage.value!.path).toBe(navigateHelper.home)
})

it('offers the repair again when it could not be opened', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { tap, labels } = await end([offer, outRepair], [1], {}, { '/repServType': refusal })
  await tap('申请外部维修')
  expect(topPage.value!.path).toBe(navigateHelper.executeCheckPro)
  expect(labels()).toContain('申请外部维修')
})

it('asks for the shift first, until it is recorded', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { view, tap, requests } = await end(
    [offer, repair],
    [0],
    { asksShift: true },
    { '/switchRecord': refusal },
  )
  await tap('确定')
  expect(feedback.toast?.text).toBe('请选择开班下班点检结果')
  await tap('开班')
  await tap('确定')
  expect(requests.at(-1)).toEqual({
    line: 'POST /device/api/switchRecord',
    body: { assetId: 7, switchFlag: 1 },
  })
  goBack()
  await flushPromises()
  expect(topPage.value!.path).toBe(navigateHelper.executeCheckPro)
  expect(view.text()).not.toContain('已全部执行')
  await tap('无')
  await tap('确定')
  expect(requests).toHaveLength(1)
  expect(view.text()).toContain('已全部执行')
})

it('lets somebody leave the question about the shift whose answer got lost', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const answers = { '/switchRecord': new TypeError('Failed to fetch') }
  const { view, tap } = await end([offer, repair], [0], { asksShift: true }, answers)
  await tap('下班')
  await tap('确定')
  await vi.waitFor(() => expect(feedback.toast?.text).toContain('网络'))
  await tap('确定')
  expect(feedback.modals.at(-1)).toMatchObject({ title: '可能已经提交成功' })
  feedback.modals.at(-1)!.answer({ confirm: false, value: '' })
  await flushPromises()
  expect(view.text()).not.toContain('已全部执行')
  goBack()
  await flushPromises()
  expect(view.text()).toContain('已全部执行')
})

it('offers the repair of a fault also where nobody can tell what the person may do', async () => {
  const answers = { '/query/list/current': refusal }
  expect((await end(undefined, [1], {}, answers)).labels()).toEqual(['申请外部维修', '申请内部维修'])
  const { labels } = await end(undefined, [1], {}, { '/query/list/current': rights(offer, repair) })
  expect(labels()).toEqual(['取消', '申请内部维修'])
})
