import { outRepairStatusEnu as state } from '@/common/constant'
import type { OutRepairView } from '@/common/service'

const rectify = '质保期内如有质量问题，可免费要求师傅进行一次整改'
const thanks = '您的订单已完成，请您对师傅进行评价，感谢您的使用！'

const tips: Partial<Record<number, string>> = {
  [state.wait_audit]: '此维修单需要企业内部进行审批',
  [state.wait_assign]: '此维修单需要指定维修单的验收人',
  [state.wait_receive]: '您的维修需求已经推送给企业的维修服务团队，请您耐心等待……',
  [state.wait_repair]: '师傅正在火速前往维修现场，请您耐心等待',
  [state.transferring]: '师傅无法完成维修订单，正在申请维修团队内部转派，请耐心等待',
  [state.repairing]: '师傅正在进行维修服务，请您耐心等待~',
  [state.wait_rectify]: '此订单验收未通过，师傅需要进行整改',
  [state.rectifying]: '师傅正在努力进行整改，请您耐心等待~',
  [state.complete_warranty]: rectify,
  [state.timeout_warranty]: rectify,
  [state.complete]: thanks,
  [state.timeout]: thanks,
  [state.repair_fail]: '很遗憾，您此次的维修服务单未能顺利验收通过，我们将继续努力，期待下一次合作~',
  [state.audit_fail]: '此维修单企业内部审批失败',
}

/** Codes of the service log. */
const cancelledByPlatform = 12
const rectificationAsked = 13

/** A sentence about an order, some of whose words stand out. */
type Tip = readonly (string | { strong: string })[]

/** What an order's state means for the person who looks at it. What others have typed is text like any other. */
export function stateTip(order: OutRepairView): Tip {
  const isMaker = order.view === 'manufacturerTamsel'
  const hasHappened = (event: number) => order.serveRecord?.records?.some(one => one.state === event)

  if (order.state === state.wait_check) {
    const work = order.recExpEndTime ? '整改' : '维修'
    return [`师傅已经完成${work}服务，${isMaker ? '等待客户' : '请您'}进行验收`]
  }
  if (order.state === state.wait_receive && !order.isFullRepair) {
    if (!order.quotationInfos.length)
      return [
        isMaker
          ? '客户的维修需求已经推送给附近的维修师傅，请耐心等待……'
          : '您的维修需求已经推送给附近的维修师傅，请您耐心等待……',
      ]
    return [
      '师傅到场正式维修前，客户',
      { strong: '无需支付任何费用' },
      '；\n订单报价仅为初步估计的参考价格，实际维修服务费用需要师傅到达现场完成维修后，根据现场情况调整报价后， ',
      order.isAfterSales ? '由设备厂家支付' : '客户进行支付。',
    ]
  }
  if (order.state === state.hang) return [`该维修订单已被挂起，挂起原因：${order.hangInfo?.reason ?? ''}`]
  if (order.state === state.wait_rectify && hasHappened(rectificationAsked)) return ['质保期内客户要求整改']
  if (order.state === state.cancel)
    return [`${hasHappened(cancelledByPlatform) ? '平台' : '您'}已取消此服务订单`]
  return [tips[order.state] ?? '']
}
