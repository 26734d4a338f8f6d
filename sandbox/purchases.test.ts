/*
 * Calls the app's own api functions against a sandbox and checks that purchases, bills, stock,
 * messages and approval cards agree with one another. A test signs in with a demo account, moves
 * documents on through the api or through sandbox.control, which plays the other side, and reads
 * the result back through the api. Signing in changes who the following calls act for, so its
 * place among them matters. Steps within a test build on each other, while beforeEach starts a new
 * sandbox for each test.
 */
import { beforeEach, expect, test } from 'vitest'
import * as api from '@/common/api'
import { startTestSandbox } from './testSandbox'
import { demoPhones } from './world/users'

let sandbox: ReturnType<typeof startTestSandbox>

// The void keeps the hook from returning the sandbox, as vitest would take a returned function for
// a cleanup.
beforeEach(() => void (sandbox = startTestSandbox()))

const signIn = (phone: string) => sandbox.signIn(phone, phone === demoPhones.company ? 'company' : 'admin')
/** Both approvers are operators: the demo account first, then the one of both systems. */
const approvers = [demoPhones.admin, demoPhones.both]
/**
 * One record per page is enough, since only the total is read.
 */
const badge = async () => (await api.getApproveListPage({ size: 1 })).total

/** Decides on the step that waits, as the app reads it from the document. */
async function agree(
  flow: api.ApprovalFlowItem | undefined,
  send: (decision: api.ApprovalFormDecision) => unknown,
) {
  // The step whose turn it is has been executed but has no auditTime. If none is waiting, reading
  // its taskId throws and the test fails.
  const step = flow!.auditVOS.find(({ executed, auditTime }) => executed && !auditTime)!
  await send({ id: '', taskId: step.taskId!, approveStatus: 400 })
}

test('a request of a company becomes an order, is received, and lies in the warehouse piece by piece', async () => {
  await signIn(demoPhones.company)
  const products = [
    { productName: '测速发电机', productModel: 'ZYS-3A', stockNum: 2 },
    { productName: '深沟球轴承', productModel: '6205-2RS', stockNum: 10 },
  ]
  const id = (await api.applyPurchase({ applyType: 2, organId: 120, products })) as number
  const { purchaseId, state } = await api.fetchPurchaseDetail({ id })
  // A purchase has two different ids, and the calls below need now the one, now the other.
  expect([state, purchaseId === id]).toEqual([8000, false])

  await signIn(demoPhones.admin)
  const purchase = () => api.getPurchaseDetail({ id: purchaseId })
  const lines = async () =>
    (await purchase()).products.map(({ id }) => ({ id, price: 99, suggestion: '原厂' }))
  const confirmation = { id, state: '1', urgency: 2, remarks: '' }
  // Products without an estimated price are refused, and the next line makes sure that the refusal
  // came before anything was written.
  await expect(api.confirmPurchase({ ...confirmation, products: [] })).rejects.toThrow('请输入预估单价')
  expect(await purchase()).not.toHaveProperty('confirmName')
  await api.confirmPurchase({ ...confirmation, products: await lines() })
  const submission = { id, ccUserIds: [], fileArchives: [], paymentType: 1 }
  // The confirmation gave only an estimate; submitting without products and their real prices must
  // fail.
  await expect(api.putAuditNew(submission)).rejects.toThrow()
  await api.putAuditNew({
    ...submission,
    products: (await purchase()).products.map(({ id }) => ({ id, purchaseWay: 1, truePrice: 88.5 })),
  })
  // 2 pieces and 10 pieces at 88.5 make 1062. The match also fixes the length of auditRecords:
  // with this payment type there is one approval and no placeholder for later ones.
  expect(await purchase()).toMatchObject({
    state: 8020,
    totalTruePrice: 1062,
    auditRecords: [{ approveStatus: 200 }],
  })
  // The approvers decide in this order, one step each. The badge is read before and after as the
  // same user, so it must fall by exactly the one card he has settled.
  for (const phone of approvers) {
    await signIn(phone)
    const before = await badge()
    const { auditRecords } = await purchase()
    await agree(auditRecords![0], decision => api.auditNewPurchase({ ...decision, id }))
    expect(await badge()).toBe(before - 1)
  }

  await signIn(demoPhones.admin)
  const [tracked] = (await purchase()).products
  // Only the first line gets a waybill by hand. Shipping must keep it and fill in one for the
  // other line.
  await api.trackPurchase({ id, products: [{ id: tracked.id, transportOrder: '德邦 DB77' }] })
  await sandbox.control('purchases/move', { id, move: 'ship' })
  const waybills = (await purchase()).products.map(({ transportOrder }) => transportOrder)
  expect(waybills).toEqual(['德邦 DB77', expect.stringContaining('SF')])
  const [warehouse] = await api.querySpareTabsList({ ruleType: 233 })
  // Remembers the stock of the bearing before the goods arrive, to compare with it at the end.
  const { records: known } = await api.querySpareList({ appParams: '6205', ...warehouse })
  const { offline } = await api.queryReceiveGoodsList({ purchaseId })
  // The first line has an empty productId, as its kind is new to the warehouse; the second joins
  // the bearing that is already there.
  await api.confirmReceipt({
    purchaseId,
    ...warehouse,
    offline: offline.map(({ deviceInfoId }, index) => ({
      deviceInfoId,
      productId: index ? known[0].productId : '',
    })),
    online: [],
    image: 'https://files/1.jpg',
    fileName: '1.jpg',
  })
  const { state: arrived, stockIns } = await purchase()
  expect(arrived).toBe(8050)

  const stockInId = stockIns![0].stockInId!
  const { auditInfo } = await api.queryStockInBaseInfo({ stockInId })
  // Stock that comes in needs its own approval before anything can be scanned.
  await agree(auditInfo, decision => api.stockAudit({ ...decision, id: stockInId, state: 0 }))
  const { records } = await api.queryStockRecord({ stockId: stockInId, state: 0, size: 999 })
  const [shelf] = await api.queryLocationOptions({ warehouseId: warehouse.warehouseId })
  const scans = records.map(record => ({ ...record, stockInId, locationId: shelf.locationId }))
  // Leaving out one record must fail as a whole, so that the complete scan after it still goes
  // through.
  await expect(api.submitScanIn({ submitInFormList: scans.slice(1) })).rejects.toThrow()
  await api.submitScanIn({ submitInFormList: scans })

  expect((await purchase()).state).toBe(8060)
  const { records: stored } = await api.querySpareList({ appParams: '6205', ...warehouse })
  // The ten bearings of this purchase must be added to the stock that was there, not replace it.
  expect(stored[0].stockNum).toBe(known[0].stockNum + 10)
  const pieces = await api.querySpareStockList({ recordInId: records[0].recordId })
  // The empty object matches anything, so this asks for exactly two pieces, one for each of the
  // two that were ordered, and checks the details of the first.
  expect(pieces.records).toMatchObject([{ purchaseId, purchasePrice: 88.5 }, {}])

  // What has come for the first time has a past from now on.
  const { records: kinds } = await api.querySpareList({ appParams: '测速发电机', ...warehouse })
  const past = await api.getPurchaseHistory({
    productId: kinds[0].productId,
    purchaseApplicationStartDate: '2000',
    purchaseApplicationEndDate: '3000',
  })
  expect(past.records).toMatchObject([{ purchaseId, truePrice: 88.5 }])
})

