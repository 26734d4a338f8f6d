import { expect, it } from 'vitest'
import type { ApprovalStep } from '@/common/api'
import { flowSteps, openApprovers, pastSteps } from './flowSteps'

const flow = (auditVOS: Partial<ApprovalStep>[], rest = {}) => ({
  createdName: '方志衡',
  createdTime: '2026-03-01 08:00:00',
  approveStatus: 200,
  auditVOS: auditVOS as ApprovalStep[],
  ...rest,
})
const yes = { auditTime: '2026-03-02', approved: true }
const no = { auditTime: '2026-03-02', approved: false }

it.each([
  ['the first open step is the current one', [yes, {}, {}], [100, 400, 200, 500]],
  ['nobody is asked after a refusal', [yes, no, {}], [100, 400, 300, 500]],
  ['a step decided early leaves one current step', [{}, yes, {}], [100, 200, 400, 500]],
])('%s', (_, steps, states) => {
  const named = steps.map((step, index) => ({ name: `审批人${index}`, ...step }))
  expect(flowSteps(flow(named)).map(({ state }) => state)).toEqual(states)
})

it('tells each of several approvers apart, and whom an urge still concerns', () => {
  const step = {
    name: '许承泽|邵立群',
    mode: 'AND',
    approvedUsers: '2,3',
    taskInstances: [{ name: '许承泽', approvedUser: 2, comments: '预算内', ...yes }],
  }
  const [, shown] = flowSteps(flow([step]))
  expect(shown).toMatchObject({
    name: '多人审批',
    rule: '全票通过制',
    approvers: [
      { name: '许承泽', state: 400 },
      { name: '邵立群', state: 500 },
    ],
    comments: [{ name: '许承泽', comments: '预算内' }],
  })
  expect(openApprovers(step)).toBe('3')
})

it('names who acted for whom, and ends once it is approved', () => {
  const steps = flowSteps(flow([{ name: '', ...yes }], { approveStatus: 400, additionalName: '樊振业' }))
  expect(steps.map(({ name }) => name)).toEqual(['樊振业(方志衡代)', '未命名', '结束'])
  expect(flowSteps({ createdName: '方志衡' })).toEqual([])
})

it('shows past steps by who decided, and open ones by all who may', () => {
  const steps = pastSteps(
    flow([{ name: '许承泽|邵立群', approvedUserName: '邵立群', ...no }, { name: '许承泽|邵立群' }]),
  )
  expect(steps.map(({ name, result, approvers }) => [name, result, approvers.length])).toEqual([
    ['方志衡', '已发起', 1],
    ['邵立群', '审批失败', 1],
    ['许承泽, 邵立群', '待审批', 2],
  ])
})
