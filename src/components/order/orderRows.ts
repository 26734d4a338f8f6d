import type { AdminRepairRow, CompletionRecord, RepairOrder, RepairOrderRow } from '@/common/api'
import {
  outRepairStatusEnu,
  overdueLevelMap,
  repairAllStatusMap,
  repairStateMap,
  repairStatusEnu,
} from '@/common/constant'
import { overdueLabel, timeObjFormat } from '@/common/help'
import { rows, type DisplayRow } from '@/common/service'
import { parseTime } from '@/common/utils'
import type { OrderCard } from '@/components/list/orderTable'

/* What is told of an in-house order, wherever it is shown. */

/* On the cards of lists */

/** `ofDevice`: among the orders of one device, which the fault tells apart. */
export const orderCard = (order: RepairOrderRow, { ofDevice = false } = {}): OrderCard => ({
  title: order.repNumber,
  lead: ofDevice ? '故障描述' : '设备名称',
  label: repairStateMap.label(order.state),
  rows: rows({
    设备名称: order.deviceName,
    故障描述: { content: order.faultDesc, line: ofDevice ? undefined : 1 },
    报修时间: timeObjFormat(order.createdTime),
    维修期限: { content: timeObjFormat(order.repExpEndTime), tone: 'blue' },
    设备部门: { content: order.organName, show: !ofDevice },
  }),
})

const hung: number[] = [outRepairStatusEnu.hang, repairStatusEnu.hang]

const minute = 60_000

/** Operators see the orders of all companies, those to outside providers among them. */
export function operatorsCard({
  state,
  overdueLevel = -1,
  overdueTime = 0,
  ...order
}: AdminRepairRow): OrderCard {
  const level = overdueLevelMap.label(overdueLevel)
  return {
    title: order.repNumber,
    lead: '设备名称',
    label: repairAllStatusMap.label(state),
    rows: rows({
      设备名称: order.deviceName,
      企业名称: order.companyName,
      报修时间: {
        content: order.createdTime,
        badge: level && { ...overdueLabel(overdueTime * minute), tone: level.tone },
      },
      挂起原因: { content: order.hangReason, show: hung.includes(state) },
    }),
  }
}

/* In the sections of its page */

const subtypes: Record<number, string | undefined> = { 1: '维修单', 2: '维护单' }

interface BaseInfoOptions {
  /** The company knows only one kind of order. */
  hidesKind?: boolean
  /** A button behind the deadline. */
  deadlineAction?: DisplayRow['action']
}

export const baseInfo = (order: RepairOrder, { hidesKind, deadlineAction }: BaseInfoOptions = {}) =>
  rows({
    类型: { content: subtypes[order.subtype], show: !hidesKind },
    是否停机: order.haltFlag > 0 ? '否' : '是',
    维修期限: { content: order.repExpEndTime, action: deadlineAction },
    维修人员: order.userInfo?.nickname,
    维修协助人: order.helpNames,
    故障描述: order.faultDesc,
    报修录音: {
      type: 'voice',
      content: order.voiceFiles?.[0]?.viewPath,
      show: order.voiceFiles?.[0]?.viewPath,
    },
    图片: { type: 'image', content: order.repairFiles },
    审批失败原因: { content: order.comments, show: order.comments },
  })

export const repairInfo = (record: CompletionRecord) =>
  rows({
    取消原因: { content: record.cancelReason, show: record.cancelReason },
    取消时间: { content: record.cancelTime, show: record.cancelTime },
    失败原因: { content: record.remark, tone: 'red', show: record.remark },
    维修记录: record.repRecordDesc,
    图片: { type: 'image', content: record.files },
  })

export const repairCancelInfo = ({ cancelReason, cancelTime }: RepairOrder) =>
  rows({ 取消原因: cancelReason, 取消时间: cancelTime && parseTime(cancelTime) })
