import type { AdminApproval, AdminApprovalDocument } from '@/common/api'
import { rows, type DisplayRow } from '@/common/service'
import { openPage } from '@/router'

interface ApprovalCard {
  title: string
  rows: DisplayRow[]
  open: () => void
}

type Kind = (approval: AdminApproval & { extJson: AdminApprovalDocument }) => ApprovalCard

/** What is pending, where several kinds know it. */
const auditing = 1
const receiving = 9
const confirming = 7
const transferring = 5

/** Parts of a purchase that are approved one by one, by `subBillType`. */
const purchaseParts: Record<number, string | undefined> = {
  1: '请购审批',
  2: '用印审批',
  3: '付款审批',
  4: '核销审批',
}
const purchaseTitles: Record<number, string | undefined> = {
  [confirming]: '备件采购确认',
  8: '备件预采购',
  [auditing]: '备件采购审批',
  [receiving]: '备件采购收货',
}

const purchase: Kind = ({ state, extJson: order }) => {
  const { subBillType = 0, auditPrice } = order
  const part = state === auditing ? purchaseParts[subBillType] : undefined
  const isOffline = subBillType > 1 && auditPrice != null
  return {
    title: part ? `备件采购-${part}` : (purchaseTitles[state] ?? '采购'),
    rows: rows({
      申请人: order.supplyUserName,
      申请单位: order.applyUnit,
      申请时间: order.applicationTime,
      合计金额: {
        content: order.totalTruePrice,
        show: state === receiving || (state === auditing && !part),
      },
      审批金额: { content: isOffline ? `${auditPrice}（线下采购）` : auditPrice, show: part },
      采购内容: { content: order.content, show: state !== confirming },
    }),
    open: () => openPage('purchaseOrderDetail', { source: 'back', id: order.id }),
  }
}

/** The title of a stock document: 1 waits for approval, 10 for the goods. */
const stockTitle = (word: string, state: number) =>
  state === auditing ? `${word}审批` : state === 10 ? `备件${word}` : word

const stockIn: Kind = ({ state, extJson: document }) => ({
  title: stockTitle('入库', state),
  rows: rows({ 申请人: document.userName, 申请时间: document.applicantTime, 备件类别: document.content }),
  open: () => openPage('adminSpareStockInDetail', { id: document.stockId }),
})

const stockOut: Kind = ({ state, extJson: document }) => ({
  title: stockTitle('出库', state),
  rows: rows({
    领用人: document.userName,
    领用原因: document.reason,
    申请时间: document.applicantTime,
    出库内容: document.content,
  }),
  open: () => openPage('adminSpareStockOutDetail', { id: document.stockId }),
})

const helpTitles: Record<number, string | undefined> = {
  [confirming]: '平台协助确认',
  11: '平台协助处理',
  [auditing]: '平台协助审批',
}

/** A repair team asks the platform for help, or wants to hand its order over. */
const help: Kind = ({ state, extJson: request }) =>
  state === transferring
    ? {
        title: '转单审核',
        rows: rows({
          申请人: request.repUserName,
          申请团队: request.repairTeamName,
          申请时间: request.applyTime,
          申请原因: request.transferReason,
        }),
        open: () => openRepair(request, request.id),
      }
    : {
        title: helpTitles[state] ?? '协助转单',
        rows: rows({
          申请人: request.supplyUserName,
          申请团队: request.repairTeamName,
          申请时间: request.createdTime,
          申请原因: request.helpReason,
          客户企业: request.companyName,
          金额: {
            content: (request.totalPrice ?? 0) / 100,
            show: state === auditing && request.totalPrice,
          },
        }),
        open: () => openPage('adminAssistDetail', { id: request.orderHelpId }),
      }

const suspension: Kind = ({ toDoId, extJson: order }) => ({
  title: '维修单挂起确认',
  rows: rows({
    设备名称: order.deviceName,
    报修企业: order.companyName,
    维修团队: order.teamName,
    申请原因: order.applyReason,
    申请人: order.applicant,
    申请时间: order.applicationTime,
  }),
  open: () => openRepair(order, toDoId),
})

const openRepair = ({ orderType, state }: AdminApprovalDocument, id?: AdminApproval['toDoId']) =>
  openPage('outRepairDetail', { orderType, state, id, sourceSystem: 'admin' })

/** By the bill types that each of them has. */
const kinds: [kind: Kind, types: readonly number[]][] = [
  [purchase, [16, 19, 20, 27, 28, 29]],
  [stockOut, [22]],
  [stockIn, [23]],
  [help, [24, 30]],
  [suspension, [35]],
]

/** What the card of an approval shows and where it leads; nothing for a kind that the app doesn't know. */
export const approvalCard = (approval: AdminApproval) =>
  kinds.find(([, types]) => types.includes(Number(approval.typeId)))?.[0]({
    ...approval,
    state: Number(approval.state),
    extJson: approval.extJson ?? {},
  })

const typesOf = (...named: Kind[]) =>
  kinds.flatMap(([kind, types]) => (!named.length || named.includes(kind) ? types : [])).join(',')

export const categories = [
  { name: '全部', typeIds: typesOf(), count: 'toDoListAll' },
  { name: '采购', typeIds: typesOf(purchase), count: 'toDoListPurchase' },
  { name: '出入库', typeIds: typesOf(stockOut, stockIn), count: 'toDoListStock' },
  { name: '维修', typeIds: typesOf(help, suspension), count: 'toDoListRepairAssistant' },
] as const
