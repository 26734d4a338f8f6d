import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, reactive } from 'vue'
import { background, quiet, type Header } from '@/common/api'
import { pageKey, patience, runHooks, type PageContext } from '@/runtime'
import { stack } from '@/runtime/openPages'
import { isIgnoringTaps } from '@/runtime/ignoreTaps'
import { useFilters } from './useFilters'
import { usePagedList, type PagedListState, type RecordPage } from './usePagedList'

interface Row {
  id: number
}

type Question = {
  state: number
  size: number
  current: number
  header: Header
  answer: (page: RecordPage<Row> | null) => void
  fail: () => void
}

const settle = () => vi.advanceTimersByTimeAsync(0)
const rows = (...ids: number[]) => ids.map(id => ({ id }))
const range = (first: number, last: number) =>
  rows(...Array.from({ length: last - first + 1 }, (_, index) => first + index))

/** A list whose requests the test answers itself. */
function open(
  options: { checkParam?: () => unknown; isShowEmpty?: boolean } = {},
  makeFilters = () => reactive({ state: 1 }),
  kept: Record<string, unknown> = {},
) {
  const questions: Question[] = []
  const hooks = { show: new Set(), hide: new Set(), reachBottom: new Set() }
  const page = {
    page: { kept, hooks, entry: {} },
    scroller: () => undefined,
    scrollTo: vi.fn(),
  } as unknown as PageContext
  let list!: PagedListState<Row>
  let filters!: { state: number }
  const Host = defineComponent({
    setup() {
      filters = makeFilters()
      list = usePagedList({
        searchParams: filters,
        httpRequestApi: (params: { state: number; size: number; current: number }, header) =>
          new Promise<RecordPage<Row> | null>((answer, reject) =>
            questions.push({ ...params, header, answer, fail: () => reject(new Error('offline')) }),
          ),
        ...options,
      })
      return () => null
    },
  })
  stack.value = [page.page]
  mount(Host, { global: { provide: { [pageKey as symbol]: page } } })
  vi.advanceTimersByTime(0)
  const ids = () => list.dataList.map(row => row.id)
  const leave = () => runHooks(page.page, 'hide')
  const comeBack = () => runHooks(page.page, 'show')
  return { list, filters, questions, ids, leave, comeBack }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
})
afterEach(() => void vi.useRealTimers())

test('loads page after page until the last one', async () => {
  const { list, questions, ids } = open()
  expect(questions).toMatchObject([{ state: 1, size: 10, current: 1 }])
  list.upCallback()
  expect(questions).toHaveLength(1)

  questions[0]!.answer({ records: rows(1, 2), current: 1, pages: 2 })
  await settle()
  list.upCallback()
  questions[1]!.answer({ records: rows(3), current: 2, pages: 2 })
  await settle()
  list.upCallback()
  expect(questions.map(question => question.current)).toEqual([1, 2])
  expect(ids()).toEqual([1, 2, 3])
  expect(list.isLastPage).toBe(true)
})

test('the same words ask again when they are confirmed again', async () => {
  let confirm = () => {}
  const { questions } = open({}, () => {
    const filters = useFilters({ state: 1 })
    confirm = filters.confirm
    return { ...filters.applied }
  })
  questions[0]!.answer({ records: rows(1), current: 1, pages: 1 })
  confirm()
  await vi.advanceTimersByTimeAsync(300)
  expect(questions).toMatchObject([{ state: 1 }, { state: 1 }])
})

test('filters changed twice within 300 ms make one request, and earlier answers are dropped', async () => {
  const { filters, questions, ids } = open()
  filters.state = 2
  await settle()
  vi.advanceTimersByTime(200)
  filters.state = 3
  await settle()
  vi.advanceTimersByTime(299)
  expect(questions).toHaveLength(1)
  vi.advanceTimersByTime(1)
  expect(questions).toMatchObject([{ state: 1 }, { state: 3, current: 1 }])

  questions[1]!.answer({ records: rows(3), current: 1, pages: 1 })
  await settle()
  questions[0]!.answer({ records: rows(1), current: 1, pages: 1 })
  await settle()
  expect(ids()).toEqual([3])
})

