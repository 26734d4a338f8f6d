import type { CompletionRecord, RepairOrder } from '@/common/api'
import { rows, type DisplayRow } from '@/common/service'
import { parseTime } from '@/common/utils'

/* What the sections of an in-house order tell. */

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
