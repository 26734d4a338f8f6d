/*
 * Builds the table of steps that other people take with a purchase, each with a title, a `due`
 * test and a `run`. `due` reads the purchase's state, its running approval or its stock documents;
 * `run` calls the functions that change the purchase, in the name of whoever has to act. The steps
 * share the one market they were created with and look things up in it at the moment of the call.
 * `run` does not ask `due` first, so its caller has to keep a possible order.
 */
import { purchasePayments, purchaseWays, urgencyMap } from '@/common/constant/purchase'
import type { Move } from '../controlPage'
import { ownFiles } from '../paths'
import { approversNow } from './flows'
import { decidePurchase, payPurchase, sendBill, submitApproval } from './purchaseApprovals'
import {
  canReceive,
  deliverToCustomer,
  followStock,
  isForCustomer,
  isToBeSent,
  receivableLines,
  receivePurchase,
  shipPurchase,
  stockDocumentsOf,
} from './purchaseGoods'
import {
  confirmPurchase,
  finance,
  openOrders,
  quote,
  purchaseState as state,
  runningApproval,
  type Market,
  type Purchase,
  type PurchaseLine,
} from './purchases'
import { categoryNamed } from './spareCategories'
import { now } from './time'
import { carryOut, decideMove, scanAll, stockState } from './warehouse'

/*
 * What everybody else does with a purchase when his turn has come: the control page offers these steps, and the seeded
 * purchases have got to their states by them.
 */

/** The proof that somebody has taken the goods in. */
const photo = `${ownFiles}pictures/spares/包裹.svg`