test('an answer that arrives while a reload waits is dropped as well', async () => {
  const { list, questions, ids } = open()
  list.downCallback()
  questions[0]!.answer({ records: rows(1), current: 1, pages: 1 })
  await settle()
  expect(ids()).toEqual([])
  expect(list.phase).toBe('loading')
})

test('a failed page is asked for again, not skipped', async () => {
  const { list, questions, ids } = open()
  questions[0]!.fail()
  await settle()
  expect(list.phase).toBe('failed')
  list.upCallback()
  questions[1]!.answer({ records: rows(1), current: 1, pages: 3 })
  await settle()
  list.upCallback()
  questions[2]!.fail()
  await settle()
  list.upCallback()
  expect(questions.map(question => question.current)).toEqual([1, 1, 2, 2])
  expect(ids()).toEqual([1])
})

test('pulling down keeps the records until new ones are there, also when it fails', async () => {
  const { list, questions, ids, comeBack } = open()
  questions[0]!.answer({ records: rows(1, 2), current: 1, pages: 1 })
  await settle()
  list.refresh()
  expect(ids()).toEqual([1, 2])
  questions[1]!.fail()
  await settle()
  expect(list).toMatchObject({ phase: 'loaded', isRefreshing: false })
  expect(ids()).toEqual([1, 2])

  list.refresh()
  questions[2]!.answer({ records: null, current: 1, pages: 0 })
  await settle()
  expect(list).toMatchObject({ phase: 'loaded', isRefreshing: false, dataList: [] })

  // The page counts as coming up then, and the list has asked already.
  await vi.advanceTimersByTimeAsync(360_000)
  list.refresh()
  comeBack()
  expect(questions).toHaveLength(4)
})

test('pulling down replaces the records, also where they come from a later page', async () => {
  const { list, questions, ids } = open()
  questions[0]!.answer({ records: rows(1), current: 2, pages: 2 })
  await settle()
  list.refresh()
  questions[1]!.answer({ records: rows(1), current: 2, pages: 2 })
  await settle()
  expect(ids()).toEqual([1])
})

test('a record that is taken out leaves no gap before the next page', async () => {
  const { list, questions, ids } = open()
  questions[0]!.answer({ records: rows(1, 2), current: 1, pages: 3 })
  await settle()
  list.upCallback()
  questions[1]!.answer({ records: rows(3, 4), current: 2, pages: 3 })
  await settle()
  list.remove(row => row.id === 1)
  expect(ids()).toEqual([2, 3, 4])

  list.upCallback()
  questions[2]!.answer({ records: rows(4, 5), current: 2, pages: 3 })
  await settle()
  list.upCallback()
  expect(questions.map(question => question.current)).toEqual([1, 2, 2, 3])
  expect(ids()).toEqual([2, 3, 4, 5])
})

test('after a reload as many pages come at once as had been there', async () => {
  const { list, questions, ids } = open({}, undefined, { reached: 3 })
  expect(questions).toMatchObject([{ size: 30, current: 1 }])
  questions[0]!.fail()
  await settle()
  list.upCallback()
  questions[1]!.answer({ records: range(1, 30), current: 1, pages: 2 })
  await settle()
  list.upCallback()
  expect(questions.slice(1)).toMatchObject([
    { size: 30, current: 1 },
    { size: 10, current: 4 },
  ])
  expect(ids()).toHaveLength(30)
})

test('an empty page in the middle is passed over', async () => {
  const { list, questions, ids } = open()
  questions[0]!.answer({ records: [], current: 1, pages: 3 })
  await settle()
  expect(list.phase).toBe('loading')
  questions[1]!.answer({ records: rows(1), current: 2, pages: 3 })
  await settle()
  expect(questions).toHaveLength(2)
  expect(list).toMatchObject({ phase: 'loaded', isLastPage: false })
  list.upCallback()
  questions[2]!.answer({ records: [], current: 3, pages: 3 })
  await settle()
  expect(list).toMatchObject({ phase: 'loaded', isLastPage: true })
  expect(ids()).toEqual([1])
})

