import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { TaskItem } from '@/common/api'
import { refusal, startTestBackend } from '@/common/testBackend'
import { uploadForm } from '@/platform/uploader'
import { navigateHelper } from '@/router'
import { pageTable } from '@/router/pageTable'
import { feedback, navigateTo, reLaunch, startPages, topPage } from '@/runtime'
import { inspectionFamilies } from './families'
import { startInspection } from './startInspection'

vi.mock('@/platform/uploader', () => ({
  readLocalFile: async () => new Blob(['content'], { type: 'image/jpeg' }),
  uploadForm: vi.fn(),
}))

const { 3: check, 4: patrol, 5: preserve } = inspectionFamilies
const signature = { host: 'https://files', dir: '7' }

beforeEach(() => void vi.mocked(uploadForm).mockReset().mockResolvedValue(200))

const noChoice = () => expect.unreachable()

describe('submitting an item', () => {
  const finding = {
    resultState: 1,
    annotation: '异响',
    imageList: [] as { url: string }[],
    videoUrl: '',
  }
  beforeEach(() => {
    finding.imageList = [{ url: URL.createObjectURL(new Blob()) }]
    finding.videoUrl = URL.createObjectURL(new Blob())
  })
  const stored = [{ viewPath: expect.stringMatching('^https://files/7/'), archivePath: expect.any(String) }]
  const item = { id: 1, taskItemId: 31, planItemId: 5 } as TaskItem

  it.each([
    ['check', check, 'PUT /check/api/check/execute', { id: 7, taskItemId: 31, resultState: 1 }],
    ['patrol', patrol, 'PUT /patrol/api/plan/execute', { id: 7, taskItemId: 31, resultState: 1 }],
    ['preserve', preserve, 'POST /preserve/api/preserveTaskItem/execute', { id: 1, result: 1 }],
  ])('of %s stores its files first', async (_, family, line, key) => {
    const requests = startTestBackend({ '/getToken': signature })
    await family.submitPro({ ...finding, item, finish: true, planId: 7 })
    const body = { ...key, annotation: '异响', finish: true, picList: stored, videoList: stored }
    expect(requests.at(-1)).toEqual({ line, body: expect.objectContaining(body) })
    expect(uploadForm).toHaveBeenCalledTimes(2)
  })

  it.each([
    ['check', check, 'POST /check/api/check/execute/temp', {}],
    ['patrol', patrol, 'POST /patrol/api/plan/execute/temp', { taskItemId: 31 }],
    ['preserve', preserve, 'POST /preserve/api/preserveTaskItem/execute/temp', {}],
  ])('of a temporary %s sends no path of the phone', async (_, family, line, key) => {
    const requests = startTestBackend({ '/getToken': signature })
    await family.submitTempPro({ ...finding, item })
    const body = {
      ...key,
      planItemId: 5,
      resultState: 1,
      annotation: '异响',
      picList: stored,
      videoList: stored,
    }
    expect(requests.at(-1)).toEqual({ line, body })
  })

  it('without photos asks nothing before it is sent', async () => {
    const requests = startTestBackend({})
    await check.submitPro({ ...finding, imageList: [], videoUrl: '', item, finish: true, planId: 7 })
    expect(requests).toMatchObject([{ line: 'PUT /check/api/check/execute', body: { picList: [] } }])
  })

  it('sends nothing when a file could not be stored', async () => {
    vi.spyOn(console, 'error').mockReturnValue()
    vi.mocked(uploadForm).mockResolvedValue(403)
    const requests = startTestBackend({ '/getToken': signature })
    await expect(patrol.submitPro({ ...finding, item, finish: true, planId: 7 })).rejects.toThrow()
    await expect(patrol.submitTempPro({ ...finding, item })).rejects.toThrow()
    expect(requests.filter(({ line }) => line.includes('execute'))).toEqual([])
    expect(feedback.toast?.text).toBe('上传失败')
  })

  it('sends no video again that has arrived', async () => {
    vi.spyOn(console, 'error').mockReturnValue()
    vi.mocked(uploadForm).mockResolvedValueOnce(200).mockResolvedValueOnce(403)
    const requests = startTestBackend({ '/getToken': signature })
    const submit = () => patrol.submitPro({ ...finding, item, finish: true, planId: 7 })
    await expect(submit()).rejects.toThrow()
    await submit()
    expect(uploadForm).toHaveBeenCalledTimes(3)
    expect(requests.at(-1)!.body).toMatchObject({ picList: stored, videoList: stored })
  })

  it('gives a temporary patrol item without an id one of its own, or sends nothing', async () => {
    const answers: Record<string, unknown> = { '/getToken': signature, '/uid': 900 }
    const requests = startTestBackend(answers)
    const planItem = { ...item, taskItemId: undefined }
    await patrol.submitTempPro({ ...finding, item: planItem })
    expect(requests.at(-1)!.body).toMatchObject({ taskItemId: 900 })

    answers['/uid'] = refusal
    requests.length = 0
    await expect(patrol.submitTempPro({ ...finding, item: planItem })).rejects.toThrow()
    expect(requests.filter(({ line }) => line.includes('execute'))).toEqual([])
  })
})

