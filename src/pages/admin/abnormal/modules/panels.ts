import type { getPurchaseStatistic, WorkBenchStatistic } from '@/common/api'
import { outRepairStateMap, overdueLevelMap, purchaseStateMap } from '@/common/constant'
import { imageHelper } from '@/common/image'
import type { Figure } from '@/components/card/FigureRow.vue'
import { openPage } from '@/router'

type PurchaseStatistic = Awaited<ReturnType<typeof getPurchaseStatistic>>

/** What is late or unfinished of one kind: its numbers lead to the list behind them. */
export interface Panel {
  title: string
  icon: string
  overdue: Figure[]
  unfinished: Figure[]
}

/* The states with the fields that count their orders. */

const repairStates = [
  ['wait_receive', 'waitReceive'],
  ['wait_repair', 'waitRepair'],
  ['repairing', 'repairing'],
  ['hang', 'hang'],
  ['wait_rectify', 'waitRectify'],
  ['rectifying', 'rectifying'],
  ['wait_check', 'waitCheck'],
  ['transferring', 'transfer'],
] as const

const purchaseStates = [
  ['confirming', 'waitConfirmNum'],
  ['waiting', 'waitPurchaseNum'],
  ['auditing', 'auditingNum'],
  ['buying', 'purchasingNum'],
] as const

export function repairPanel(statistic?: WorkBenchStatistic): Panel {
  const { codes, label } = outRepairStateMap
  return {
    title: '维修服务',
    icon: imageHelper.abnormalRepairIcon,
    overdue: overdueLevelMap.options().map(({ text, value }, index) => ({
      label: text,
      tone: overdueLevelMap.label(value)?.tone,
      count: statistic?.countByLevel?.[index],
      click: () => void openPage('adminOutRepairList', { overdueLevel: value }),
    })),
    unfinished: repairStates.map(([name, field]) => ({
      label: label(codes[name])!.title,
      count: statistic?.[field],
      click: () => void openPage('adminOutRepairList', { states: codes[name] }),
    })),
  }
}

export function purchasePanel(statistic?: PurchaseStatistic): Panel {
  const { codes, label } = purchaseStateMap
  const open = (query: object) => void openPage('adminPurchaseOrder', { ...query, source: 'back' })
  return {
    title: '备件采购',
    icon: imageHelper.abnormalSpareIcon,
    overdue: [
      { label: '逾期', tone: 'red', count: statistic?.overdueNum, click: () => open({ overdueState: 2 }) },
    ],
    unfinished: purchaseStates.map(([name, field]) => ({
      label: label(codes[name])!.title,
      count: statistic?.[field],
      click: () => open({ state: codes[name] }),
    })),
  }
}
