/*
 * Tests the approval flow on a test page: who may urge an approval, and who gets a copy of a
 * decision. The function open starts the backend, signs a user in and mounts ApprovalFlow with the
 * options of the test. The form is reactive and shared with the component, so a test can read the
 * outcome from it.
 */
import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, expect, it } from 'vitest'
import { h, reactive } from 'vue'
import type { ApprovalFlowItem } from '@/common/api'
import { startTestBackend } from '@/common/testBackend'
import { answerPage, openTestPage } from '@/common/testPage'
import { navigateHelper } from '@/router'
import { feedback, topPage } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import type { ApprovalForm } from './approvalForm'
import ApprovalFlow, { type ApprovalFlowOptions } from './ApprovalFlow.vue'

enableAutoUnmount(afterEach)

const me = 15
/**
 * The flow's starter decides who sees the button for urging. The request takes insId from the
 * item, but nodeId and approvedUsers from its audit step.
 */
const item = (startUserId: number): Partial<ApprovalFlowItem> => ({
  approveStatus: 200,
  createdName: '方志衡',
  insId: 9,
  auditVOS: [{ name: '许承泽|邵立群', startUserId, nodeId: 3, approvedUsers: '2,4', taskInstances: [] }],
})

const user = (userId: number, nickname: string) => ({ id: userId, userId, nickname })

async function open(options: ApprovalFlowOptions, answers = {}) {
  const requests = startTestBackend(answers)
  // Set before the page opens, as the component compares this user with the starter.
  useLoginStore().userInfo = { userId: me }
  const page = { render: () => h(ApprovalFlow, { billId: 5, billTypeId: 16, ...options }) }
  return { requests, ...(await openTestPage(page, navigateHelper.replaceRouter)) }
}

it('lets nobody but the starter urge, and the backend say how often', async () => {
  const stranger = await open({ item: item(me + 1) })
  // Tapping fails because a stranger has no such button at all.
  await expect(stranger.tap('催办')).rejects.toThrow()
  stranger.view.unmount()

  const refused = await open({ item: item(me) }, { '/query/urge': { urgeEnable: false } })
  await refused.tap('催办')
  expect(feedback.toast?.text).toBe('一天只能催办1次！')
  refused.view.unmount()

  const { tap, requests } = await open({ item: item(me) }, { '/query/urge': { urgeEnable: true } })
  await tap('催办')
  await tap('确定')
  expect(requests.at(-1)!.body).toEqual({
    billId: 5,
    billTypeId: 16,
    insId: 9,
    nodeId: 3,
    approvedUsers: '2,4',
  })
  expect(feedback.toast?.text).toBe('审批催办成功！')
})

it('copies a decision to those whom the flow names, and to whom the person adds', async () => {
  const form: ApprovalForm = reactive({
    defaultUserList: [{ userId: 1, nickname: '程若溪', default: true }],
    copyUserList: [{ userId: 2, nickname: '纪北辰' }],
  })
  const { view, tap } = await open({ form, isNewApprove: true, sourceType: 'order' })
  expect(view.text()).toContain('抄送2人')
  await tap('添加')
  // Only the added person, 2, is passed on as chosen, not the one whom the flow names.
  expect(topPage.value).toMatchObject({ query: { sourceType: 'order', ids: '2', max: '10' } })
  // The answer replaces the former choice, so 2 drops out. Person 1 counts once although he is in
  // both lists: 1, 3 and 4 make three.
  answerPage('choosePerson', {
    sourceType: 'order',
    // The flow names the first of them already.
    list: [user(1, '程若溪'), user(3, '苗安然'), user(4, '闵知行')],
    ids: '1,3,4',
  })
  await flushPromises()
  expect(view.text()).toContain('抄送3人')
  await tap('查看全部')
  await tap('移除闵知行')
  expect(form.copyUserList).toEqual([user(3, '苗安然')])
  // Whoever the flow names has no button for removal.
  await expect(tap('移除程若溪')).rejects.toThrow()
})
