/*
 * Builds the approval cards of the operators from the present state of the sandbox world. Each
 * source turns one kind of document (purchases, warehouse documents, wishes of repairers, help
 * orders) into entries of one shape, and operatorApprovals joins them. An entry says through
 * waitingFor, handledBy and startedBy whom it concerns, while extJson carries the details of the
 * document. No list is kept here: it is computed anew at each call, and settle changes the
 * documents themselves, so a list taken before that no longer fits.
 */
import type { AdminApproval, AdminApprovalDocument } from '@/common/api'
import { operatorStepEnu } from '@/common/constant/approval'
import { billTypeEnu } from '@/common/constant/documents'
import { applyUnitOf, responsibleFor, urgencyName } from './purchaseView'
import type { Records, User } from './world'
import { approversNow, type Flow } from './world/flows'
import { flowOfHelp, helpersOf, helpState, helpView, type HelpOrder } from './world/helpOrders'
import { decideHang, decideSuccessor } from './world/outRepairs'
import { createPurchaseMoves, type PurchaseMoves } from './world/purchaseMoves'
import { decidePurchase } from './world/purchaseApprovals'
import { followStock } from './world/purchaseGoods'
import {
  billTypeOfPurchase,
  purchaseFlows,
  purchaseState,
  runningApproval,
  totalOf,
  type Purchase,
} from './world/purchases'
import { now } from './world/time'
import { decidingOperators } from './world/users'
import { carryOut, contentOf, decideMove, flowOf, billTypeOf, scanAll, stockState } from './world/warehouse'
import type { WarehouseDocument } from './world/warehouse'

type Step = (typeof operatorStepEnu)[keyof typeof operatorStepEnu]

/** Something that a park operator has to do with a document, has done, or has started. */
export interface OperatorApproval extends AdminApproval {
  extJson: AdminApprovalDocument
  createdBy: string
  createdTime: string
  /** Whose turn it is. */
  waitingFor: User[]
  handledBy: User[]
  startedBy?: User
  /** The tab of the document's page that it is about. */
  tab?: string
  /** What one of them does about it when the control page plays him. */
  settle?: (user: User) => void
}

type Entry = Pick<OperatorApproval, 'settle' | 'tab'> & {
  state: Step
  subBillType?: number
  /** The flow that it is about. */
  insId?: number
  waitingFor?: User[]
  handledBy?: User[]
}

/**
 * A flow records who decided by nickname, so two users who share one would both count. A step
 * without auditTime is still open and names nobody.
 */
const deciders = (flow: Flow, users: User[]) =>
  users.filter(user => flow.auditVOS.some(step => step.auditTime && step.approvedUserName === user.nickname))

/** Once for what waits, once for each approval that somebody has decided on. */
function ofPurchase(world: Records, moves: PurchaseMoves, purchase: Purchase): OperatorApproval[] {
  const { id, applicant, applicationTime, told, state, confirmers } = purchase
  const operators = world.users.filter(({ system }) => system === 'admin')
  const running = runningApproval(world, purchase)

  function waiting(): Entry {
    const waitingFor = responsibleFor(world, purchase)
    // A running approval goes before the state of the purchase: as long as there is one, the card
    // is about that flow, and settling it means agreeing.
    if (running)
      return {
        state: operatorStepEnu.audit,
        subBillType: running.auditType,
        insId: running.insId,
        waitingFor,
        tab: 'audit',
        settle: user => decidePurchase(world, purchase, user, { agrees: true }),
      }
    // Every state but confirming and buying falls to 'price', even one in which nobody has
    // anything left to do; waitingFor is then simply empty.
    const step =
      state === purchaseState.confirming ? 'confirm' : state === purchaseState.buying ? 'receive' : 'price'
    const move = { confirm: moves.confirm, receive: moves.receive, price: moves.submit }[step]
    // There is no settle while the move is not due. The time is taken when the move runs, not when
    // the list is built.
    return {
      state: operatorStepEnu[step],
      waitingFor,
      tab:
        { [purchaseState.confirming]: 'sure-form', [purchaseState.auditing]: 'audit' }[state] ?? 'spare-info',
      settle: move.due(purchase) ? () => move.run(purchase, now()) : undefined,
    }
  }
  // A flow that nobody has decided on yet gives an entry too, with an empty handledBy. The insId
  // keeps two flows of the same kind apart.
  const decided = purchaseFlows(world, purchase).map((flow): Entry => ({
    state: operatorStepEnu.audit,
    subBillType: flow.auditType,
    insId: flow.insId,
    handledBy: deciders(flow, operators),
  }))
  // The confirmName tells that the confirmation has happened; until then this entry is in the list
  // but names nobody.
  const confirmed: Entry = { state: operatorStepEnu.confirm, handledBy: told.confirmName ? confirmers : [] }

  // Positions matter: index 0 is the waiting entry, and only that one has startedBy, so a purchase
  // counts once for its applicant. The others end their id in 'done', which keeps a running flow
  // apart from the same flow among the decided ones. The filter drops a missing insId and the 0
  // that the first index yields. The auditPrice is undefined without a subBillType, the whole
  // total for kind 1, and totalOf(purchase, 1) for higher kinds.
  return [waiting(), confirmed, ...decided].map(
    ({ subBillType, insId, waitingFor = [], handledBy = [], ...entry }, index) => ({
      ...entry,
      toDoListId: [billTypeOfPurchase(purchase), id, entry.state, insId, index && 'done']
        .filter(Boolean)
        .join('-'),
      toDoId: id,
      typeId: billTypeOfPurchase(purchase),
      createdBy: applicant.nickname,
      createdTime: applicationTime,
      waitingFor,
      handledBy,
      startedBy: index ? undefined : applicant,
      extJson: {
        id,
        subBillType,
        urgency: told.urgency,
        urgencyName: urgencyName(purchase),
        supplyUserName: applicant.nickname,
        applyUnit: applyUnitOf(purchase),
        applicationTime,
        totalTruePrice: totalOf(purchase),
        auditPrice: subBillType && (subBillType > 1 ? totalOf(purchase, 1) : totalOf(purchase)),
        content: contentOf(purchase.lines.map(line => ({ ...line, num: line.stockNum }))),
      },
    }),
  )
}

