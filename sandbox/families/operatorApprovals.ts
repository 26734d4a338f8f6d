import * as api from '@/common/api'
import type { Backend } from '../backend'
import { actionButton, table } from '../controlPage'
import { paged, refuse } from '../envelope'
import type { User } from '../world'
import { byTime } from '../world/time'

const standings = { 1: 'started', 2: 'waiting', 3: 'handled' } as Record<string, string>

/** The approval centre of the park operators. */
export function operatorApprovals({ world, control, serve }: Backend) {
  function list(user: User, typeIds?: string, handleState = '2') {
    if (user.system !== 'admin') refuse('无权访问管理后台')
    for (const approval of world.operatorApprovals) if (approval.isSettled?.()) approval.standing = 'handled'
    return world.operatorApprovals.filter(
      ({ typeId, standing }) =>
        standing === standings[handleState] && (!typeIds || typeIds.split(',').includes(String(typeId))),
    )
  }

  serve(api.getApproveListPage, ({ user, sent }) => {
    const { startCreatedTime, endCreatedTime, createdBy = '' } = sent
    const found = list(user, sent.typeIds, sent.handleState).filter(
      approval =>
        approval.createdBy.includes(createdBy) &&
        (!startCreatedTime || approval.createdTime >= startCreatedTime) &&
        (!endCreatedTime || approval.createdTime <= endCreatedTime),
    )
    return paged(byTime(found, sent.sort === '0'), sent)
  })

  serve(api.getTodoApproveListStatistic, ({ user, sent }) => ({
    toDoListAll: list(user, sent.typeIds).length,
    toDoListPurchase: list(user, '16,19,20,27,28,29').length,
    toDoListStock: list(user, '22,23').length,
    toDoListRepairAssistant: list(user, '24,30,35').length,
  }))

  control({
    key: 'operatorApprovals',
    title: '园区待审批',
    render: () =>
      table(
        ['申请人', '内容', ''],
        world.operatorApprovals
          .filter(({ standing }) => standing === 'waiting')
          .map(({ toDoListId, createdBy, extJson }) => [
            createdBy,
            extJson.content ?? '',
            actionButton('operatorApprovals/settle', '处理', { id: toDoListId }),
          ]),
      ),
    actions: {
      settle({ id }) {
        const approval = world.operatorApprovals.find(one => String(one.toDoListId) === id)
        if (approval?.standing !== 'waiting') refuse('该审批已处理')
        approval.standing = 'handled'
        return `已处理：${approval.extJson.content}`
      },
    },
  })
}
