import type { AdminApproval, AdminApprovalDocument, Id } from '@/common/api'
import {
  approveTypeMap,
  billTypeEnu,
  documentName,
  operatorApprovals,
  operatorStepEnu,
  type DocumentName,
} from '@/common/constant'
import { rows, type DisplayRow } from '@/common/service'
import { showYuan } from '@/common/utils'
import { documentPage, openPage, type QueryParams } from '@/router'

interface ApprovalCard {
  title: string
  rows: DisplayRow[]
  /** What the document's page is opened with. */
  query: QueryParams
  /** Bill type of the document to open, where it isn't the one that waits. */
  type?: number
}

type Kind = (approval: AdminApproval & { extJson: AdminApprovalDocument }) => ApprovalCard

const step = operatorStepEnu

const purchaseTitles: Record<number, string | undefined> = {
  [step.confirm]: '备件采购确认',
  [step.price]: '备件预采购',
  [step.audit]: '备件采购审批',
  [step.receive]: '备件采购收货',
}

const purchase: Kind = ({ state, extJson: order }) => {
  const { subBillType = 0, auditPrice } = order
  const part = state === step.audit ? approveTypeMap[subBillType] : undefined
  const isOffline = subBillType > 1 && auditPrice !== undefined
  return {
    title: part ? `备件采购-${part}` : (purchaseTitles[state] ?? '采购'),
    rows: rows({
      申请人: order.supplyUserName,
      申请单位: order.applyUnit,
      申请时间: order.applicationTime,
      合计金额: {
        type: 'amount',
        content: order.totalTruePrice,
        show: state === step.receive || (state === step.audit && !part),
      },
      审批金额: { content: showYuan(auditPrice) + (isOffline ? '（线下采购）' : ''), show: part },
      采购内容: { content: order.content, line: 2, show: state !== step.confirm },
    }),
    query: { source: 'back', id: order.id },
  }
}

const stockTitle = (word: string, state: number) =>
  state === step.audit ? `${word}审批` : state === step.scan ? `备件${word}` : word

const stockIn: Kind = ({ state, extJson: document }) => ({
  title: stockTitle('入库', state),
  rows: rows({
    申请人: document.userName,
    申请时间: document.applicantTime,
    备件类别: { content: document.content, line: 2 },
  }),
  query: { id: document.stockId },
})

const stockOut: Kind = ({ state, extJson: document }) => ({
  title: stockTitle('出库', state),
  rows: rows({
    领用人: document.userName,
    领用原因: document.reason,
    申请时间: document.applicantTime,
    出库内容: { content: document.content, line: 2 },
  }),
  query: { id: document.stockId },
})

const helpTitles: Record<number, string | undefined> = {
  [step.confirm]: '平台协助确认',
  [step.help]: '平台协助处理',
  [step.audit]: '平台协助审批',
}

/** A repair team asks the platform for help, or wants to hand its order over. */
const help: Kind = ({ state, extJson: request }) =>
  state === step.transfer
    ? {
        title: '转单审核',
        rows: rows({
          申请人: request.repUserName,
          申请团队: request.repairTeamName,
          申请时间: request.applyTime,
          申请原因: request.transferReason,
        }),
        type: billTypeEnu.out_repair,
        query: orderQuery(request, request.id),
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
            type: 'amount',
            content: (request.totalPrice ?? 0) / 100,
            show: state === step.audit && request.totalPrice,
          },
        }),
        query: { id: request.orderHelpId },
      }

const hang: Kind = ({ toDoId, extJson: order }) => ({
  title: '维修单挂起确认',
  rows: rows({
    设备名称: order.deviceName,
    报修企业: order.companyName,
    维修团队: order.teamName,
    申请原因: order.applyReason,
    申请人: order.applicant,
    申请时间: order.applicationTime,
  }),
  query: orderQuery(order, toDoId),
})

const orderQuery = ({ orderType, state }: AdminApprovalDocument, id?: Id) => ({
  orderType,
  state,
  id,
  sourceSystem: 'admin',
})

const kinds: { readonly [Name in DocumentName]?: Kind } = {
  purchase,
  own_purchase: purchase,
  warehouse_out: stockOut,
  warehouse_in: stockIn,
  help,
  hang,
}

/** What the card of an approval shows and where it leads; nothing for a kind that the app doesn't know. */
export function approvalCard(approval: AdminApproval) {
  const name = documentName(approval.typeId)
  const card = name && kinds[name]?.({ ...approval, extJson: approval.extJson ?? {} })
  if (!card) return
  const { title, rows, query, type = approval.typeId } = card
  const page = documentPage(type, 'approval')
  return { title, rows, open: page && (() => openPage(page, query)) }
}

export const categories = [
  { name: '全部', typeIds: operatorApprovals.all, count: 'toDoListAll' },
  { name: '采购', typeIds: operatorApprovals.purchase, count: 'toDoListPurchase' },
  { name: '出入库', typeIds: operatorApprovals.stock, count: 'toDoListStock' },
  { name: '维修', typeIds: operatorApprovals.repair, count: 'toDoListRepairAssistant' },
] as const
