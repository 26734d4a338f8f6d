import { expect, it, vi } from 'vitest'
import { refusal, startTestBackend } from '@/common/testBackend'
import { feedback } from '@/runtime'
import { scheduledExecution, temporaryExecution } from './executions'
import { inspectionFamilies } from './families'

const unanswered = vi.hoisted(() => new Set<string>())
vi.mock('@/platform/drafts', () => ({
  loadDraft: async () => undefined,
  saveDraft() {},
  dropDraft() {},
  sendings: {
    has: async (name: string) => unanswered.has(name),
    add: async (name: string) => void unanswered.add(name),
    remove: async (name: string) => void unanswered.delete(name),
  },
}))
vi.mock('@/platform/uploader', () => ({
  readLocalFile: async () => new Blob(['content']),
  uploadForm: async () => 200,
}))

const { 3: check, 4: patrol, 5: preserve } = inspectionFamilies
const query = { id: 7, planGroupId: 5, planItemId: 51 }
const finding = { resultState: 1, annotation: '异响', imageList: [{ url: 'blob:photo' }], videoUrl: '' }
const signature = { host: 'https://files', dir: '7' }

it('keeps to the items that a visit began with', async () => {
  const taskItems = [{ id: 1, taskItemId: 31, resultState: -1 }]
  const requests = startTestBackend({ '/detail/list': { taskItems } })
  const getExecution = scheduledExecution(patrol, query, 'draft')
  await getExecution()
  await getExecution()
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
  const requests = startTestBackend({ ...answers })
  const getExecution = temporaryExecution(family, query, 'draft')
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

it('asks before a temporary item is submitted again whose first answer was lost', async () => {
  const answers: Record<string, unknown> = {
    '/temp/detail/list': { tempPlanItems: [{ planItemId: 1 }] },
    '/execute/temp': new TypeError('Failed to fetch'),
  }
  const requests = startTestBackend(answers)
  const sent = () => requests.filter(({ line }) => line.endsWith('/execute/temp')).length
  const getExecution = temporaryExecution(check, query, 'draft')
  const submit = async () => {
    const [item] = (await getExecution()).steps
    return item!.submit({ ...finding, imageList: [] }, true)
  }
  await expect(submit()).rejects.toThrow()
  answers['/execute/temp'] = undefined
  for (const confirm of [false, true]) {
    const submitted = submit().catch(() => 'given up')
    await vi.waitFor(() => expect(feedback.modals).toHaveLength(1))
    feedback.modals[0]!.answer({ confirm, value: '' })
    expect(await submitted).toBe(confirm ? undefined : 'given up')
    expect(sent()).toBe(confirm ? 2 : 1)
  }
  await submit()
  expect(sent()).toBe(3)
})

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
    expect(await source(family, query, 'draft')()).toMatchObject({ steps: [], asksShift })
})