test('an approval that was refused stands in the list as it is now, and the filter goes by that', async () => {
  await signIn(demoPhones.admin)
  const { records } = await api.fetchPurchaseList({ state: 8020, size: 99 })
  // Only version 2 carries approval records, and without them auditInstances would be empty.
  const { id } = records.find(({ version }) => version === 2)!
  const find = async (auditStep?: number) =>
    (await api.fetchPurchaseList({ auditStep, size: 99 })).records.find(one => one.id === id)
  // The moves run one after another, since submitting again presupposes the refusal.
  for (const move of ['refuse', 'submit']) await sandbox.control('purchases/move', { id, move })
  // Two flows of kind 1 exist by now. The first instance must be the new one that waits, with 200,
  // not the refused one.
  expect((await find(1))!.auditInstances![0]).toEqual({ subBillType: 1, approveStatus: 200 })

  // One agreement for each of the two approvers.
  for (const move of ['agree', 'agree']) await sandbox.control('purchases/move', { id, move })
  const passed = (await find())!.auditInstances!.filter(({ subBillType }) => subBillType === 1)
  // Still a single entry for kind 1, now with 400, although the refused flow came before it.
  expect(passed).toEqual([{ subBillType: 1, approveStatus: 400 }])
  // With the approval passed, the filter for step 1 must no longer find the purchase.
  expect(await find(1)).toBeUndefined()
})

test('a customer owes the sum that the operator has sent, under one number', async () => {
  await signIn(demoPhones.admin)
  const { records: open } = await api.fetchPurchaseList({ state: 8010, size: 99 })
  const { id, purchaseId, wwId, products } = open.find(({ purchaseFrom }) => purchaseFrom === 3)!
  const [{ id: lineId, productName: commodityName }] = products
  const line = { purchaseWay: 1, truePrice: 0.15 }
  // The parts come to 3 × 0.17 = 0.51, while 0.50 is sent as the total. The bill must show 0.5, so
  // the sum may not be worked out again from the items.
  await api.sendAccountBill({
    id,
    purchaseId,
    products: [{ id: lineId, ...line }],
    // A cent less than its parts.
    items: [{ ...line, commodityName, purchaseNumber: 3, price: 0.15, truePrice: 0.17 }],
    totalPrice: '0.45',
    totalTruePrice: '0.50',
  })
  // The wwId is the id of the repair order, so the same bill is read here from the order and below
  // from the purchase.
  const { billInfos } = await api.queryAdminOrderInfo(wwId!)
  const { payBillNum } = (await api.queryAccountBill({ purchaseId }))!
  expect(billInfos!.products!.at(-1)).toMatchObject({ totalPrice: 0.5, quotationNumber: payBillNum })
})

