import * as api from '@/common/api'
import { approveStatusEnu, billStateMap, billTypeEnu, outRepairStatusEnu } from '@/common/constant'
import * as service from '@/common/service'
import { text } from '@/common/text'
import { fromCents, toCents } from '@/common/utils'
import { approvalActions } from '@/components/document/approvalActions'
import type { DocumentAction } from '@/components/document/documentAction'
import { GivenUp } from '@/components/form/useTask'
import { askFirst } from '@/components/popup/askFirst'
import { navigateHelper, openPage } from '@/router'
import { markPage, showActionSheet, toast } from '@/runtime'
import { mayOpen } from '@/session/guard'
import { useAuthStore } from '@/store/modules/authStore'
import { useLoginStore } from '@/store/modules/loginStore'

export type Order = service.OutRepairView & {
  /** Decides on the order in its present state; nothing until that is known. */
  isApproveman?: boolean
  pendingTaskId?: api.Id
}

type Action = DocumentAction<Order>

export interface CancelReasons {
  cancelReason: string
  otherCancelReason: string
}

interface OrderTools {
  /** Confirms an acceptance or a refusal; nothing when the person turns back. */
  askCheck: (checkStatus: number) => Promise<{ remark?: string } | undefined>
  /** Asks why the order is cancelled, and sends it. */
  cancel: (send: (reasons: CancelReasons) => Promise<unknown>) => Promise<unknown>
  /** Opens the operator's decision on a transfer. */
  reviewTransfer: () => void
}

const state = outRepairStatusEnu
const { approved, rejected } = approveStatusEnu
const underWay = [state.wait_repair, state.repairing, state.wait_rectify, state.rectifying]
const withHang = [...underWay, state.hang]
const warranty = [state.complete_warranty, state.timeout_warranty]
const completed = [...warranty, state.complete, state.timeout]

const { unpaid, paid, settling, expired, closed } = billStateMap.codes
/** Paid, or to be settled between the platform and the maker. */
const isPaidFor = (bill?: api.BillSummary | null) => bill?.state === paid || bill?.state === settling

async function mustPay({ isAfterSales, isFullRepair, billInfos }: Order) {
  const bill = billInfos?.base
  if (isAfterSales || isFullRepair || isPaidFor(bill)) return false
  // A transfer may have arrived since the order came on screen.
  return !bill || !isPaidFor(await api.getOrderInfo({ id: bill.id }))
}

const queryOf = ({ id, deviceInfo }: Order) => ({
  id,
  assetId: deviceInfo.assetId,
  type: billTypeEnu.out_repair,
})

const openBill = ({ isAfterSales, billView, state, billInfos }: Order) =>
  openPage('quicklyOrderInfo', { isAfterSales, sourceSystem: billView, state, id: billInfos?.base?.id })

/** Decides on the repairman's wish to interrupt the work. */
const reviewHang: Action = {
  title: '挂起确认',
  states: underWay,
  when: order => order.hangInfo?.showAuditHangButton,
  async run({ orderId, hangInfo }) {
    const choice = await showActionSheet({
      title: '挂起确认',
      content: `师傅申请维修单挂起，请确认\n申请原因：${hangInfo?.reason ?? ''}`,
      items: ['通过', '拒绝'],
    })
    if (choice < 0) throw new GivenUp()
    await api.auditApplyHang({ orderId, approveStatus: choice ? rejected : approved })
    toast(choice ? '拒绝挂起成功' : '通过挂起成功')
  },
}

async function applySpares(order: Order) {
  const isHere = markPage()
  const choice = await showActionSheet({
    title: text.applyParts,
    items: ['向平台申请（推荐）', '向企业申请'],
  })
  if (choice < 0) throw new GivenUp()
  if (choice === 1) return openPage('applyParts', queryOf(order))
  const { tenantId = '' } = useLoginStore().userInfo
  const flow = await api.getNewApprovalData({
    billType: billTypeEnu.purchase,
    teamTenantId: tenantId,
    subBillType: 1,
  })
  if (!isHere()) return
  if (flow?.subFlows) openPage('applyPlatParts', queryOf(order))
  else toast('平台未向维修团队开放备件采购申请，请联系管理员')
}

function applyInvoice({ id, repNumber, billInfos, customerInfo }: Order) {
  const bills = [billInfos?.base, ...(billInfos?.products ?? [])]
    // Nobody pays these any more.
    .filter(bill => bill?.state !== expired && bill?.state !== closed)
  openPage('applyInvoice', {
    billId: id,
    billCode: repNumber,
    billTypeIndex: 100,
    invoicePrice: fromCents(bills.reduce((sum, bill) => sum + toCents(bill?.totalPrice), 0)),
    tenantId: customerInfo.tenantId,
    tenantName: customerInfo.companyName,
    tenantType: 5,
  })
}

