/*
 * Turns inspection plans, groups and task items of the world into the records that the app
 * receives. Small builders shape a device, a member, a group or an item; planDetail and taskItem
 * combine them, starting from the fields common to all plans and then branching on the type. The
 * world is only read here, but lists such as the pictures are passed on without copying.
 */
import type * as api from '@/common/api'
import { billTypeEnu } from '@/common/constant/documents'
import { taskItemResultEnu } from '@/common/constant/plan'
import { ownFiles } from './paths'
import type { User } from './world'
import type { Device } from './world/devices'
import type { Inspection, InspectionGroup, InspectionItem, InspectionTask } from './world/inspections'

/* What the backend answers about inspections. Preserve names some fields otherwise. */

export const shownDevice = ({ assetId, drawPath, deviceName, assetNumber }: Device) => ({
  assetId,
  drawPath,
  deviceName,
  assetNumber,
})

export const planRow = ({ id, planId, planName, device }: Inspection) => ({
  id,
  planId,
  planName,
  ...shownDevice(device),
})

export const groupRow = ({ planId }: Inspection, { planGroupId, planGroupName, items }: InspectionGroup) => ({
  planId,
  planGroupId,
  planGroupName,
  itemSum: items.length,
})

/**
 * Derives stable values from the userId: 1011 gets picture 3 (1011 % 6) and a total of 4.1 ((40 +
 * 1) / 10). Users without adeptDomain get neither total nor repUserType.
 */
const member = ({ userId, nickname, realName, phone, organName, adeptDomain }: User): api.PlanMember => ({
  userId,
  nickname,
  realName,
  phone,
  headUrl: `${ownFiles}pictures/people/${userId % 6}.svg`,
  ...(adeptDomain && { total: (40 + (userId % 10)) / 10, repUserType: [organName === '电修班' ? 2 : 1] }),
})

export function planDetail(plan: Inspection): api.InspectionPlan | api.PreservePlan {
  const { type, id, planId, planName, state, membType, members, device, groups } = plan
  const common = {
    id,
    planId,
    planName,
    membType,
    userInfos: membType ? undefined : members.map(member),
    planGroups: groups.map(group => groupRow(plan, group)),
  }
  // A truthy membType means that the department of the device has the plan, so its name takes the
  // place of the list of members.
  const department = membType ? device.organName : undefined
  const planDevice = { ...shownDevice(device), useOrganId: device.organId }
  // Preserve plans carry the device fields at the top level; the others nest them in
  // planRefDevice.
  if (type === billTypeEnu.preserve)
    return { ...common, ...planDevice, planState: state, membName: department }
  const planRefDevice = { ...planDevice, useOrganName: device.organName }
  return { ...common, planRefDevice, state, organName: department }
}

/**
 * The undefined after the spread hides the item's own complaint, and JSON leaves such a field out.
 */
export const planItem = (plan: Inspection, item: InspectionItem) => ({
  ...item,
  complaint: undefined,
  assetId: plan.device.assetId,
})

/** An item that is or was due, with its result. */
export function taskItem(task: InspectionTask, confirmers: User[]) {
  const { plan, group, item, executor, taskItemId, id, dueStartTime, dueEndTime } = task
  const { itemState, resultState, annotation, actFinishTime, taskUsedTime, picList, videoList } = task
  const common = {
    ...planItem(plan, item),
    taskItemId,
    id,
    planGroupName: group.planGroupName,
    dueStartTime,
    dueEndTime,
    itemState,
    resultState,
    annotation,
    userName: executor?.nickname,
    picList,
    videoList,
  }
  // Here the finish time goes out as finishTime and updateTime, and the first picture and video
  // are also given singly.
  if (plan.type === billTypeEnu.preserve) {
    return {
      ...common,
      picture: item.schematic && plan.device.drawPath,
      finishTime: actFinishTime,
      updateTime: actFinishTime,
      usedTime: taskUsedTime,
      approveMan: confirmers.map(user => user.userId),
      pic: picList?.[0],
      video: videoList?.[0],
    }
  }
  // What was written down wins. Without it only a normal result gets a text, and any other stays
  // undefined.
  const executeResult = annotation || (resultState === taskItemResultEnu.normal ? '正常' : undefined)
  return { ...common, executeResult, actFinishTime, realEndTime: actFinishTime, taskUsedTime }
}