test('a record that slips to the next page stands once, also after a tap has changed it', async () => {
  const { list, questions, ids } = open()
  questions[0]!.answer({ records: rows(1, 2), current: 1, pages: 3 })
  await settle()
  Object.assign(list.dataList[1]!, { isRead: true })
  list.upCallback()
  questions[1]!.answer({ records: rows(2, 3), current: 2, pages: 3 })
  await settle()
  expect(ids()).toEqual([1, 2, 3])
})

test('records that stay on screen when the backend has let them go hide none behind them', async () => {
  const { list, questions, ids } = open()
  questions[0]!.answer({ records: range(1, 10), current: 1, pages: 4 })
  await settle()
  list.upCallback()
  questions[1]!.answer({ records: range(11, 20), current: 2, pages: 4 })
  await settle()
  for (let count = 0; count < 12; count++) list.countGone()
  list.upCallback()
  questions[2]!.answer({ records: range(13, 22), current: 1, pages: 3 })
  await settle()
  list.upCallback()
  expect(questions.map(question => question.current)).toEqual([1, 2, 1, 2])
  expect(ids()).toEqual(range(1, 22).map(({ id }) => id))
})

test('what is there is loaded afresh at once, and stays as it was when that fails', async () => {
  const { list, questions, ids } = open()
  const answer = async (question: number, records: Row[], pages: number) => {
    questions[question]!.answer({ records, current: questions[question]!.current, pages })
    await settle()
  }
  await answer(0, range(0, 9), 4)
  list.upCallback()
  await answer(1, range(10, 19), 4)

  list.renew()
  questions[2]!.fail()
  await settle()
  expect(list.phase).toBe('loaded')
  expect(ids()).toHaveLength(20)

  list.renew()
  expect(questions[3]).toMatchObject({ size: 20, current: 1 })
  await answer(3, range(100, 119), 2)
  expect(ids()).toHaveLength(20)
  list.remove(row => row.id === 103)
  list.upCallback()
  await answer(4, range(111, 120), 4)
  list.upCallback()
  expect(questions.slice(4)).toMatchObject([
    { size: 10, current: 2 },
    { size: 10, current: 3 },
  ])
  expect(ids()).toEqual([...range(100, 102), ...range(104, 120)].map(({ id }) => id))
})

test('what got lost under another page is made up for, and nothing was said there', async () => {
  const { list, questions } = open()
  questions[0]!.answer({ records: range(1, 10), current: 1, pages: 2 })
  await settle()
  const pages = stack.value
  stack.value = [...pages, { ...pages[0]! }]
  list.renew()
  questions[1]!.fail()
  await settle()
  stack.value = pages
  list.upCallback()
  questions[2]!.answer({ records: rows(11), current: 2, pages: 2 })
  await settle()
  expect(questions.slice(1)).toMatchObject([
    { header: background },
    { header: quiet, current: 2 },
    { size: 20, current: 1 },
  ])
})

type OpenList = ReturnType<typeof open>
test.each([
  ['has taken one out', 'refresh', ({ list }: OpenList) => list.remove(({ id }) => id === 1)],
  [
    'has taken one out, with the next page,',
    'upCallback',
    ({ list }: OpenList) => list.remove(({ id }) => id === 1),
  ],
  ['has changed one', 'refresh', ({ list }: OpenList) => list.renewOne(({ id }) => id === 1)],
  ['has been elsewhere', 'refresh', ({ leave, comeBack }: OpenList) => (leave(), comeBack())],
] as const)('an answer from before somebody %s undoes nothing', async (_, load, act) => {
  const opened = open()
  const { list, questions, ids } = opened
  questions[0]!.answer({ records: rows(1, 2, 3), pages: 2 })
  await settle()
  list[load]()
  await settle()
  void act(opened)
  questions[1]!.answer({ records: rows(1, 2, 3) })
  await settle()
  expect(questions).toHaveLength(3)
  questions[2]!.answer({ records: rows(2, 3) })
  await settle()
  expect(ids()).toEqual([2, 3])
  expect(list.isRefreshing).toBe(false)
})

