import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h, reactive, ref, watch, type Component } from 'vue'
import * as api from '@/common/api'
import type { ApprovalFlowItem, ApprovalStep } from '@/common/api'
import { bus } from '@/common/bus'
import { stockKinds } from '@/common/constant'
import { refusal, startTestBackend } from '@/common/testBackend'
import { answerPage, openTestPage, settle } from '@/common/testPage'
import type { ApprovalForm } from '@/components/approval/approvalForm'
import { usePageData } from '@/components/list/usePageData'
import ApprovalSheet from '@/components/approval/ApprovalSheet.vue'
import { openStep } from '@/components/approval/openStep'
import { useFlowSubmission } from '@/components/approval/useFlowSubmission'
import { navigateHelper } from '@/router'
import { feedback, isAtWork, navigateBack, navigateTo, topPage } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import { approvalActions, flowActions } from './approvalActions'
import type { ContentAction, DocumentAction } from './documentAction'
import DocumentPage from './DocumentPage.vue'
import { useDocument } from './useDocument'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

type Run = (action: ContentAction<object>) => void

const me = 9003
const { type, recordType } = stockKinds.in
const step = { name: '程若溪', executed: true, taskId: 't1', approvedUsers: `9004,${me}`, taskInstances: [] }
const flow = (...auditVOS: ApprovalStep[]): Partial<ApprovalFlowItem> => ({ approveStatus: 200, auditVOS })

const stockIn = defineComponent(() => {
  const form = reactive<ApprovalForm>({ remark: '' })
  const detail = useDocument(
    async () => ({ id: 7, ...(await api.queryStockInBaseInfo({ stockInId: 7 })) }),
    ({ auditInfo }) => openStep(auditInfo, true),
  )
  type Document = NonNullable<typeof detail.data>
  const { question, sheet, submit } = useFlowSubmission('stock', {
    isDue: () => detail.data?.state === 11,
    resume: () => {},
  })
  const model = { billType: type, subBillType: 1, teamTenantId: 2, conditions: { totalTruePrice: 5 } }
  const actions: DocumentAction<Document>[] = [
    ...flowActions<Document>(form, decision => api.stockAudit({ ...decision, state: recordType })),
    {
      title: '提交',
      run: ({ id }) => submit({ title: '提交请购审批', model }, extras => api.putAuditNew({ id, ...extras })),
      done: '提交请购审批成功',
    },
    { title: '查看物流', run: () => navigateTo(navigateHelper.feedback) },
  ]
  const reason = ref('')
  watch(
    () => detail.data,
    document => (reason.value = document?.reason ?? ''),
  )
  return () => [
    h(DocumentPage as unknown as Component, { detail, type, id: 7, actions }, () => [
      h('input', {
        value: reason.value,
        onInput: (event: Event) => (reason.value = (event.target as HTMLInputElement).value),
      }),
      h('textarea', {
        onInput: (event: Event) => (form.remark = (event.target as HTMLTextAreaElement).value),
      }),
    ]),
    h(ApprovalSheet, {
      ...sheet.value,
      show: question.show,
      'onUpdate:show': (show: boolean) => (question.show = show),
    }),
  ]
})

async function open(answers: Record<string, unknown> = {}) {
  const given: Record<string, unknown> = {
    '/stockIn/query/detail': { stockInId: 7, state: 11, reason: '补货', auditInfo: flow(step) },
    ...answers,
  }
  const requests = startTestBackend(given)
  useLoginStore().setLoginInfo({ userInfo: { userId: me, userName: '程若溪' } })
  const page = await openTestPage(stockIn, navigateHelper.adminSpareStockInDetail)
  return {
    ...page,
    given,
    sent: (end: string) => requests.filter(({ line }) => line.endsWith(end)).map(({ body }) => body),
  }
}

