import {
  billTypeEnu,
  dailyPeriodTypeEnu,
  dailySkipDaysEnu,
  pendingTypeEnu,
  planPeriodTypeEnu,
  runStateMap,
  warnStateMap,
  type StateCode as Code,
} from '@/common/constant'

type Texts = Readonly<Record<number, string>>

const find = (texts: Texts, code: Code): string | undefined => texts[code as number]

/** The text of a code; nothing for a code that the table lacks. */
const textOf = (texts: Texts) => (code: Code) => find(texts, code)

export const coverPlanPeriodType = textOf({
  [planPeriodTypeEnu.daily]: '日常',
  [planPeriodTypeEnu.regular]: '定期',
})

export const coverDailyPeriodType = textOf({
  [dailyPeriodTypeEnu.day]: '天',
  [dailyPeriodTypeEnu.week]: '周',
  [dailyPeriodTypeEnu.month]: '月',
  [dailyPeriodTypeEnu.quarterly]: '季',
  [dailyPeriodTypeEnu.year]: '年',
})

export const coverPreserveType = textOf({
  0: '例行保养',
  1: '故障保养',
  2: '定期保养',
  3: '停放保养',
  4: '走合期保养',
  5: '换季保养',
  6: '工作转移保养',
})

export const coverProductType = textOf({ 0: '自制', 1: '外购' })

export const coverUsageType = textOf({ 0: '通用', 1: '专用' })

export const formatRunState = (code: Code, fallback = '-') => runStateMap.label(code)?.title ?? fallback

export const formatWarnState = (level: Code) => warnStateMap.label(level)?.title ?? '-'

export function formatWarnLabel(level: Code) {
  const degree = warnStateMap.label(level)?.title
  return degree && Number(level) ? `${degree}预警` : '正常'
}

const skipDays: Texts = {
  [dailySkipDaysEnu.sunday]: '每周天',
  [dailySkipDaysEnu.monday]: '每周一',
  [dailySkipDaysEnu.tuesday]: '每周二',
  [dailySkipDaysEnu.wednesday]: '每周三',
  [dailySkipDaysEnu.thursday]: '每周四',
  [dailySkipDaysEnu.friday]: '每周五',
  [dailySkipDaysEnu.saturday]: '每周六',
}

/** The weekdays of day codes joined by ",". */
export const coverDailySkipDays = (codes?: string | number | null) =>
  codes ? String(codes).split(',').map(textOf(skipDays)).join(',') : undefined

/** What a to-do asks for, by what it waits for and the type of its document. */
const approveTitles = new Map<number, Texts>([
  [
    pendingTypeEnu.pending,
    {
      [billTypeEnu.device]: '设备台账待审批',
      [billTypeEnu.verification]: '检定计划待审批',
      [billTypeEnu.check]: '点检计划待审批',
      [billTypeEnu.patrol]: '巡检计划待审批',
      [billTypeEnu.preserve]: '保养计划待审批',
      [billTypeEnu.repair]: '新建维修待审批',
      [billTypeEnu.maintenance]: '新建维护待审批',
      [billTypeEnu.product]: '备件录入审批',
      [billTypeEnu.stock_out]: '备件出库审批',
      [billTypeEnu.stock_in]: '备件入库审批',
      [billTypeEnu.out_repair]: '委外维修审批',
    },
  ],
  [
    pendingTypeEnu.acceptance,
    {
      [billTypeEnu.preserve]: '保养结果待验收',
      [billTypeEnu.repair]: '维修单待验收',
      [billTypeEnu.maintenance]: '维护单待验收',
      [billTypeEnu.out_repair]: '委外维修验收',
    },
  ],
  [
    pendingTypeEnu.distribution,
    {
      [billTypeEnu.repair]: '维修单待分配',
      [billTypeEnu.maintenance]: '维护单待分配',
      [billTypeEnu.out_repair]: '指定委外维修验收人',
    },
  ],
  [pendingTypeEnu.hang, { [billTypeEnu.repair]: '维修单挂起待审批' }],
  [
    pendingTypeEnu.transfer,
    {
      [billTypeEnu.check]: '点检计划转派待审批',
      [billTypeEnu.patrol]: '巡检计划转派待审批',
      [billTypeEnu.preserve]: '保养计划转派待审批',
    },
  ],
  [pendingTypeEnu.support, { [billTypeEnu.repair]: '内部维修协助申请' }],
  [pendingTypeEnu.assign, { [billTypeEnu.production]: '产品维修待指派' }],
  [pendingTypeEnu.payment, { [billTypeEnu.production]: '产品维修待支付' }],
])

export const coverApproveTaskTitle = (pendingType: Code, billType: Code) =>
  find(approveTitles.get(Number(pendingType)) ?? {}, billType) ?? null
