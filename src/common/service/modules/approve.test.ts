import { expect, it } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { useLoginStore } from '@/store/modules/loginStore'
import { getBillModel } from './approve'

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