function ofStock(world: Records, document: WarehouseDocument): OperatorApproval {
  const { id, state, applicant, applicationTime, reason, lines, warehouse, processedBy } = document
  const flow = flowOf(world, document)
  // A document that is done still counts as scanned, not as approved; the remaining states belong
  // to the approval.
  const isScan = state === stockState.waiting || state === stockState.done
  // The state is part of the id, so a document gets a new card id whenever it moves on: type 22
  // with id 5 in state 11 gives 22-5-11. Without a flow, handledBy holds processedBy at most.
  return {
    toDoListId: `${billTypeOf(document)}-${id}-${state}`,
    toDoId: id,
    typeId: billTypeOf(document),
    state: isScan ? operatorStepEnu.scan : operatorStepEnu.audit,
    createdBy: applicant.nickname,
    createdTime: applicationTime,
    waitingFor: state === stockState.waiting ? warehouse.keepers : approversNow(flow, world.users),
    handledBy: [...(flow ? deciders(flow, world.users) : []), ...(processedBy ? [processedBy] : [])],
    startedBy: applicant,
    tab: isScan ? undefined : 'audit',
    // followStock has to come last, as it works from the state in which the scan or the decision
    // leaves the document.
    settle(user) {
      if (isScan) carryOut(world, document, user, scanAll(document))
      else decideMove(world, document, user, { agrees: true })
      followStock(world, document)
    },
    extJson: {
      stockId: id,
      userName: applicant.nickname,
      applicantTime: applicationTime,
      reason,
      content: contentOf(lines),
    },
  }
}

/** Repairmen of the platform who want an order to hang, or a colleague to take over. */
const ofRepairs = (world: Records): OperatorApproval[] =>
  world.outRepairs.flatMap(order =>
    order.wishes.map(({ kind, reason, time, decidedBy }, index) => {
      // With no repairer, or one without a realName, the reporter's nickname stands in; the
      // teamName is then undefined if there is no repairer.
      const { realName = order.reporter.nickname, teamName } = order.repairer ?? {}
      const isHang = kind === 'hang'
      const { id, orderType, state, companyName, deviceName } = order
      // The index is the place of the wish within its order, so wishes must keep their places for
      // the ids to stay the same. A handover shares its type with help orders: the state transfer
      // tells them apart, and the id begins with the kind instead of the type.
      return {
        toDoListId: `${kind}-${id}-${index}`,
        toDoId: id,
        typeId: isHang ? billTypeEnu.hang : billTypeEnu.help,
        state: isHang ? operatorStepEnu.audit : operatorStepEnu.transfer,
        createdBy: realName,
        createdTime: time,
        waitingFor: decidedBy ? [] : decidingOperators(world.users),
        handledBy: decidedBy ? [decidedBy] : [],
        // The successor is the first repairer in the world who is not the present one, or
        // undefined if there is no other.
        settle(user) {
          if (isHang) decideHang(order, user, true)
          else
            decideSuccessor(
              order,
              user,
              world.repairers.find(one => one !== order.repairer),
            )
        },
        extJson: {
          id,
          orderType,
          state,
          companyName,
          deviceName,
          teamName,
          repairTeamName: teamName,
          applicant: realName,
          repUserName: realName,
          applicationTime: time,
          applyTime: time,
          applyReason: reason,
          transferReason: reason,
          content: reason,
        },
      }
    }),
  )

/** What repair teams ask the platform for: it is confirmed, handled and approved. */
function ofHelp(world: Records, request: HelpOrder): OperatorApproval {
  const { id, state, createdTime, confirmedBy, handledBy, handling } = request
  const view = helpView(world, request)
  const flow = flowOfHelp(world, request)
  const isOpen = state === helpState.confirming || state === helpState.handling
  // Confirming and handling are open to all helpers, whereas any later state counts as approval
  // and waits for the approvers of the flow. These entries carry neither settle nor startedBy.
  return {
    toDoListId: `${billTypeEnu.help}-${id}-${state}`,
    toDoId: id,
    typeId: billTypeEnu.help,
    state:
      state === helpState.confirming
        ? operatorStepEnu.confirm
        : state === helpState.handling
          ? operatorStepEnu.help
          : operatorStepEnu.audit,
    createdBy: view.supplyUserName,
    createdTime,
    waitingFor: isOpen ? helpersOf(world.users) : approversNow(flow, world.users),
    handledBy: [confirmedBy, handledBy].filter(user => user !== undefined),
    extJson: { ...view, content: view.helpReason, totalPrice: handling?.money },
  }
}

/** Every kind of document that passes through the hands of the operators adds its own. */
const sources: ((world: Records) => OperatorApproval[])[] = [
  world => {
    // One set of moves serves all purchases of a call.
    const moves = createPurchaseMoves(world)
    return world.purchases.flatMap(purchase => ofPurchase(world, moves, purchase))
  },
  world => world.warehouseDocuments.map(document => ofStock(world, document)),
  ofRepairs,
  world => world.helpOrders.map(request => ofHelp(world, request)),
]

export const operatorApprovals = (world: Records) => sources.flatMap(source => source(world))
