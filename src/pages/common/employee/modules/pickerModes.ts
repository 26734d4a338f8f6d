import { bus } from '@/common/bus'
import { approveStatusEnu, billTypeEnu } from '@/common/constant'
import { decideTransfer } from '@/components/inspection/decideTransfer'
import { inspectionFamilies, type InspectionType } from '@/components/inspection/families'
import * as api from '@/common/api'
import * as service from '@/common/service'
import type { RecordPage } from '@/components/list/usePagedList'
import type { PageAnswers } from '@/router'
import { markPage, navigateBack, toast } from '@/runtime'

export interface EmployeeQuery {
  /** The kind of document, a code of `billTypeEnu`. */
  type: string
  /** "true" lets several people be chosen, up to the limit. */
  multiple: string
  limit: string
  id: string
  /** Of the transfer of a plan; the items are joined by commas. */
  taskItemIds: string
  applicantId: string
  toDoListId: string
}

type People = readonly api.ScheduledRepairman[]

interface PickerMode {
  title?: string
  /** Shows who is on duty and free. */
  showState?: boolean
  search: (keyword: string, paging: api.Paging) => Promise<RecordPage<api.ScheduledRepairman>>
  /** Asks for a choice. */
  missing: string
  /** Does what the people were chosen for, and leaves the page. */
  confirm?: (
    people: People,
    query: Partial<EmployeeQuery>,
    reply: (answer: PageAnswers['employee']) => void,
  ) => Promise<void> | void
  /** The people may have become unavailable since they were listed. */
  reloadsAfterRefusal?: boolean
}

const { approved } = approveStatusEnu

/** Assigns an order on the spot. */
const assignment = (
  type: number,
  word: string,
  assign: (id: api.Id, people: People) => Promise<void>,
): PickerMode => ({
  title: `选择${word}员`,
  showState: true,
  search: (repUserName, paging) => api.getRepairmen({ repUserName, ...paging }),
  missing: `请先选择${word}员!`,
  reloadsAfterRefusal: true,
  async confirm(people, { id = '' }) {
    const isHere = markPage()
    await assign(id, people)
    toast(`${word}员指派成功!`)
    bus.emit('changed', { type, id })
    if (isHere()) navigateBack()
  },
})

const toOne =
  ({ assign }: service.InHouseOperations) =>
  (id: api.Id, people: People) => {
    const { repUserId, repUserName } = people[0]!
    return assign({ id, repUserId, repUserName })
  }

const colleagues: PickerMode = {
  search: (nickname, paging) => service.getOrganUserList({ nickname, userType: 1, enable: 1, ...paging }),
  missing: '请先选择计划转派人员!',
}

/** Approves that tasks of a plan go to somebody else. */
const transfer = (type: InspectionType): PickerMode => ({
  ...colleagues,
  confirm(people, { id = '', taskItemIds, applicantId = '', toDoListId = '' }) {
    const decision = {
      userId: people[0]!.repUserId,
      approveStatus: approved,
      id,
      applicantId,
      toDoListId,
      taskItemIds: taskItemIds ? taskItemIds.split(',') : [],
    }
    return decideTransfer(inspectionFamilies[type], decision, '计划转派成功!')
  },
})

/** Hands the people to the page below. */
const answer: PickerMode = {
  title: '选择人员',
  search: (nickname, paging) => service.getUserList({ nickname, enable: 1, ...paging }),
  missing: '请选择人员!',
  confirm(people, { multiple }, reply) {
    const userIds = people.map(({ repUserId }) => repUserId)
    const userNames = people.map(({ repUserName }) => repUserName)
    reply(
      multiple === 'true'
        ? { userId: userIds, userName: userNames }
        : { userId: userIds[0]!, userName: userNames[0]! },
    )
  },
}

const modes: Record<number, PickerMode> = {
  [billTypeEnu.repair]: assignment(billTypeEnu.repair, '维修', toOne(service.inHouse.repair)),
  [billTypeEnu.maintenance]: assignment(billTypeEnu.maintenance, '维护', toOne(service.inHouse.maintenance)),
  [billTypeEnu.assist]: assignment(billTypeEnu.repair, '协助', (id, people) =>
    api.repairAuditHelp({
      id,
      approveStatus: approved,
      userIds: people.map(({ repUserId }) => repUserId),
    }),
  ),
  [billTypeEnu.out_repair]: answer,
  [billTypeEnu.check]: transfer(billTypeEnu.check),
  [billTypeEnu.patrol]: transfer(billTypeEnu.patrol),
  [billTypeEnu.preserve]: transfer(billTypeEnu.preserve),
}

export const pickerMode = (type?: string): PickerMode =>
  modes[Number(type)] ?? { ...colleagues, showState: true }
