import { html, raw } from 'hono/html'
import * as api from '@/common/api'
import { billStateMap, invoiceStateMap, payments } from '@/common/constant/bill'
import type { Backend } from '../backend'
import { actionButton, table } from '../controlPage'
import { missing, refuse } from '../envelope'
import { htmlPage } from '../htmlPage'
import { ownFiles } from '../paths'
import type { User } from '../world'
import { invoiceId } from '../world/invoices'
import { billsOf, owedByCustomer, type Bill, type OutRepair } from '../world/outRepairs'
import { payPurchase } from '../world/purchaseApprovals'
import { hoursAgo, now } from '../world/time'
import { maySee } from '../world/users'

const state = billStateMap.codes
const invoiceState = invoiceStateMap.codes

/** What a bill's card payment is called once it has been made. */
const madeByCard = 4

const bankStyle = `
  body { display: grid; gap: 16px; max-width: 420px; margin: 12vh auto; padding: 24px; text-align: center }
  button { padding: 12px; border: 0; border-radius: 8px; font: inherit; color: #fff; background: #3a6efc; cursor: pointer }
`

/** The address names the bill behind its "#", as that of a page in script does. */
const bankScript = `
  const id = new URLSearchParams(location.hash.split('?')[1]).get('id')
  const send = async (step, shown) => {
    const answer = await fetch('../' + id + '/' + step, { method: 'POST' })
    document.querySelector('p').textContent = answer.ok ? shown : '账单已关闭或已支付'
    document.querySelector('button').hidden = !answer.ok || step === 'pay'
  }
  document.querySelector('button').onclick = () => send('pay', '付款成功，请回到手机刷新账单')
  send('start', '账单 ' + id + ' 等待付款')
`