export function createPurchaseMoves(market: Market) {
  const knownSpare = ({ productName, productModel }: PurchaseLine) =>
    market.storedSpares.find(
      spare => spare.productName === productName && spare.productModel === productModel,
    )

  /** What a buyer finds out about the lines that nobody has priced yet. */
  const priced = ({ lines }: Purchase) =>
    lines
      .filter(({ mallOrderId }) => !mallOrderId)
      .map(line => ({
        purchaseWay: purchaseWays.offline,
        channelName: '恒沛工业品有限公司',
        taxRate: 0.13,
        invoiceType: 1,
        ...(line.purchaseWay === purchaseWays.offline && line),
        id: line.id,
        truePrice: line.truePrice ?? Number(line.price ?? 86.5),
      }))

  // Speaks for the first confirmer, because `confirmPurchase` accepts nobody outside that list.
  // The destination is handed back unchanged, since accepting overwrites it with whatever is
  // passed. The products count only for result 1; the other two need remarks instead.
  const confirm = (purchase: Purchase, result: 1 | 2 | 3, remarks: string, time?: string) =>
    confirmPurchase(purchase, purchase.confirmers[0], {
      state: result,
      urgency: purchase.told.urgency ?? urgencyMap.codes.ordinary,
      remarks,
      time,
      destination: purchase.destination,
      products: purchase.lines.map(line => {
        const spare = knownSpare(line)
        // Values already on the line win. With `??` a price of 0 stays; a missing one falls back
        // to the first known piece and then to 86.5. `||` replaces an empty suggestion as well.
        return {
          ...line,
          price: line.price ?? spare?.pieces[0]?.purchasePrice ?? 86.5,
          suggestion: line.suggestion || '原供应商',
          deviceTypeId: line.deviceTypeId ?? spare?.categoryId ?? categoryNamed('其它').id,
        }
      }),
    })

  const decide = (purchase: Purchase, agrees: boolean, time?: string) => {
    const [approver] = approversNow(runningApproval(market, purchase), market.users)
    const remark = agrees ? undefined : '价格高于历史采购价，请重新询价'
    decidePurchase(market, purchase, approver, { agrees, remark, time })
  }
  const isRunning = (purchase: Purchase) => Boolean(runningApproval(market, purchase))

  const stockIn = (purchase: Purchase, step: number) =>
    stockDocumentsOf(market, purchase).find(document => document.state === step)
  /** A keeper of the warehouse takes the next step of a stock document. */
  function handleStock(purchase: Purchase, step: number, time = now()) {
    // The assertion holds only if `due` of the same step does, which makes this very lookup. Of
    // several documents in the wanted state the first is taken.
    const document = stockIn(purchase, step)!
    const { keepers } = document.warehouse
    if (step === stockState.pending) decideMove(market, document, keepers[0], { agrees: true, time })
    else carryOut(market, document, keepers[0], scanAll(document), time)
    followStock(market, document, time)
  }

  return {
    confirm: {
      title: '确认采购',
      due: purchase => purchase.state === state.confirming,
      run: (purchase, time) => confirm(purchase, 1, '', time),
    },
    sendBack: {
      title: '驳回修改',
      due: purchase => purchase.state === state.confirming,
      run: (purchase, time) => confirm(purchase, 2, '请补充规格型号', time),
    },
    quote: {
      title: '供应商报价',
      due: purchase => purchase.state === state.waiting,
      run(purchase, time) {
        // One run adds one offer to each line, so running it again collects competing offers. The
        // factor is 0.93, 0.98, 1.03 or 1.08: the second line (index 1) with two offers gets (1 +
        // 2) % 4 = 3, so a price of 100 becomes 108. The price must be set by now, which the
        // confirmation sees to.
        for (const [index, line] of purchase.lines.entries()) {
          const { supplierName } = market.suppliers[line.quotations.length % market.suppliers.length]
          quote(
            line,
            supplierName,
            Number(line.price) * (0.93 + ((index + line.quotations.length) % 4) * 0.05),
            time,
          )
        }
      },
    },
    submit: {
      title: '询价并提交审批',
      // A customer's purchase goes through its bill first, so this step is due for it only after a
      // refusal. For others `auditing` counts too, because `placeMallOrders` leaves a new purchase
      // in that state with no approval started.
      due: purchase =>
        !isRunning(purchase) &&
        (isForCustomer(purchase)
          ? purchase.state === state.refused
          : [state.waiting, state.refused, state.auditing].some(one => one === purchase.state)),
      run: (purchase, time) =>
        submitApproval(market, purchase, purchase.buyers[0], { products: priced(purchase), time }),
    },
    submitPayment: {
      title: '提交付款或核销审批',
      due: purchase =>
        purchase.paymentType === purchasePayments.single &&
        !isRunning(purchase) &&
        purchase.financeAuditState !== finance.passed &&
        [state.buying, state.done].some(one => one === purchase.state),
      run: (purchase, time) => submitApproval(market, purchase, purchase.buyers[0], { time }),
    },
    sendBill: {
      title: '询价并发送账单',
      due: purchase => purchase.state === state.waiting && isForCustomer(purchase),
      run(purchase, time) {
        const products = priced(purchase)
        const spares = products.map(({ id, truePrice, purchaseWay }) => {
          // For a line that has not been bought offline `priced` returns only the buyer's findings
          // and the id, so name, model and count come from the line.
          const { productName, productModel, stockNum } = purchase.lines.find(line => line.id === id)!
          return {
            purchaseWay,
            commodityName: productName,
            modelType: productModel,
            purchaseNumber: stockNum,
            price: truePrice,
            truePrice,
          }
        })
        // Lines with a mall order are left out by `priced` and enter the bill here as commodities,
        // so nothing is counted twice. A cancelled order is skipped, and its line is priced again
        // because `cancelMallOrder` clears the link.
        const goods = openOrders(purchase)
          .flatMap(({ commodities }) => commodities)
          .map(one => ({ ...one, purchaseWay: purchaseWays.mall, truePrice: one.price }))
        const items = [...spares, ...goods]
        // Rounded once, at the end: a gear set at 2680 and 200 seals at 0.342 make 2680 + 68.4,
        // which becomes '2748.40'.
        const total = items.reduce((sum, item) => sum + Number(item.truePrice) * item.purchaseNumber, 0)
        const totalPrice = total.toFixed(2)
        sendBill(purchase, purchase.buyers[0], {
          products,
          items,
          totalPrice,
          totalTruePrice: totalPrice,
          time,
        })
      },
    },
    pay: {
      title: '客户付款',
      due: purchase => purchase.state === state.paying,
      run(purchase, time) {
        const bill = purchase.order?.spareBills.find(({ id }) => id === purchase.customerBillId)
        if (bill) Object.assign(bill, { state: 2, paymentType: 3, paymentTime: time ?? now() })
        payPurchase(market, purchase, { paymentType: 3, payPerson: purchase.applicant.nickname, time })
      },
    },
    agree: {
      title: '下一审批人同意',
      due: isRunning,
      run: (purchase, time) => decide(purchase, true, time),
    },
    refuse: { title: '拒绝', due: isRunning, run: (purchase, time) => decide(purchase, false, time) },
    ship: {
      title: '供应商发货',
      due: purchase => isToBeSent(market, purchase),
      run: (purchase, time) => shipPurchase(market, purchase, time),
    },
    deliver: {
      title: '送达客户',
      due: purchase => canReceive(purchase) && isForCustomer(purchase),
      run: deliverToCustomer,
    },
    receive: {
      title: '收货并申请入库',
      due: purchase => canReceive(purchase) && !isForCustomer(purchase),
      run(purchase, time) {
        const [warehouse] = market.warehouses
        const lines = receivableLines(purchase)
        const spareOf = (line: PurchaseLine) => {
          // A spare lends its product id only if it is kept in the receiving warehouse; one known
          // from elsewhere is received like a new one.
          const spare = knownSpare(line)
          return spare?.warehouse === warehouse ? spare.productId : ''
        }
        // Mall lines are received by the item id of their order, found through the shared
        // `deviceInfoId`. Each such line therefore needs its commodity in an order that is still
        // open.
        const items = openOrders(purchase).flatMap(({ commodities }) => commodities)
        receivePurchase(market, purchase, purchase.receivers[0], {
          warehouseId: warehouse.warehouseId,
          offline: lines
            .filter(({ mallOrderId }) => !mallOrderId)
            .map(line => ({ deviceInfoId: line.deviceInfoId, productId: spareOf(line) })),
          online: lines
            .filter(({ mallOrderId }) => mallOrderId)
            .map(line => ({
              orderItemId: items.find(({ deviceInfoId }) => Number(deviceInfoId) === line.deviceInfoId)!
                .itemId,
              productId: spareOf(line),
            })),
          image: photo,
          fileName: 'receipt.jpg',
          time,
        })
      },
    },
    approveStock: {
      title: '仓库同意出入库',
      due: purchase => Boolean(stockIn(purchase, stockState.pending)),
      run: (purchase, time) => handleStock(purchase, stockState.pending, time),
    },
    scanStock: {
      title: '仓库扫码出入库',
      due: purchase => Boolean(stockIn(purchase, stockState.waiting)),
      run: (purchase, time) => handleStock(purchase, stockState.waiting, time),
    },
  } satisfies Record<string, Move<Purchase>>
}

export type PurchaseMoves = ReturnType<typeof createPurchaseMoves>
/**
 * The union of the literal step names, which `satisfies` preserves. Annotating the table as a
 * Record would widen this to string, and a misspelt step in a seed would compile.
 */
export type PurchaseMoveName = keyof PurchaseMoves