test('what has been asked for is locked until it has left, and only its own codes let it out', async () => {
  await signIn(demoPhones.company)
  const [house] = await api.getHouses()
  const find = async () => (await api.fetchProducts({ appParams: '变频器', ...house })).records[0]
  const { productId, stockNum } = await find()
  const request = { ...house, reason: '更换', repairOrderId: '', source: '1' }
  // More than the stock holds must be refused without locking anything, or the counts below would
  // be off.
  await expect(api.saveStockOut({ ...request, recordFromList: [{ productId, num: 99 }] })).rejects.toThrow()
  await api.saveStockOut({ ...request, recordFromList: [{ productId, num: 1 }] })
  // The request alone takes the piece out of the free stock and locks it; nothing has left the
  // warehouse yet.
  expect(await find()).toMatchObject({ stockNum: stockNum - 1, locksNum: 1 })
  const { records } = await api.fetchStockRecordList({ recordType: 1, state: 11 })
  const { stockOutId } = records[0]

  await signIn(demoPhones.admin)
  await sandbox.control('warehouse/agree', { kind: 'out', id: stockOutId! })
  const { records: lines } = await api.queryStockRecord({ stockId: stockOutId!, state: 1 })
  const { records: pieces } = await api.querySpareStockList({ productId })
  await expect(api.checkedMaterial({ code: 'WL1', productId })).rejects.toThrow()
  const submit = (materialCode: string[]) =>
    api.submitScanOut({ submitOutFormList: [{ ...lines[0], materialCode, stockOutId: stockOutId! }] })
  // A code that belongs to no piece of the product is refused both when it is checked and when it
  // is submitted.
  await expect(submit(['WL1'])).rejects.toThrow()
  await submit([pieces[0].materialCode])
  // Leaving the warehouse only releases the lock. The free stock was reduced at the request and
  // must not fall a second time.
  expect(await find()).toMatchObject({ stockNum: stockNum - 1, locksNum: 0 })
})

test('every message to an operator opens what it is about', async () => {
  await signIn(demoPhones.admin)
  // Maps the route of a message to the call that loads its page. A route missing here makes the
  // loop below throw.
  const open: Partial<Record<string, (id: api.Id) => Promise<unknown>>> = {
    outRepairDetail: api.queryAdminOrderInfo,
    adminAssistDetail: id => api.assistDetail({ id }),
    purchaseOrderDetail: id => api.fetchPurchaseDetail({ id }),
    adminSpareStockInDetail: stockInId => api.queryStockInBaseInfo({ stockInId }),
    adminSpareStockOutDetail: stockOutId => api.queryStockOutBaseInfo({ stockOutId }),
  }
  const { records } = await api.getAdminMesgList({ current: 1, size: 999 })
  const documents = records.filter(({ messageType }) => messageType !== 2)
  for (const { appRoute, sourceBillId = '' } of documents)
    expect(await open[appRoute!]!(sourceBillId)).toBeTruthy()
  // Together with the loop this proves that each route of the map occurs in at least one message,
  // so none goes untested.
  expect(new Set(documents.map(({ appRoute }) => appRoute)).size).toBe(Object.keys(open).length)
})

test('every card of the approval centre has a document behind it', async () => {
  await signIn(demoPhones.admin)
  // Keyed by the type of the document; a type that is not listed is taken for a purchase.
  const open: Record<number, (id: api.Id) => Promise<unknown>> = {
    22: stockOutId => api.queryStockOutBaseInfo({ stockOutId }),
    23: stockInId => api.queryStockInBaseInfo({ stockInId }),
    24: id => api.assistDetail({ id }),
    35: api.queryAdminOrderInfo,
  }
  for (const handleState of [1, 2, 3]) {
    const { records } = await api.getApproveListPage({ handleState, size: 999 })
    expect(records.length).toBeGreaterThan(10)
    // Lists need distinct ids, also where one document gives several cards, as a purchase does
    // with its approvals.
    expect(new Set(records.map(({ toDoListId }) => toDoListId)).size).toBe(records.length)
    for (const { typeId, state, toDoId } of records) {
      // A repairman hands his order over: that is about the order itself.
      const kind = typeId === 24 && state === 5 ? 35 : typeId
      expect(await (open[kind] ?? (id => api.fetchPurchaseDetail({ id })))(toDoId)).toBeTruthy()
    }
  }
})