it.each<[name: string, found: Partial<ApprovalFlowItem> | undefined, isNew: boolean, mayDecide: boolean]>([
  ['one of several approvers', flow(step), true, true],
  ['somebody whose id only looks alike', flow({ ...step, approvedUsers: '19003,90031' }), true, false],
  ['the next approver', flow({ ...step, auditTime: '2026-03-01', approvedUsers: '1' }, step), true, true],
  ['an approver before his turn', flow({ ...step, approvedUsers: '1' }, step), true, false],
  [
    'somebody who has voted',
    flow({ ...step, taskInstances: [{ name: '程若溪', approvedUser: String(me) }] }),
    true,
    false,
  ],
  ['nobody in a new flow without votes', flow({ ...step, taskInstances: undefined }), true, false],
  [
    'an approver of the old flow',
    flow({ name: '', executed: true, taskId: 't1', userName: `${me}` }),
    false,
    true,
  ],
  ['nobody in an old flow without a task', flow({ ...step, taskId: undefined }), false, false],
  ['an approver of what is settled', { ...flow(step), approveStatus: 400 }, true, false],
  ['nobody where there is no approval', undefined, true, false],
])('asks %s', (_, found, isNew, mayDecide) => {
  startTestBackend({})
  useLoginStore().setLoginInfo({ userInfo: { userId: me } })
  const { isApproveman, pendingTaskId } = openStep(found, isNew)
  expect(isApproveman).toBe(mayDecide)
  if (mayDecide) expect(pendingTaskId).toBe('t1')
})

it('sends the remark with either decision, and no refusal without one', async () => {
  const { view, tap, sent } = await open()
  await tap('拒绝')
  expect(feedback.toast?.text).toBe('请输入拒绝审批备注')
  await view.get('textarea').setValue('数量相符')
  await tap('同意')
  expect(sent('/stockRecord/audit')).toEqual([
    { id: 7, taskId: 't1', approveStatus: 400, remark: '数量相符', state: 0 },
  ])
})

it('says so when a colleague has been quicker', async () => {
  const { given, tap, sent } = await open()
  given['/stockIn/query/detail'] = { stockInId: 7, state: 13, auditInfo: { approveStatus: 400 } }
  await tap('拒绝')
  expect(feedback.toast?.text).toBe('该单据已处理')
  expect(sent('/stockRecord/audit')).toEqual([])
})

it('looks first where nobody could see what has come of the last decision', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { given, tap, sent } = await open({ '/stockRecord/audit': {} })
  given['/stockIn/query/detail'] = new TypeError('Failed to fetch')
  await tap('同意')
  given['/stockIn/query/detail'] = { stockInId: 7, state: 13, auditInfo: { approveStatus: 400 } }
  await tap('同意')
  expect(feedback.toast?.text).toBe('该单据已处理')
  expect(sent('/stockRecord/audit')).toHaveLength(1)
})

it('opens also on a lost line what belongs to a document that he has changed', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const { given, tap } = await open()
  given['/stockIn/query/detail'] = new TypeError('Failed to fetch')
  bus.emit('changed', { type, id: 7 })
  for (const text of ['更多操作', '查看物流']) await tap(text)
  expect(topPage.value!.path).toBe(navigateHelper.feedback)
})

it('keeps what was typed when the page comes up again, until the document has changed', async () => {
  const { view, given } = await open()
  const input = () => view.get('input').element.value
  const lookElsewhere = async () => {
    navigateTo(navigateHelper.feedback)
    await settle()
    navigateBack()
    await settle()
  }
  await view.get('input').setValue('生产急用')
  await lookElsewhere()
  expect(input()).toBe('生产急用')
  given['/stockIn/query/detail'] = { stockInId: 7, state: 13, reason: '已批准' }
  await lookElsewhere()
  expect(input()).toBe('已批准')
})

it('tells of a change where there may be one, not where another page was opened', async () => {
  const changed = vi.fn()
  const stop = bus.on('changed', changed)
  const { view, given, tap } = await open()
  await tap('更多操作')
  await tap('查看物流')
  navigateBack()
  await settle()
  expect(changed).not.toHaveBeenCalled()
  given['/stockRecord/audit'] = refusal
  await view.get('textarea').setValue('数量相符')
  await tap('同意')
  expect(changed).toHaveBeenCalledExactlyOnceWith({ type, id: 7 })
  stop()
})