test.each([
  ['in turn', [1, 2]],
  ['the later one first', [2, 1]],
])('a record that changes twice shows its latest state when the answers come %s', async (_, order) => {
  const { list, questions } = open()
  const answer = (index: number) => {
    const record = { id: 1, state: index }
    questions[index]!.answer({ records: [record] })
    return settle()
  }
  await answer(0)
  for (const _ of order) void list.renewOne(({ id }) => id === 1)
  for (const index of order) await answer(index)
  expect(list.dataList).toEqual([{ id: 1, state: 2 }])
})

test('whoever waits is not told the number of the tab before', async () => {
  const { list, filters, questions } = open()
  questions[0]!.answer({ records: rows(1), total: 94 })
  await settle()
  filters.state = 2
  await vi.advanceTimersByTimeAsync(300)
  // An answer that comes at once changes it without a flicker.
  expect(list.total).toBe(94)
  await vi.advanceTimersByTimeAsync(patience)
  expect(list.total).toBe(0)
  questions[1]!.answer({ records: rows(2), total: 7 })
  await settle()
  await vi.advanceTimersByTimeAsync(patience)
  expect(list.total).toBe(7)
})

test('what comes once more as it was keeps its card, on which somebody may type', async () => {
  const { list, questions, ids } = open()
  questions[0]!.answer({ records: rows(1, 2) })
  await settle()
  const [, second] = list.dataList
  list.renew()
  questions[1]!.answer({ records: rows(3, 2, 2) })
  await settle()
  expect(ids()).toEqual([3, 2, 2])
  expect(list.dataList[1]).toBe(second)
  expect(list.dataList[2]).not.toBe(second)
})

test('a tap counts for the record that stood there', async () => {
  const { list, questions } = open()
  isIgnoringTaps.value = false
  for (const [records, isMoved] of [
    [rows(1, 2, 3), false],
    [rows(1, 2, 3), false],
    [rows(2, 3), true],
  ] as const) {
    questions.at(-1)!.answer({ records, total: records.length })
    await settle()
    expect(isIgnoringTaps.value).toBe(isMoved)
    list.renew()
  }
})

test('numbers may come as text, and a list without records as nothing', async () => {
  const { list, questions } = open()
  questions[0]!.answer({ records: rows(1), current: '1', pages: '12', total: '113' })
  await settle()
  expect(list).toMatchObject({ isLastPage: false, total: 113 })
  list.upCallback()
  expect(questions[1]!.current).toBe(2)

  list.refresh()
  questions[2]!.answer(null)
  await settle()
  expect(list).toMatchObject({ phase: 'loaded', dataList: [], total: 0, isLastPage: true })
})

test.each([
  [false, undefined, 0, 'held'],
  [false, true, 0, 'loaded'],
  [0, undefined, 1, 'loading'],
  [undefined, undefined, 1, 'loading'],
])('checkParam %s with isShowEmpty %s makes %i requests', (answer, isShowEmpty, count, phase) => {
  const { list, questions } = open({ checkParam: () => answer, isShowEmpty })
  expect(questions).toHaveLength(count)
  expect(list.phase).toBe(phase)
})

test('after some minutes whoever comes back sees what is so now, where he was and without a sign', async () => {
  const { list, questions, ids, comeBack } = open()
  questions[0]!.answer({ records: rows(1, 2), current: 1, pages: 2, total: 3 })
  await settle()
  list.upCallback()
  questions[1]!.answer({ records: rows(3), current: 2, pages: 2, total: 3 })
  await settle()
  comeBack()
  expect(questions).toHaveLength(2)

  await vi.advanceTimersByTimeAsync(360_000)
  comeBack()
  expect(questions[2]).toMatchObject({ size: 20, current: 1 })
  expect(ids()).toEqual([1, 2, 3])
  questions[2]!.answer({ records: [], current: 1, pages: 0, total: 0 })
  await settle()
  expect([ids(), list.phase]).toEqual([[], 'loaded'])

  await vi.advanceTimersByTimeAsync(360_000)
  comeBack()
  // What is empty stays so until something has come.
  expect(list.phase).toBe('loaded')
  questions[3]!.answer({ records: rows(4), current: 1, pages: 1, total: 1 })
  await settle()
  expect(ids()).toEqual([4])
})
