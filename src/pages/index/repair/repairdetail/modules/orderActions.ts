import * as api from '@/common/api'
import { bus } from '@/common/bus'
import { approveStatusEnu, billTypeEnu, repairStatusEnu } from '@/common/constant'
import * as service from '@/common/service'
import { text } from '@/common/text'
import { approvalActions } from '@/components/document/approvalActions'
import type { DocumentAction } from '@/components/document/documentAction'
import { askFirst } from '@/components/popup/askFirst'
import { openOutRepair } from '@/components/request/openOutRepair'
import { openPage } from '@/router'
import { useAuthStore } from '@/store/modules/authStore'

export type Order = Awaited<ReturnType<typeof service.getRepairDetail>> & {
  /** Decides on the order in its present state; nothing until that is known. */
  isApproveman?: boolean
  pendingTaskId?: api.Id
}

interface OrderTools {
  kind: service.InHouseOperations
  start: (order: Order) => Promise<unknown>
  leavePage: () => Promise<void>
}

const { draft, approving, refused, assigning, pending, running, accepting, hang } = repairStatusEnu
const atWork = [pending, running]
const agrees = { checkStatus: 1 }
const refuses = { checkStatus: 2 }

const mostHelpers = 5

/** Hands the order to an outside provider, by way of the request that is made there. */
const turnToOutRepair = ({ haltFlag, faultDesc, orderId, assetId }: Order) =>
  openOutRepair({ haltFlag, faultDesc, orderId, assetId })

/** Everything that can be done with an in-house order. The first that apply stand in the bar, the others in its menu. */
export function orderActions({ kind, start, leavePage }: OrderTools): DocumentAction<Order>[] {
  const { type, word } = kind
  const auth = useAuthStore()

  const isRepairman = (order: Order) => order.isRepairman
  const isApprover = (order: Order) => order.isApproveman
  const isCheckman = (order: Order) => order.isCheckman
  const decidesOnHang = (order: Order) => order.hangFlag && order.isApproveman
  const decidesOnHelp = (order: Order) => order.helpFlag === 1 && order.isAssistantConfirmer

  const queryOf = ({ id, assetId }: Order) => ({ id, type, assetId })

  return [
    ...approvalActions<Order>(approving, kind.audit, text.approveSuccess, `已关闭该${word}申请!`),
    {
      title: `${word}完成`,
      states: [running],
      when: isRepairman,
      looksFirst: true,
      run: order => openPage('submitRepair', queryOf(order)),
    },
    {
      title: `指派${word}员`,
      states: [assigning, hang],
      when: isApprover,
      run: order => openPage('employee', queryOf(order)),
    },
    {
      title: text.agreeHang,
      states: atWork,
      when: decidesOnHang,
      run: ({ id }) => api.auditHangRepair({ id, ...agrees }),
      done: text.approveSuccess,
    },
    {
      title: type === billTypeEnu.repair ? text.repairSuccess : text.maintainComplete,
      states: [accepting],
      when: isCheckman,
      run: ({ id }) => kind.accept({ id, ...agrees }),
      done: '操作成功！',
    },
    {
      title: text.edit,
      states: [refused, draft],
      looksFirst: true,
      run: order =>
        openPage('newRepair', {
          ...queryOf(order),
          // What was refused stays about the same device.
          ...(order.state === refused && { hidenChooseDeviceBtn: true }),
        }),
    },
    {
      title: `开始${word}`,
      states: [pending],
      when: isRepairman,
      run: start,
    },
    {
      title: text.refuseHang,
      states: atWork,
      when: decidesOnHang,
      run: ({ id }) => api.auditHangRepair({ id, ...refuses }),
      done: '审批操作成功!',
    },
    {
      title: `${word}失败`,
      states: [accepting],
      when: isCheckman,
      reason: { title: `${word}失败`, hint: `请填写${word}失败原因` },
      run: ({ id }, remark) => kind.accept({ id, ...refuses, remark }),
      done: '操作成功！',
    },
    {
      title: text.delete,
      states: [draft],
      async run({ id }) {
        await askFirst({ content: text.isDeleteDraft, danger: true })
        await kind.delete({ id })
        bus.emit('changed', { type, id })
        await leavePage()
      },
    },
    {
      title: '申请协助',
      states: atWork,
      when: isRepairman,
      obstacle({ hangFlag, helpFlag, helpNum = 0 }) {
        if (hangFlag) return '当前维修单有审批中的挂起审批，请于审批完成后申请'
        if (helpFlag) return '已提交协助申请'
        return helpNum >= mostHelpers ? '协助人已达上限' : undefined
      },
      reason: { title: '请填写申请理由', hint: text.applicationReason },
      run: ({ id }, helpReason) => api.applyHelp({ id, helpReason }),
      done: '申请成功',
    },
    {
      title: '申请挂起',
      states: atWork,
      when: order => order.isRepairman && !order.hangFlag,
      obstacle: ({ helpFlag }) => (helpFlag ? '当前维修单有审批中的协助审批，请于审批完成后申请' : undefined),
      reason: { title: text.hangInfo, hint: text.applicationReason },
      run: ({ id }, remark) => api.applyHangRepair({ id, remark }),
      done: text.submitHangSuccess,
    },
    {
      title: text.applyParts,
      states: atWork,
      when: isRepairman,
      looksFirst: true,
      run: order => openPage('applyParts', queryOf(order)),
    },
    {
      title: '维修转外',
      states: [hang, pending, running],
      when: () => auth.turnToOutRepairAuth,
      looksFirst: true,
      obstacle: ({ repairEnable }) =>
        String(repairEnable) === '0' ? '设备非白名单设备，无法申请报修！' : undefined,
      run: turnToOutRepair,
    },
    {
      title: '拒绝协助',
      states: atWork,
      when: decidesOnHelp,
      reason: { title: '拒绝协助', hint: text.inputRefuseReason },
      run: ({ id }, helpRejectReason) =>
        api.repairAuditHelp({ id, approveStatus: approveStatusEnu.rejected, helpRejectReason }),
    },
    {
      title: '同意协助',
      states: atWork,
      when: decidesOnHelp,
      run: ({ id }) =>
        openPage('employee', { id, type: billTypeEnu.assist, multiple: true, limit: mostHelpers }),
    },
    {
      title: '取消订单',
      isPlain: true,
      permission: 779,
      states: [assigning, pending, running, accepting],
      reason: { title: '请填写订单取消原因', hint: '请填写取消原因', maxlength: 50 },
      run: ({ orderId }, cancelReason) => api.putCancelOrder({ orderId, cancelReason }),
    },
  ]
}
