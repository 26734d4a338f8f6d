/*
 * Generates the approvals of a park operator in three blocks, one for each standing, by repeating
 * a short list of seeds. Most items only borrow an order for its device name, but waiting ones
 * about a repair are tied to a real order under way: ask writes the request into that order, and
 * isSettled later reads the answer from it. The orders must therefore exist first, and creating
 * the approvals changes them.
 */
import type { AdminApproval, AdminApprovalDocument } from '@/common/api'
import { outRepairStatusEnu } from '@/common/constant/repairStatus'
import { company } from './company'
import type { OutRepair } from './outRepairs'
import { hoursAgo } from './time'

/** What a park operator has to do with an item: it waits for him, he has handled it, or he started it. */
type Standing = 'waiting' | 'handled' | 'started'

interface OperatorApproval extends AdminApproval {
  extJson: AdminApprovalDocument
  standing: Standing
  createdTime: string
  createdBy: string
  /** Whether it has been settled on the page of its document. */
  isSettled?: () => boolean
}

type Seed = [typeId: number, state: number, content: string, yuan?: number, subBillType?: number]

const seeds: Seed[] = [
  [16, 7, '角接触球轴承 2套', 1240],
  [23, 1, '起重配件'],
  [24, 7, '主轴动平衡需要专用仪器'],
  [16, 8, '伺服驱动器 1台', 4200],
  [22, 1, '直线导轨滑块 4只'],
  [16, 1, '滚珠丝杠 1根', 2850, 1],
  [35, 1, '等待轨道配件到货'],
  [16, 9, '液压滤芯 6只', 504],
  [24, 11, '现场缺少起吊设备'],
  [22, 10, '同步带 2根'],
  [16, 1, '编码器电缆 3根', 870, 3],
  [23, 10, '电气元件'],
  [24, 1, '需要厂家工程师协助', 600],
  [24, 5, '客户现场较远，申请转给就近的维修员'],
]

const applicants =
  '樊景澄 卓云帆 宁守诚 邬青松 冷星河 戈向阳 莫怀远 栾承志 曲长风 蔺海平 仇正林 池明远 牧远山 鲁定波 靳松年 郝立新 庞启明'.split(
    ' ',
  )

const standings: [standing: Standing, count: number][] = [
  ['waiting', 24],
  ['handled', 23],
  ['started', 21],
]

/** Lets a repairman ask for a break, or for the order to go to a colleague; answers whether he has his answer. */
function ask(order: OutRepair, isHang: boolean, reason: string, time: string) {
  if (isHang) order.hangInfo = { reason, hangTime: time, isAsked: true }
  else order.transferReason = reason
  // Reads the order at each call, so the approval counts as settled once decideHang,
  // decideSuccessor or finishWork has cleared the request, whichever page that happened on.
  return () => !(isHang ? order.hangInfo?.isAsked : order.transferReason)
}

/** The documents that pass through the hands of a park operator. */
export function createOperatorApprovals(outRepairs: OutRepair[]): OperatorApproval[] {
  const { wait_repair, repairing } = outRepairStatusEnu
  // Among the 24 waiting items, indexes 6, 13 and 20 are about a repair: a break, a transfer, a
  // break. createOutRepairs makes its wishes for the first three of the same orders in that
  // sequence. Changing the seeds, the count or this filter can put both kinds of request on one
  // order, or run out of orders.
  const underWay = outRepairs.filter(
    ({ state, orderType }) => orderType === 2 && (state === wait_repair || state === repairing),
  )
  return standings.flatMap(([standing, count], block) =>
    Array.from({ length: count }, (_, index) => {
      const [typeId, state, content, yuan, subBillType] = seeds[index % seeds.length]
      const createdTime = hoursAgo(2 + (index + block * 8) * 9)
      // Blocks lie 100 apart, so ids stay unique while a count is at most 100: waiting starts at
      // 7951, handled at 8051, started at 8151.
      const id = 7951 + block * 100 + index
      const isRepair = typeId === 35 || (typeId === 24 && state === 5)
      const isAsked = isRepair && standing === 'waiting'
      // shift takes each order only once, so no two requests share one. Other items pick by index
      // and leave the order untouched.
      const order = isAsked ? underWay.shift()! : outRepairs[index % outRepairs.length]
      const { realName = applicants[(index + block) % applicants.length], teamName = '拓锋机床维修队' } =
        (isAsked && order.repairer) || {}
      const createdBy = standing === 'started' ? '程若溪' : realName
      // Repeats the same few values under the many names used for the different document types.
      // Amounts differ in unit: 1240 yuan stays 1240 in totalTruePrice and auditPrice but becomes
      // 124000 in totalPrice. The order's state in extJson is a copy from creation and doesn't
      // follow later steps, unlike isSettled.
      return {
        toDoListId: id + 1000,
        toDoId: isRepair ? order.id : id,
        typeId,
        state,
        standing,
        createdTime,
        createdBy,
        isSettled: isAsked ? ask(order, typeId === 35, content, createdTime) : undefined,
        extJson: {
          id: isRepair ? order.id : id,
          ...(isRepair && { orderType: order.orderType, state: order.state }),
          stockId: id,
          orderHelpId: id,
          companyName: company.companyName,
          applyUnit: company.companyName,
          repairTeamName: teamName,
          teamName,
          deviceName: order.deviceName,
          supplyUserName: createdBy,
          userName: createdBy,
          repUserName: createdBy,
          applicant: createdBy,
          applicationTime: createdTime,
          applicantTime: createdTime,
          applyTime: createdTime,
          createdTime,
          content,
          reason: '设备维修领用',
          applyReason: content,
          helpReason: content,
          transferReason: content,
          subBillType,
          totalTruePrice: yuan,
          auditPrice: yuan,
          totalPrice: yuan && yuan * 100,
          urgency: (index % 3) + 1,
          urgencyName: ['特急', '紧急', '常规'][index % 3],
        },
      }
    }),
  )
}