it('shows a change that follows close upon an action', async () => {
  const { view, given, tapAtOnce } = await open()
  given['/stockRecord/audit'] = {}
  await tapAtOnce('同意')
  given['/stockIn/query/detail'] = { stockInId: 7, state: 13, reason: '已批准' }
  bus.emit('changed', { type, id: 7 })
  await settle()
  expect(view.get('input').element.value).toBe('已批准')
})

it('submits to the flow that there is, and keeps what was added until it has arrived', async () => {
  const changed = vi.fn()
  const stop = bus.on('changed', changed)
  const { view, given, tap, sent } = await open()
  await tap('提交')
  expect(feedback.toast?.text).toBe('请联系管理员设置请购审批流')
  given['/model/nodes'] = { auditVOS: [step], ccUsers: [{ userId: 4, nickname: '纪北辰' }] }
  await tap('提交')
  expect(view.text()).toContain('抄送1人')
  await tap('取消')
  expect(sent('/putAuditNew')).toEqual([])
  expect(changed).not.toHaveBeenCalled()

  given['/putAuditNew'] = refusal
  await tap('提交')
  await tap('添加')
  answerPage('choosePerson', {
    sourceType: 'stock',
    list: [{ id: 8, userId: 8, nickname: '苗安然' }],
    ids: '8',
  })
  await flushPromises()
  await tap('确认提交')
  delete given['/putAuditNew']
  // The sheet has stayed.
  await tap('确认提交')
  await flushPromises()
  const submission = { id: 7, ccUserIds: [8], fileArchives: [] }
  expect(sent('/putAuditNew')).toEqual([submission, submission])
  expect(feedback.toast?.text).toBe('提交请购审批成功')
  stop()
})

it('takes no second decision while nobody knows yet whose turn it is', async () => {
  const approve = vi.fn(async () => {})
  let role: unknown = { isApproveman: true, pendingTaskId: 't1' }
  const page = defineComponent(() => {
    const detail = useDocument(
      async () => ({ id: 7, state: 11 }),
      async () => (await role) as { isApproveman: boolean; pendingTaskId: string },
    )
    return () =>
      h(DocumentPage as unknown as Component, { detail, type, id: 7, actions: approvalActions(11, approve) })
  })
  const { view, tap } = await openTestPage(page, navigateHelper.adminSpareStockInDetail)
  let answer = () => {}
  role = new Promise(resolve => (answer = () => resolve({ isApproveman: false, pendingTaskId: '' })))
  await tap('同意')
  // All else on the page is his again.
  expect(isAtWork(topPage.value!)).toBeFalsy()
  await tap('同意')
  expect(approve).toHaveBeenCalledOnce()
  answer()
  await settle()
  expect(view.text()).not.toContain('同意')
})

it('does nothing to a document that he has just brought to its end', async () => {
  const change = vi.fn()
  let found: unknown = { id: 7, state: 11, isApproveman: true }
  const page = defineComponent(() => {
    const detail = usePageData(async () => (await found) as { id: number; state: number })
    const actions = approvalActions(11, async () => {})
    return () =>
      h(
        DocumentPage as unknown as Component,
        { detail, type, id: 7, actions },
        {
          default: ({ run }: { run: Run }) => h('button', { onClick: () => run({ run: change }) }, '修改'),
        },
      )
  })
  const { tap } = await openTestPage(page, navigateHelper.adminSpareStockInDetail)
  let load = () => {}
  found = new Promise(resolve => (load = () => resolve({ id: 7, state: 13 })))
  await tap('同意')
  await tap('修改')
  load()
  await settle()
  expect(feedback.toast?.text).toBe('该单据已处理')
  expect(change).not.toHaveBeenCalled()
})

it('lets go of a submission when a colleague has been quicker', async () => {
  const { view, given, tap } = await open({ '/model/nodes': { auditVOS: [step] } })
  const isAsked = () => view.getComponent(ApprovalSheet).props('show')
  await tap('提交')
  expect(isAsked()).toBe(true)
  given['/putAuditNew'] = refusal
  given['/stockIn/query/detail'] = { stockInId: 7, state: 12 }
  await tap('确认提交')
  expect(isAsked()).toBe(false)
})
