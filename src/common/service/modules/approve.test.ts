import { expect, it } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { useLoginStore } from '@/store/modules/loginStore'
import { getApproveHisList, getBillModel } from './approve'

const bill = { billType: 4, organId: 8, id: 17 }

function open(model: unknown) {
  const requests = startTestBackend({ '/selectBillModel/4/8/17': model })
  useLoginStore().userInfo = { userId: '15' }
  return requests
}

it.each([
  ['approve', { approveUser: [3, 15], taskId: 't1' }, true, 't1'],
  ['Hang', { approveUser: [15], approveMan: [3], taskId: 't1' }, false, 't1'],
  ['preserve', { approveUser: [15], taskId: 't1' }, false, 't1'],
  ['check', { checkMan: ['15'] }, true, ''],
  ['distribution', { taskId: 't1' }, true, 't1'],
  ['distribution', null, false, ''],
  [undefined, { approveUser: [15], taskId: 't1' }, false, 't1'],
] as const)('in the role %s with %j', async (authType, model, isApproveman, pendingTaskId) => {
  const requests = open(model)
  expect(await getBillModel({ ...bill, authType })).toMatchObject({ isApproveman, pendingTaskId })
  expect(requests[0]!.body).toEqual({})
})

it('begins the steps of an approval with its start', async () => {
  const step = { name: '李工|王工' }
  startTestBackend({
    '/audit/query/history/4/17': {
      records: [{ createdName: '张三', createdPositionsName: '班长', createdTime: '昨天', auditVOS: [step] }],
    },
  })
  const { records } = await getApproveHisList({ billType: 4, id: 17 })
  expect(records[0]!.contentList).toEqual([
    { title: '发起人', content: '张三' },
    { title: '最后审批人' },
    { title: '审批完结时间' },
    { title: '审批失败原因' },
  ])
  expect(records[0]!.auditVOS).toEqual([
    { name: '', approvedUserName: '张三', positionsName: '班长', auditTime: '昨天' },
    step,
  ])
})
