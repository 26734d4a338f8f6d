import 'fake-indexeddb/auto'
import { mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { refusal, startTestBackend } from '@/common/testBackend'
import { dropDrafts, sendings } from '@/platform/drafts'
import { feedback, pageKey, type Page } from '@/runtime'
import { scheduledExecution, temporaryExecution, type Execution, type ExecutionSource } from './executions'
import { inspectionFamilies } from './families'
import { useExecution } from './useExecution'

vi.mock('@/platform/uploader', () => ({
  readLocalFile: async () => new Blob(['content']),
  uploadForm: async () => 200,
}))

afterEach(() => void vi.useRealTimers())

const { 3: check, 4: patrol, 5: preserve } = inspectionFamilies
const query = { id: 7, planGroupId: 5, planItemId: 51 }
const finding = { resultState: 1, annotation: '异响', imageList: [{ url: 'blob:photo' }], videoUrl: '' }
const signature = { host: 'https://files', dir: '7' }

/** The source of a page, or of the same one after a reload. */
function openSource(source: ExecutionSource, family = patrol, page: Partial<Page> = {}) {
  let getExecution!: ReturnType<ExecutionSource>
  const setup = () => void (getExecution = source(family, query, 'draft'))
  mount({ setup, render: () => null }, { global: { provide: { [pageKey as symbol]: { page } } } })
  return getExecution
}

it('keeps to the items that a visit began with, also after a reload', async () => {
  const taskItems = [{ id: 1, taskItemId: 31, resultState: -1 }]
  const requests = startTestBackend({ '/detail/list': { taskItems } })
  const page: Partial<Page> = {}
  await openSource(scheduledExecution, patrol, page)()
  await openSource(scheduledExecution, patrol, { kept: structuredClone(page.kept) })()
  expect(requests.map(({ body }) => body)).toEqual([
    { id: 51, taskItemIds: [] },
    { id: 51, taskItemIds: [31] },
  ])
})

it.each([
  ['check', check, 'GET /check/api/check/7/5/query/execute/temp/detail/list'],
  ['patrol', patrol, 'GET /patrol/api/plan/5/query/execute/temp/detail/list'],
  ['preserve', preserve, 'GET /preserve/api/preserveTaskItem/5/query/execute/temp/detail/list'],
])('a temporary %s remembers by itself what is done', async (_, family, line) => {
  const tempPlanItems = [
    { planItemId: 1, taskItemId: 31 },
    { planItemId: 2, taskItemId: 32 },
  ]
  const answers: Record<string, unknown> = { '/temp/detail/list': { tempPlanItems }, '/getToken': signature }
  vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:photo')
  const requests = startTestBackend({ ...answers })
  const getExecution = temporaryExecution(family, query, family.word)
  const [first] = (await getExecution()).steps
  expect(requests[0]!.line).toBe(line)
  await first!.submit(finding, false)

  const { steps } = await getExecution()
  expect(steps.map(({ resultState }) => resultState)).toEqual([1, -1])
  expect(await steps[0]!.getItem()).toMatchObject({
    itemState: 32,
    annotation: '异响',
    picList: [{ viewPath: 'blob:photo' }],
  })

  startTestBackend({ ...answers, '/execute/temp': refusal })
  await expect(steps[1]!.submit(finding, true)).rejects.toThrow()
  expect((await getExecution()).steps[1]!.resultState).toBe(-1)
})

const tempPlanItems = [{ planItemId: 1 }, { planItemId: 2 }]
const withoutFiles = { ...finding, imageList: [] }
const resultsOf = async (execution: Promise<Execution>) =>
  (await execution).steps.map(({ resultState }) => resultState)

it.each([
  ['goes on where it was interrupted', 1, [1, -1]],
  ['begins anew in another shift', 8, [-1, -1]],
])('a temporary check %s', async (name, hours, results) => {
  vi.useFakeTimers({ toFake: ['Date'] })
  startTestBackend({ '/temp/detail/list': { tempPlanItems } })
  const open = () => temporaryExecution(check, query, name)()
  await (await open()).steps[0]!.submit(withoutFiles, false)
  vi.setSystemTime(Date.now() + hours * 3_600_000)
  expect(await resultsOf(open())).toEqual(results)
})

it('a temporary item counts as sent also where the phone closes the app right after the answer', async () => {
  startTestBackend({ '/temp/detail/list': { tempPlanItems } })
  const open = () => temporaryExecution(check, query, 'closing')()
  const unmark = vi
    .spyOn(sendings, 'remove')
    .mockResolvedValueOnce()
    .mockReturnValue(new Promise(() => {}))
  void (await open()).steps[0]!.submit(withoutFiles, false)
  await vi.waitFor(() => expect(unmark).toHaveBeenCalledTimes(2))
  expect(await resultsOf(open())).toEqual([1, -1])
})

it('who comes back to a temporary check while an item is on its way waits for it, and goes on with the next', async () => {
  let answer = () => {}
  const recorded = new Promise<void>(resolve => (answer = resolve))
  const requests = startTestBackend({ '/temp/detail/list': { tempPlanItems }, '/execute/temp': recorded })
  function open() {
    let execution!: ReturnType<typeof useExecution>
    const setup = () => void (execution = useExecution(temporaryExecution(check, query, 'left'), 'left'))
    const page = { hooks: { show: new Set(), hide: new Set() } }
    const view = mount(
      { setup, render: () => null },
      { global: { provide: { [pageKey as symbol]: { page } } } },
    )
    return { ...execution, leave: () => view.unmount(), started: execution.start() }
  }
  const first = open()
  await first.started
  void first.submit()
  await vi.waitFor(() => expect(requests.at(-1)!.line).toMatch(/temp$/))
  first.leave()
  const { started, index } = open()
  answer()
  await started
  expect(index.value).toBe(1)
})

it('what arrives late of a round that was given up counts for no other', async () => {
  const answers: Record<string, unknown> = { '/temp/detail/list': { tempPlanItems } }
  const requests = startTestBackend(answers)
  const open = () => temporaryExecution(check, query, 'given up')
  const page = effectScope()
  const [first, second] = (await page.run(open)!()).steps
  await first!.submit(withoutFiles, false)
  let answer = () => {}
  answers['/execute/temp'] = new Promise<void>(resolve => (answer = resolve))
  const late = second!.submit(withoutFiles, true)
  await vi.waitFor(() =>
    expect(requests.filter(({ line }) => line.endsWith('/execute/temp'))).toHaveLength(2),
  )
  dropDrafts('given up')
  page.stop()
  answer()
  await late
  expect(await resultsOf(open()())).toEqual([-1, -1])
})

it.each([
  ['nobody has looked for it', -1, 1, [-1, -1]],
  ['it has been recorded', 0, 1, [1, -1]],
  ['it has not been recorded', 1, 2, [1, -1]],
])(
  'after a lost answer a temporary item is sent again only if need be: %s',
  async (name, choice, sent, results) => {
    const answers: Record<string, unknown> = {
      '/temp/detail/list': { tempPlanItems },
      '/execute/temp': new TypeError('Failed to fetch'),
    }
    const requests = startTestBackend(answers)
    const getExecution = temporaryExecution(check, query, name)
    const submit = async () => (await getExecution()).steps[0]!.submit(withoutFiles, false)
    await expect(submit()).rejects.toThrow()
    expect((await getExecution()).hasLostAnswer).toBe(true)

    answers['/execute/temp'] = undefined
    const submitted = submit().catch(() => {})
    await vi.waitFor(() => expect(feedback.sheets).toHaveLength(1))
    feedback.sheets[0]!.answer(choice)
    await submitted
    expect(requests.filter(({ line }) => line.endsWith('/execute/temp'))).toHaveLength(sent)
    expect(await resultsOf(getExecution())).toEqual(results)
    expect((await getExecution()).hasLostAnswer).toBe(choice < 0)
  },
)

it.each([
  ['a check that feeds the shift records', check, { checkLinkage: 1 }, true],
  ['a device whose shifts are monitored', check, { checkLinkage: 1, monitorFlag: 1 }, false],
  ['a check without shift records', check, {}, false],
  ['a patrol', patrol, { checkLinkage: 1 }, false],
])('%s: asks for the shift or not', async (_, family, flags, asksShift) => {
  startTestBackend({
    '/temp/detail/list': { tempPlanItems: [], ...flags },
    '/detail/list': { taskItems: [], ...flags },
  })
  for (const source of [scheduledExecution, temporaryExecution])
    expect(await openSource(source, family)()).toMatchObject({ steps: [], asksShift })
})
