import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { refusal, startTestBackend } from '@/common/testBackend'
import { answerPage, openTestPage } from '@/common/testPage'
import DeviceChoose from '@/components/form/DeviceChoose.vue'
import newInHouse from '@/pages/index/repair/newrepair/new-repair.vue'
import newOutRepair from '@/pages/index/outrepair/newrepair/new-repair.vue'
import repair from '@/pages/repair/index.vue'
import { feedback, goBack, topPage } from '@/runtime'
import { useSentRequest } from './useSentRequest'

const drafts = vi.hoisted(() => new Map<string, string>())
vi.mock('@/platform/drafts', async original => ({
  ...(await original<object>()),
  loadDraft: async (key: string) => drafts.has(key) && JSON.parse(drafts.get(key)!),
  saveDraft: (key: string, value: unknown) => drafts.set(key, JSON.stringify(value)),
  dropDraft: (key: string) => drafts.delete(key),
}))

enableAutoUnmount(afterEach)
afterEach(() => drafts.clear())

it('asks again for the device of a request when it could not be looked up', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const answers: Record<string, unknown> = { '/12': refusal }
  startTestBackend(answers)
  const address = '/pages/index/outrepair/newrepair/new-repair?assetId=12'
  const { view, tap } = await openTestPage(newOutRepair, address)
  answers['/12'] = { id: 3, assetId: 12, deviceName: '立式加工中心', assetNumber: 'LL-004' }
  await tap('加载失败，点击重试')
  expect(view.get('.device-choose').text()).toContain('设备名称：立式加工中心设备编号：LL-004')
})

it('takes the machine that was scanned, also when the one that the person comes from is told only then', async () => {
  const answers = new Map<number, (record: object) => void>()
  const record = (assetId: number) => new Promise(resolve => answers.set(assetId, resolve))
  startTestBackend({ '/12': record(12), '/13': record(13) })
  const address = '/pages/index/outrepair/newrepair/new-repair?assetId=12'
  const { view } = await openTestPage(newOutRepair, address)
  view.getComponent(DeviceChoose).vm.$emit('scanCallback', { type: 'device', id: '4', assetId: '13' })
  for (const [assetId, answer] of answers) {
    answer({ assetId, deviceName: '立式加工中心', assetNumber: `LL-${assetId}` })
    await flushPromises()
  }
  expect(view.get('.device-choose').text()).toContain('LL-13')
})

it('brings back the machine that was chosen while the one that the person comes from was looked up', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const answers: Record<string, unknown> = { '/12': new TypeError('Failed to fetch') }
  startTestBackend(answers)
  const address = '/pages/index/outrepair/newrepair/new-repair?assetId=12'
  const { view, tap } = await openTestPage(newOutRepair, address)
  let answer!: (record: object) => void
  answers['/12'] = new Promise(resolve => (answer = resolve))
  await tap('选择设备')
  answerPage('device', { id: 4, assetId: 13, deviceName: '数控车床', assetNumber: 'LL-13' })
  await flushPromises()
  answer({ assetId: 12, deviceName: '立式加工中心', assetNumber: 'LL-12' })
  await flushPromises()
  await view.get('textarea').setValue('主轴异响')
  view.unmount()
  const again = await openTestPage(newOutRepair, address)
  expect(again.view.get('.device-choose').text()).toContain('LL-13')
})

it('opens no request without the machine that the person comes from, when its answer got lost', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const answers: Record<string, unknown> = { '/12': new TypeError('Failed to fetch'), quickRepairFlag: 1 }
  startTestBackend(answers)
  const { view, tap } = await openTestPage(repair, '/pages/repair/index?repServType=2&assetId=12')
  answers['/12'] = { id: 3, assetId: 12, deviceName: '立式加工中心', assetNumber: 'LL-004' }
  await tap('重新加载')
  expect(view.get('.device-choose').text()).toContain('设备名称：立式加工中心设备编号：LL-004')
})

it('asks nobody to add an address that is on its way or has got lost', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const answers: Record<string, unknown> = { '/destination/query/list': refusal, quickRepairFlag: 1 }
  startTestBackend(answers)
  const { view, tap } = await openTestPage(repair, '/pages/repair/index?repServType=2')
  const card = () => view.get('.address-card').text()
  expect(card()).toBe('加载失败，点击重试')
  await tap('立刻发布')
  expect(feedback.toast?.text).not.toBe('请选择报修地址')
  answers['/destination/query/list'] = [
    { destinationId: 1, name: '江苏省', customName: '澄湖路18号', isDefault: 1 },
  ]
  await tap('加载失败，点击重试')
  expect(card()).toContain('澄湖路18号')
})

it('lets a company name the type of a machine that has no record', async () => {
  startTestBackend({ quickRepairFlag: 1 })
  const { view, tap } = await openTestPage(repair, '/pages/repair/index?repServType=2')
  await tap('点此快速添加')
  answerPage('quicklyDeviceType', { id: 302, dicName: '立式加工中心', ...topPage.value!.query })
  await flushPromises()
  expect(view.get('.device-choose').text()).toContain('设备分类：立式加工中心')
})

it('lets the page below look again when a request arrives after the person has gone back', async () => {
  let showOrder!: ReturnType<typeof useSentRequest>
  const form = {
    setup() {
      showOrder = useSentRequest()
      return () => null
    },
  }
  await openTestPage(form, '/pages/repair/index')
  goBack()
  const below = topPage.value!
  const look = vi.fn()
  below.hooks.show.add(look)
  await showOrder('outRepairDetail', { id: 7 })
  expect(look).toHaveBeenCalledOnce()
  expect(topPage.value).toBe(below)
})

const lost = new TypeError('Failed to fetch')

it.each([
  { name: 'a lost answer', answer: lost, state: 12, page: /new-repair$/ },
  { name: 'a lost answer', answer: lost, state: 11, page: /repairdetail/ },
  { name: 'a refusal', answer: refusal, state: 12, page: /new-repair$/ },
  { name: 'a refusal', answer: refusal, state: 11, page: /repairdetail/ },
])(
  'after $name knows by an order, now $state, whether it was sent again',
  async ({ answer, state, page }) => {
    vi.spyOn(console, 'error').mockImplementation(() => {})
    const refused = { id: 7, state: 12, assetId: 12, deviceName: '立式加工中心', faultDesc: '主轴异响' }
    const requests = startTestBackend({
      '/query/7': refused,
      '/queryInfo/7': { ...refused, state },
      '/update': answer,
    })
    const { tap } = await openTestPage(newInHouse, '/pages/index/repair/newrepair/new-repair?id=7')
    await tap('提交审批')
    await expect.poll(() => requests.at(-1)!.line).toMatch(/queryInfo/)
    await flushPromises()
    expect(topPage.value!.path).toMatch(page)
  },
)