/** What the customer may do, and what the park operator may. The maker of the device only looks on. */
export function outRepairActions({
  askCheck,
  cancel,
  reviewTransfer,
}: OrderTools): Record<service.OrderView, Action[]> {
  const auth = useAuthStore()
  const isApprover = (order: Order) => order.isApproveman
  const isPrincipal = (order: Order) => order.isPrincipalUser

  async function check(order: Order, checkStatus: number) {
    const answer = await askCheck(checkStatus)
    if (!answer) throw new GivenUp()
    const isHere = markPage()
    const isUnpaid = checkStatus === 1 && (await mustPay(order))
    if (!isHere()) throw new GivenUp()
    if (!isUnpaid) {
      await api.acceptOutRepair({ id: order.id, checkStatus, ...answer })
      return toast('提交成功!')
    }
    await askFirst({ content: '请先完成报价单的支付，再进行验收', confirmText: '前往支付' })
    if (order.billInfos?.base) openBill(order)
    else toast('暂无账单信息')
  }

  const tamsel: Action[] = [
    ...approvalActions<Order>(state.wait_audit, api.auditOutRepair, text.approveSuccess, text.closeRepair),
    {
      title: '指定验收人',
      states: [state.wait_assign],
      when: isApprover,
      run: order => openPage('assign', queryOf(order)),
    },
    reviewHang,
    {
      title: '催促师傅',
      states: underWay,
      when: order =>
        !order.isFullRepair || ((order.isPrincipalUser || order.isSponsor) && auth.outRepairUrgeAuth),
      run: ({ id }) => api.urgeOrder({ id }),
      done: '催促师傅成功',
    },
    {
      title: '支付账单',
      states: [state.wait_check],
      when: order => order.billInfos?.base?.state === unpaid && !order.isAfterSales,
      run: openBill,
    },
    { title: '验收通过', states: [state.wait_check], when: isPrincipal, run: order => check(order, 1) },
    { title: '验收不通过', states: [state.wait_check], when: isPrincipal, run: order => check(order, 2) },
    {
      title: '领取备件',
      when: ({ isFullRepair, productInfo }) =>
        isFullRepair ? productInfo?.enableReceive : productInfo?.isConfirmReceipt,
      run: order =>
        order.isFullRepair
          ? openPage('receiveParts', queryOf(order))
          : openPage('quicklyRepairSureGoods', { id: order.id }),
    },
    {
      title: text.applyParts,
      states: withHang,
      when: order => order.isFullRepair && order.isPrincipalUser,
      run: applySpares,
    },
    {
      title: '转应急维修',
      states: withHang,
      when: order => order.showToRetailButton,
      async run({ id }) {
        await askFirst({
          content: '申请转为应急维修，将向平台的维修员发布订单。报修成功后，该订单将被取消。确认继续申请？',
          confirmText: '继续申请',
        })
        openPage('quicklyNewRepairByCompany', { orderId: id, repServType: 2 })
      },
    },
    {
      title: '立即评价',
      states: [...completed, state.repair_fail],
      when: order => order.showScoreButton,
      run: ({ orderId, isFullRepair }) =>
        openPage('evaluateRepairOrder', {
          orderId,
          source: isFullRepair ? 'company' : 'lightweight',
          type: 'new',
        }),
    },
    {
      title: '发起整改',
      states: warranty,
      when: isPrincipal,
      reason: { title: '将由当前维修人员进行整改', hint: '请输入整改原因' },
      run: ({ id }, remark) => api.rectifyOutRepair({ id, remark }),
      done: '发起整改成功',
    },
    {
      title: '申请取消',
      isPlain: true,
      states: [state.wait_receive, state.wait_check, ...underWay],
      when: order => !order.isFullRepair,
      run: ({ id }) => cancel(reasons => api.quicklyCancelOrder({ id, ...reasons })),
      done: '操作成功',
    },
    {
      title: '联系客服',
      when: () => mayOpen('serviceSystem'),
      states: [state.wait_receive, state.wait_check, ...withHang, ...completed],
      run: ({ id, state, orderType }) =>
        openPage('serviceSystem', { callback: navigateHelper.outRepairDetail, id, state, orderType }),
    },
    { title: '申请开票', when: order => order.showApplyInvoiceButton, run: applyInvoice },
    {
      title: '查看发票',
      when: order => order.showViewInvoiceButton,
      run: ({ invoiceInfo }) => openPage('invoiceInfo', { id: invoiceInfo?.invoiceId }),
    },
  ]

  const admin: Action[] = [
    {
      title: '审核转单',
      permission: 457,
      states: underWay,
      when: order => order.transferFlag === 1,
      run: reviewTransfer,
    },
    reviewHang,
  ]
  return { tamsel, admin, manufacturerTamsel: [] }
}
