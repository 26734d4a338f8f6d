/*
 * Lists, counts and settles the approvals of the park operators. The approvals are collected from
 * the world anew for each request, so nothing is stored here and a decision shows in the next
 * answer. Queries narrow them by the user's standing first and then by type, applicant and time,
 * while the control page shows whatever still waits for someone.
 */
import * as api from '@/common/api'
import { operatorApprovals as types } from '@/common/constant/approval'
import type { Backend } from '../backend'
import { actionButton, table } from '../controlPage'
import { handOn } from '../decisions'
import { paged, refuse } from '../envelope'
import { operatorApprovals as collect, type OperatorApproval } from '../operatorApprovals'
import type { User } from '../world'
import { byTime } from '../world/time'

/** What a query means by `handleState`. */
const standings: Record<string, (approval: OperatorApproval, user: User) => boolean> = {
  // Users are compared by identity, so `user` must be the very object that the approval refers to.
  1: ({ startedBy }, user) => startedBy === user,
  2: ({ waitingFor }, user) => waitingFor.includes(user),
  3: ({ handledBy }, user) => handledBy.includes(user),
}

/** The approval centre of the park operators. */
export function operatorApprovals({ world, control, serve }: Backend) {
  // Without a state the list holds what waits for the user. An unknown state has no test and
  // yields an empty list.
  const list = (user: User, handleState = '2') =>
    collect(world).filter(approval => standings[handleState]?.(approval, user))
  // Splitting first keeps type 2 from matching inside `12,30`. An absent or empty list lets every
  // type through.
  const isOfType = ({ typeId }: OperatorApproval, typeIds?: string) =>
    !typeIds || typeIds.split(',').includes(String(typeId))

  serve(api.getApproveListPage, ({ user, sent }) => {
    const { startCreatedTime, endCreatedTime, createdBy = '' } = sent
    // Both time bounds are inclusive, and an absent applicant becomes an empty text that matches
    // everyone.
    const found = list(user, sent.handleState).filter(
      approval =>
        isOfType(approval, sent.typeIds) &&
        approval.createdBy.includes(createdBy) &&
        (!startCreatedTime || approval.createdTime >= startCreatedTime) &&
        (!endCreatedTime || approval.createdTime <= endCreatedTime),
    )
    // Sorting comes before paging, so that the pages are slices of one ordered list.
    const page = paged(byTime(found, sent.sort === '0'), sent)
    // An approval also carries user objects and a `settle` function, so the fields to send are
    // picked by name.
    return {
      ...page,
      records: page.records.map(({ toDoListId, toDoId, typeId, state, extJson }) => ({
        toDoListId,
        toDoId,
        typeId,
        state,
        extJson,
      })),
    }
  })

  serve(api.getTodoApproveListStatistic, ({ user, sent }) => {
    // The counts cover what waits for the user, whatever state was sent. The types sent narrow the
    // first count alone; the other three use fixed groups.
    const waiting = list(user)
    const count = (typeIds?: string) => waiting.filter(approval => isOfType(approval, typeIds)).length
    return {
      toDoListAll: count(sent.typeIds),
      toDoListPurchase: count(types.purchase),
      toDoListStock: count(types.stock),
      toDoListRepairAssistant: count(types.repair),
    }
  })

  control({
    key: 'operatorApprovals',
    title: '园区待审批',
    render: () =>
      table(
        ['申请人', '内容', '处理人', ''],
        collect(world)
          .filter(({ waitingFor }) => waitingFor.length)
          .map(({ toDoListId, createdBy, extJson, waitingFor, settle }) => [
            createdBy,
            extJson.content ?? '',
            waitingFor.map(({ nickname }) => nickname).join('、'),
            settle ? actionButton('operatorApprovals/settle', '处理', { id: toDoListId }) : '',
          ]),
      ),
    actions: {
      /** The last of those who may does it, so that the demo operator sees somebody else act. */
      settle({ id }) {
        // The page may be out of date when the button is pressed, so the approval is looked up
        // again and must still wait for someone.
        const approval = collect(world).find(one => one.toDoListId === id && one.waitingFor.length)
        const colleague = approval?.waitingFor.at(-1)
        if (!colleague || !approval?.settle) return refuse('该审批已处理')
        handOn(world, colleague, () => approval.settle!(colleague))
        return `${colleague.nickname}已处理：${approval.extJson.content}`
      },
    },
  })
}