describe('starting an inspection', () => {
  const [morning, evening] = [
    { id: 51, planGroupId: 5 },
    { id: 61, planGroupId: 6 },
  ]
  const plan = { id: 7, planId: 70 }
  const due = { '/execute/check': true, '/execute/7': true }

  startPages({ pages: pageTable, tabPages: [], guard: () => undefined })
  beforeEach(() => void reLaunch(navigateHelper.home))

  it.each([
    ['check', check],
    ['patrol', patrol],
    ['preserve', preserve],
  ])('of %s opens the execution of the only pending group', async (name, family) => {
    startTestBackend({ ...due, '/execute/groups': [morning] })
    expect(await startInspection(family, plan, noChoice)).toBe(true)
    expect(topPage.value).toMatchObject({
      path: `/pages/index/${name}/execute-${name}/index`,
      query: { id: '7', planId: '70', planGroupId: '5', planItemId: '51' },
    })
  })

  it.each([
    ['the chosen group', evening, '61'],
    ['nothing when the person turns back', undefined, undefined],
  ])('with several groups opens %s', async (_, choice, planItemId) => {
    startTestBackend({ ...due, '/execute/groups': [morning, evening] })
    expect(
      await startInspection(patrol, plan, async groups => groups.find(({ id }) => id === choice?.id)),
    ).toBe(true)
    expect(topPage.value!.query.planItemId).toBe(planItemId)
  })

  it.each([
    ['is refused', refusal],
    ['is answered with nothing', null],
  ])('tells that nothing is due when the start %s', async (_, answer) => {
    const requests = startTestBackend({ '/execute/check': answer })
    expect(await startInspection(patrol, plan, noChoice)).toBe(false)
    expect(feedback.toast?.text).toBe('没有待执行的任务')
    expect(requests).toHaveLength(1)
  })

  it('blames a lost connection on the connection', async () => {
    startTestBackend({ '/execute/check': new TypeError('Failed to fetch') })
    await expect(startInspection(patrol, plan, noChoice)).rejects.toThrow()
    expect(feedback.toast?.text).toContain('网络')
  })

  it('asks about the plan that was started last, whichever is answered last', async () => {
    startTestBackend({ ...due, '/execute/groups': [morning, evening] })
    let answer!: (isDue: boolean) => void
    const slow = { ...patrol, verification: () => new Promise(resolve => (answer = resolve)) }
    const first = startInspection(slow, plan, noChoice)
    await startInspection(patrol, { ...plan, id: 8 }, async groups => {
      answer(true)
      await first
      return groups[1]
    })
    expect(topPage.value!.query).toMatchObject({ id: '8', planItemId: '61' })
  })

  it('opens nothing once the person has left the page', async () => {
    startTestBackend({ ...due, '/execute/groups': [morning] })
    const starting = startInspection(patrol, plan, noChoice)
    navigateTo(navigateHelper.patrolList)
    await starting
    expect(topPage.value!.path).toBe(navigateHelper.patrolList)
  })
})
