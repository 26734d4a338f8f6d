import type { ApprovalFlowItem } from '@/common/api'
import { approveStatusEnu } from '@/common/constant/approval'
import { billTypeEnu } from '@/common/constant/documents'
import { deviceStatusEnu } from '@/common/constant/device'
import type { Records } from '.'
import { hoursAgo, monthsAgo } from './time'
import type { User } from './users'

const { approved, rejected } = approveStatusEnu

/** Names a document in the flow engine. */
export const billKey = (billType: unknown, id: unknown) => `${billType}-${id}`

/** The approvals that documents have gone through before, by `billKey`. */
export function createPastApprovals({ users, devices, verifications, plans }: Records) {
  const approver = users.find(user => user.manager)!

  function flow(
    createdName: string,
    createdTime: string,
    auditTime: string,
    refusal?: string,
  ): ApprovalFlowItem {
    const decision = { approvedUserName: approver.nickname, auditTime, comments: refusal }
    return {
      createdName,
      createdPositionsName: positionOf(createdName, users),
      createdTime,
      ...decision,
      approveStatus: refusal ? rejected : approved,
      auditVOS: [
        { name: approver.nickname, positionsName: approver.positionName, approved: !refusal, ...decision },
      ],
    }
  }

  const past = new Map<string, ApprovalFlowItem[]>()
  for (const { id, state, responsible, createdTime } of devices) {
    past.set(billKey(billTypeEnu.device, id), [
      state === deviceStatusEnu.pending
        ? flow(responsible, hoursAgo(60), hoursAgo(52), '缺少设备铭牌照片，请补充后重新提交')
        : flow(responsible, createdTime, createdTime),
    ])
  }
  for (const { type, id, state, createdBy, createdTime } of plans) {
    if (state !== deviceStatusEnu.pending)
      past.set(billKey(type, id), [flow(createdBy, createdTime, createdTime)])
  }
  // Gauges are verified every month, and every time somebody has to agree.
  for (const { id, membName } of verifications) {
    const months = Array.from({ length: 12 }, (_, index) => monthsAgo(index + 1).format('YYYY-MM-DD'))
    past.set(
      billKey(billTypeEnu.verification, id),
      months.map((day, index) =>
        flow(
          membName,
          `${day} 09:10:00`,
          `${day} 14:25:00`,
          index % 5 === 1 ? '与生产计划冲突，请改期' : undefined,
        ),
      ),
    )
  }
  return past
}

const positionOf = (name: string, users: User[]) => users.find(user => user.nickname === name)?.positionName
