import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import type { StockRecord } from '@/common/api'
import { refusal, startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { useLoginStore } from '@/store/modules/loginStore'
import stockInDetail from '../stock-in/detail.vue'
import stockInScan from '../stock-in/scan.vue'
import { useScannedLines } from './useScannedLines'

enableAutoUnmount(afterEach)
afterEach(() => void vi.useRealTimers())

const line = (recordId: number, productCode: string, fields: Partial<StockRecord> = {}): StockRecord => ({
  recordId,
  productCode,
  productId: productCode,
  productName: `备件${recordId}`,
  num: 1,
  state: 0,
  ...fields,
})

function scanned(...args: Parameters<typeof useScannedLines>) {
  let result!: ReturnType<typeof useScannedLines>
  mount({
    setup() {
      result = useScannedLines(...args)
      return () => null
    },
  })
  return result
}

it('finds the line that each code stands for, also among lines of one spare', async () => {
  const requests = startTestBackend({
    // The codes of pieces begin with their spare's.
    get '/query/queryByProIdCode'() {
      const query = new URLSearchParams(requests.at(-1)!.line.split('?')[1])
      return query.get('code')!.startsWith(query.get('productId')!) ? {} : refusal
    },
  })
  const lines = ref([
    line(1, 'A'),
    line(2, 'A'),
    line(3, 'P', { isPrint: 1, num: 2 }),
    line(4, 'Q', { isPrint: 1 }),
  ])
  const { check, open, results } = scanned('out', lines, false)
  const verdicts: [code: string, accepted: boolean, text: string][] = [
    ['A', true, '备件1 ×1'],
    ['A', true, '备件2 ×1'],
    ['A', false, '有重复的备件码'],
    ['Q', false, '已打印物料码，需扫物料码出库'],
    ['Q1', true, '备件4 1/1'],
    ['P1', true, '备件3 1/2'],
    ['P1', false, '有重复的物料码'],
    ['Z1', false, refusal.mesg],
    ['P2', true, '备件3 2/2'],
  ]
  for (const [code, accepted, text] of verdicts)
    expect([code, await check(code)]).toMatchObject([code, { accepted, text }])
  expect(open.value).toEqual([])
  expect(results().map(({ recordId, materialCode }) => [recordId, materialCode])).toEqual([
    [1, undefined],
    [2, undefined],
    [3, ['P1', 'P2']],
    [4, ['Q1']],
  ])
})

it('counts a piece once whose code is typed while it is being checked', async () => {
  startTestBackend({})
  const counted = line(1, 'P', { isPrint: 1, num: 2 })
  const { check, codesOf } = scanned('out', ref([counted]), false)
  const verdicts = await Promise.all([check('P1'), check('P1')])
  expect(verdicts.map(({ accepted }) => accepted)).toEqual([true, false])
  expect(codesOf(counted)).toEqual(['P1'])
})

it('has a line compared once more that somebody has changed since', async () => {
  startTestBackend({})
  const lines = ref([line(1, 'A'), line(2, 'B')])
  const { check, open } = scanned('in', lines, false)
  for (const code of ['A', 'B']) await check(code)
  lines.value = [line(1, 'A', { num: 3 }), line(2, 'B'), line(3, 'C')]
  expect(open.value.map(({ recordId }) => recordId)).toEqual([1, 3])
})

it('needs a place for each new kind of spare, even where known ones come in unseen', () => {
  const [known, one, other] = [line(1, 'A'), line(2, '', { state: 1 }), line(3, '', { state: 1 })]
  const { open, place } = scanned('in', ref([known, one, other]), true)
  expect(open.value).toEqual([one, other])
  place(one, { locationId: 5, locationName: 'A区-1号货架' })
  expect(open.value).toEqual([other])
})

it('carries a document out once, with all its lines, when the answer gets lost', async () => {
  vi.useFakeTimers()
  const requests = startTestBackend({
    '/stockRecord/query/page': { records: Array.from({ length: 12 }, (_, index) => line(index, `${index}`)) },
    '/stockIn/submitIn': new TypeError('Failed to fetch'),
    get '/stockIn/query/detail'() {
      return { state: requests.some(({ line }) => line.endsWith('/submitIn')) ? 14 : 13 }
    },
  })
  const { tap, isOpen } = await openTestPage(
    stockInScan,
    '/pages/admin/spare/stock-in/scan?stockId=7&warehouseId=1&scanState=1',
  )
  await tap('确认提交')
  await tap('确定')
  await vi.advanceTimersByTimeAsync(3000)
  expect(isOpen()).toBe(false)
  const sent = requests.filter(({ line }) => line.endsWith('/submitIn'))
  expect(sent).toHaveLength(1)
  expect((sent[0]!.body as { submitInFormList: object[] }).submitInFormList).toHaveLength(12)
})

it('says when a colleague has carried the document out meanwhile', async () => {
  let state = 13
  startTestBackend({
    '/stockRecord/query/page': { records: [line(1, 'A')] },
    '/stockIn/submitIn': refusal,
    get '/stockIn/query/detail'() {
      return { state }
    },
  })
  const { view, tap } = await openTestPage(
    stockInScan,
    '/pages/admin/spare/stock-in/scan?stockId=8&warehouseId=1&scanState=1',
  )
  expect(view.text()).toContain('备件1')
  state = 14
  await tap('确认提交')
  await tap('确定')
  await vi.waitFor(() => expect(view.text()).toContain('该单据已入库'))
  expect(view.text()).not.toContain('确认提交')
})

it.each([
  ['&scanState=0', '扫码入库', '备件码'],
  ['&scanState=', '扫码入库', '备件码'],
  ['&scanState=1', '入库', '已确认'],
  // The card in a list doesn't say what the warehouse asks for.
  ['', '入库', '备件码'],
])('asks for a look at known spares with "%s"', async (scanState, title, caption) => {
  startTestBackend({
    '/stockRecord/query/page': { records: [line(1, 'A')] },
    '/stockIn/query/detail': { state: 13 },
  })
  const { view } = await openTestPage(
    stockInScan,
    `/pages/admin/spare/stock-in/scan?stockId=9&warehouseId=1${scanState}`,
  )
  expect(view.findAll('.title-bar .title').at(-1)!.text()).toBe(title)
  await vi.waitFor(() => expect(view.get('.state').text()).toBe(caption))
})

it('sends a decision with all that its form holds, were it empty', async () => {
  const step = { name: '程若溪', executed: true, taskId: 't1', approvedUsers: '9003', taskInstances: [] }
  const requests = startTestBackend({
    '/stockRecord/query/page': { records: [] },
    '/stockIn/query/detail': {
      state: 11,
      auditVersion: 2,
      auditInfo: { approveStatus: 200, auditVOS: [step] },
    },
  })
  useLoginStore().setLoginInfo({ userInfo: { userId: 9003 } })
  const { view, tap } = await openTestPage(stockInDetail, '/pages/admin/spare/stock-in/detail?id=7')
  await vi.waitFor(() => expect(view.text()).toContain('同意'))
  await tap('同意')
  const sent = requests.find(({ line }) => line.endsWith('/stockRecord/audit'))
  expect(sent?.body).toEqual({
    id: 7,
    taskId: 't1',
    approveStatus: 400,
    remark: '',
    defaultUserList: [],
    copyUserList: [],
    files: [],
    state: 0,
  })
})