/** Bills of orders to outside providers, the ways to pay them, and their invoices. */
export function bills({ app, world, control, serve }: Backend) {
  const allBills = () => world.outRepairs.flatMap(order => billsOf(order).map(bill => ({ order, bill })))

  const change = (bill: Bill, fields: Partial<Bill>) => Object.assign(bill, fields, { updateTime: now() })

  /** A payment that nobody has finished lapses after half an hour; the check of a transfer takes its time. */
  function lapse(bill: Bill) {
    const isPending = bill.state === state.paying && bill.paymentType !== payments.transfer
    if (isPending && bill.updateTime! < hoursAgo(0.5))
      change(bill, { state: state.unpaid, paymentType: undefined })
  }

  const find = (id: unknown) => {
    const found = allBills().find(({ bill }) => bill.id === Number(id))
    if (found) lapse(found.bill)
    return found
  }
  function findFor(user: User, id: unknown) {
    const found = find(id)
    return found && maySee(user, found.order) ? found : missing('账单')
  }

  /** Nobody pays for somebody else, a wrong amount, or twice. */
  function open(user: User, id: unknown, totalPrice?: api.Id) {
    const { order, bill } = findFor(user, id)
    if (bill.state === state.paid) refuse('该账单已支付，请勿重复支付')
    if (bill.state !== state.unpaid) refuse('该账单正在支付或已关闭，请刷新')
    if (totalPrice !== undefined && Number(totalPrice) !== Number(bill.totalPrice))
      refuse('账单金额已变更，请刷新')
    return { order, bill }
  }

  function pay({ order, bill }: { order: OutRepair; bill: Bill }, paymentType: number) {
    change(bill, {
      state: state.paid,
      paymentType,
      paymentTime: now(),
      paymentNumber: `${Date.now()}${bill.id}`,
      reason: undefined,
    })
    // The platform buys what has been paid for.
    const purchase = world.purchases.find(one => one.customerBillId === bill.id)
    if (purchase) payPurchase(world, purchase, { paymentType, payPerson: order.reporter.nickname })
  }

  serve(api.getOrderInfo, ({ user, sent }) => {
    const { order, bill } = findFor(user, sent.id)
    return { ...bill, isSpecialPerson: user.manager && user.tenantId === order.mftrTenantId }
  })
  serve(api.getBillInfoUnpaid, ({ user }) => {
    const owed = world.outRepairs.filter(order => order.tenantId === user.tenantId).flatMap(owedByCustomer)
    return {
      hasUnpaid: owed.length > 0,
      timeLimitExceeded: owed.some(({ createdTime }) => createdTime < hoursAgo(35 * 24)),
    }
  })

  /* By card */

  const transactions = new Map<string, number>()

  serve(api.postPayOnline, ({ user, sent }) => {
    const { bill } = open(user, sent.quotationId, sent.totalPrice)
    change(bill, { state: state.paying, paymentType: madeByCard })
    const tn = `${Date.now()}${bill.id}`
    transactions.set(tn, bill.id)
    return { tn }
  })
  serve(api.postPayCancel, ({ user, sent }) => {
    const { bill } = findFor(user, sent.arg)
    if (bill.state !== state.paying || bill.paymentType === payments.transfer)
      refuse('该账单没有进行中的支付')
    change(bill, { state: state.unpaid, paymentType: undefined })
  })
  app.post('/card-network/:tn', context => {
    const found = find(transactions.get(context.req.param('tn')))
    if (found?.bill.state !== state.paying) return context.body(null, 409)
    pay(found, madeByCard)
    return context.body(null, 204)
  })

  /* By e-bank */

  serve(api.postPayCorpPayUrl, ({ user, sent }) => ({
    id: findFor(user, sent.arg).bill.id,
    url: `${ownFiles}e-bank`,
  }))
  app.get('/e-bank/public/', context =>
    context.html(
      htmlPage(
        '企业网银（模拟）',
        bankStyle,
        html`<h1>企业网银（模拟）</h1>
          <p></p>
          <button hidden>付款</button>
          <script>
            ${raw(bankScript)}
          </script>`,
      ),
    ),
  )
  app.post('/e-bank/:id/:step', context => {
    const found = find(context.req.param('id'))
    const isOpen = found?.bill.state === state.unpaid
    const isHere = found?.bill.state === state.paying && found.bill.paymentType === payments.bank
    if (!found || !(isOpen || isHere)) return context.body(null, 409)
    if (context.req.param('step') === 'pay') pay(found, payments.bank)
    else change(found.bill, { state: state.paying, paymentType: payments.bank })
    return context.body(null, 204)
  })

  /* On account, and by bank transfer */

  serve(api.confirmOrderPay, ({ user, sent }) => {
    const { bill } = open(user, sent.quotationId, sent.totalPrice)
    if (!bill.supportedPaymentType?.includes(payments.account)) refuse('该账单不支持账期结算')
    change(bill, { state: state.settling, paymentType: payments.account })
  })
  serve(api.offlinePay, ({ user, sent }) => {
    if (!sent.picFiles?.length) refuse('请上传打款凭证')
    const { bill } = open(user, sent.quotationId)
    change(bill, { state: state.paying, paymentType: payments.transfer, picFiles: sent.picFiles })
  })

  const transfers = () =>
    allBills().filter(({ bill }) => bill.state === state.paying && bill.paymentType === payments.transfer)
  const findTransfer = (id: string) =>
    transfers().find(({ bill }) => bill.id === Number(id)) ?? refuse('该打款已处理')

  control({
    key: 'transfers',
    title: '线下打款审核',
    render: () =>
      table(
        ['账单', '金额', '凭证', ''],
        transfers().map(({ order, bill }) => [
          `${order.repNumber} ${bill.quotationNumber}`,
          bill.totalPrice,
          html`<a href="${bill.picFiles?.[0]?.viewPath}">查看</a>`,
          [
            actionButton('transfers/accept', '确认到账', { id: bill.id }),
            actionButton('transfers/reject', '驳回', { id: bill.id }),
          ],
        ]),
      ),
    actions: {
      accept({ id }) {
        const found = findTransfer(id)
        pay(found, payments.transfer)
        return `${found.bill.quotationNumber}：已到账`
      },
      reject({ id }) {
        const { bill } = findTransfer(id)
        change(bill, {
          state: state.unpaid,
          paymentType: undefined,
          reason: '未收到该笔打款，请核对付款账户',
          offRejectTime: now(),
        })
        return `${bill.quotationNumber}：已驳回`
      },
    },
  })

  /* Invoices */

  const findInvoice = (id: unknown) => world.outRepairs.find(order => order.invoice?.id === Number(id))

  serve(api.addInvoice, ({ user, sent }) => {
    const order =
      world.outRepairs.find(one => one.id === Number(sent.billId) && one.tenantId === user.tenantId) ??
      missing('单据')
    if (order.invoice?.state === invoiceState.issued) refuse('该订单已开发票')
    const id = invoiceId(order.id)
    order.invoice = { ...sent, id, state: invoiceState.applied, createdTime: now() }
    return id
  })
  serve(api.getInvoiceDetail, ({ user, sent }) => {
    const order = findInvoice(sent.arg)
    return order?.tenantId === user.tenantId ? order.invoice! : missing('发票')
  })

  control({
    key: 'invoices',
    title: '开票申请',
    render: () =>
      table(
        ['订单', '抬头', '金额', '邮寄地址', ''],
        world.outRepairs
          .flatMap(({ invoice }) => (invoice?.state === invoiceState.applied ? [invoice] : []))
          .map(({ id, billCode, invoiceTitle, invoicePrice, mailingAddress }) => [
            billCode,
            invoiceTitle,
            invoicePrice,
            mailingAddress,
            [
              actionButton('invoices/settle', '开票', { id, state: invoiceState.issued }),
              actionButton('invoices/settle', '开票失败', { id, state: invoiceState.failed }),
            ],
          ]),
      ),
    actions: {
      settle({ id, state: chosen }) {
        const order = findInvoice(id) ?? missing('发票')
        if (order.invoice!.state !== invoiceState.applied) refuse('该申请已处理')
        order.invoice!.state = Number(chosen)
        return `${order.repNumber}：${invoiceStateMap.label(chosen)!.title}`
      },
    },
  })
}
