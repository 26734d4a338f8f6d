import type { Page, Request } from '@playwright/test'
import { createWorld } from '../sandbox/world'
import { createKnowledge } from '../sandbox/world/knowledge'
import { mallGoods } from '../sandbox/world/mall'
import { taskItemStatusEnu } from '../src/common/constant/plan'
import type { QueryParams } from '../src/router/navigateHelper'
import { pageTable } from '../src/router/pageTable'
import { demoPhones, expect, signedOut as test, signIn } from './journey'

/** The first one whom a page is for opens it. */
const people = [
  { who: 'a stranger', visitor: 'stranger', phone: undefined },
  { who: 'a worker', visitor: 'companyUser', phone: demoPhones.company },
  { who: 'a customer', visitor: 'privateUser', phone: demoPhones.lightweight },
  { who: 'an operator', visitor: 'admin', phone: demoPhones.admin },
] as const

type Opening = [part: string, query: QueryParams]

// The sandbox starts with the same records every time.
const {
  tasks,
  repairs,
  outRepairs,
  repairers,
  devices,
  verifications,
  experts,
  personalDevices,
  products,
  purchases,
  storedSpares,
  warehouseDocuments,
  companies,
  parks,
  helpOrders,
} = createWorld()
const { plan } = tasks[0]!
/** The first stock documents that have moved something for the company. */
const [stockIn, stockOut] = ['in', 'out'].map(kind =>
  warehouseDocuments.find(one => one.kind === kind && one.state === 14 && one.tenantId === plan.tenantId)!,
)
const { warehouse, productId } = storedSpares[0]!
const fromMall = purchases.find(({ mallOrders }) => mallOrders.length)!

/** The pages of an inspection family, opened for items that wait for the worker. */
function inspection(name: string, type: number): Opening[] {
  const { plan, group, item, runId, taskItemId } = tasks.find(
    ({ plan, itemState }) => plan.type === type && itemState === taskItemStatusEnu.running,
  )!
  const { id, planId, device } = plan
  const query = {
    id,
    planId,
    assetId: device.assetId,
    planGroupId: group.planGroupId,
    taskItemIds: taskItemId,
  }
  return [
    [`/index/${name}/`, { ...query, planItemId: runId }],
    [`/index/${name}/record-detail/`, { id: item.planItemId }],
    [`/temp-${name}`, query],
  ]
}

/**
 * What pages are opened with, by a part of their path; a later line wins. Most need nothing. A page that does and has no
 * line here fails, because the backend refuses what it asks for.
 */
const queries: Opening[] = [
  ['/device-detail/', { type: plan.type, id: plan.device.id, assetId: plan.device.assetId }],
  ...inspection('check', 3),
  ...inspection('patrol', 4),
  ...inspection('preserve', 5),
  ['/pending/', { typeId: 4 }],
  ['/approvehistory/', { billType: plan.type, id: plan.id }],
  ['/device-approve', { id: devices[0]!.id }],
  ['/verificationdetail/', { id: verifications[0]!.id }],
  ['/repairdetail/', { id: repairs[0]!.id, type: 6 }],
  ['/outrepair/detail/', { id: outRepairs[0]!.id }],
  ['/outrepair/detail/apply-invoice', { billId: outRepairs[0]!.id }],
  ['/outrepair/detail/bill-info', { id: outRepairs.find(({ bill }) => bill)!.bill!.id }],
  ['/outrepair/detail/invoice-info', { id: outRepairs.find(({ invoice }) => invoice)!.invoice!.id }],
  // The first purchase is on its way.
  ['/outrepair/spare-logistics-info/', { purchaseId: purchases[0]!.purchaseId }],
  ['/inventory-log/detail-stock-in', { id: stockIn!.id }],
  ['/inventory-log/detail-stock-out', { id: stockOut!.id }],
  ['/spare-part-purchase/detail/', { purchaseId: purchases[0]!.purchaseId }],
  ['/admin/order/', { id: purchases[0]!.id, purchaseId: purchases[0]!.purchaseId, productId }],
  ['/admin/order/modules/online-order-detail', { orderId: fromMall.mallOrders[0]!.orderId }],
  ['/admin/spare/library/detail', { id: productId }],
  ['/admin/spare/particulars/', { recordInId: stockIn!.lines[0]!.recordId }],
  ['/admin/spare/stock-in/', { id: stockIn!.id, stockId: stockIn!.id, warehouseId: warehouse.warehouseId }],
  [
    '/admin/spare/stock-out/',
    { id: stockOut!.id, stockId: stockOut!.id, warehouseId: warehouse.warehouseId },
  ],
  ['/admin/product/detail', { extSkuId: mallGoods[0]!.extSkuId, channelId: mallGoods[0]!.channelId }],
  ['/repair-man/', { userId: repairers[0]!.userId }],
  ['/quickly-index/devices/', { id: personalDevices[0]!.id }],
  ['/quickly-index/product/', { id: products[0]!.id }],
  ['/admin/company/detail/', { id: companies[0]!.id, type: 1 }],
  ['/admin/device/detail/', { id: plan.device.id, assetId: plan.device.assetId, tenantId: plan.tenantId }],
  ['/admin/out-repair/inner-detail/', { id: repairs[0]!.id }],
  [
    '/admin/park/',
    { userId: repairers[0]!.userId, companyCode: companies[0]!.companyCode, parkId: parks[0]!.parkId },
  ],
  ['/admin/park/service-map', { from: 'myServiceProvider' }],
  ['/admin/assist/', { id: helpOrders[0]!.id, orderHelpId: helpOrders[0]!.id }],
  ['/expert/detail', { id: experts[0]!.id }],
  ['/knowledge/list/detail', { id: createKnowledge()[0]!.entry.id }],
]

function addressOf(path: string) {
  const query = Object.assign(
    {},
    ...queries.filter(([part]) => path.includes(part)).map(([, query]) => query),
  )
  return `/${path}?${new URLSearchParams(query)}`
}

/** Notes what goes wrong behind a page, under the name of the page that was on top. */
function listen(page: Page) {
  const faults: string[] = []
  const open = new Set<Request>()
  let path = ''
  const report = (fault: string, where = path) => void faults.push(`${where}: ${fault}`)

  async function check(request: Request) {
    const where = path
    const response = await request.response()
    if (response?.headers()['content-type']?.startsWith('application/json')) {
      const { code, mesg } = await response.json()
      if (code && code !== '000000') report(`${mesg} (${new URL(request.url()).pathname})`, where)
    }
    open.delete(request)
  }
  // The chat's question for news is answered when there are some.
  page.on('request', request => request.url().includes('/chat/changes') || open.add(request))
  page.on('requestfailed', request => open.delete(request))
  page.on('requestfinished', check)
  page.on('pageerror', ({ message }) => report(message))
  page.on('console', message => message.type() === 'error' && report(message.text()))

  return {
    faults,
    report,
    enter: (next: string) => (path = next),
    answered: () => expect.poll(() => open.size, { intervals: [10] }).toBe(0),
  }
}

/** Says what is wrong with the looks of the page on top; undefined until it has something to show. */
function inspect() {
  const top = [...document.querySelectorAll('.page:not([aria-hidden])')].at(-1)
  if (!top?.checkVisibility() || !top.querySelector('.content > *')) return
  const waiting = [...top.querySelectorAll('.skeleton')].map(cards => cards.getBoundingClientRect())
  // The list of another tab may wait beside the screen.
  if (waiting.some(({ left, width }) => width && left < innerWidth)) return
  if (top.textContent.includes('页面出错了')) return ['breaks']
  return [...top.querySelectorAll('.content, .content *')]
    .filter(box => {
      const { overflowX, overflowY } = getComputedStyle(box)
      const scrollsDown = overflowX === 'hidden' || box.scrollHeight > box.clientHeight + 1
      return /auto|scroll/.test(overflowY) && scrollsDown && box.scrollWidth > box.clientWidth + 1
    })
    .map(box => `"${box.className}" is ${box.scrollWidth - box.clientWidth} px too wide`)
}

test.use({ viewport: { width: 360, height: 740 } })

for (const { who, phone } of people) {
  test(`every page of ${who} opens`, async ({ page }) => {
    const { faults, report, enter, answered } = listen(page)
    if (phone) await signIn(page, phone)
    await page.goto('/')
    await page.locator('.page .content > *').first().waitFor()
    for (const { path, for: visitors } of pageTable) {
      if (people.find(({ visitor }) => visitors.includes(visitor))!.who !== who) continue
      enter(path)
      await page.evaluate(address => void (location.hash = address), addressOf(path))
      try {
        // What the page asks for comes after its first look.
        await page.waitForFunction(inspect)
        await answered()
        const looks = await page.waitForFunction(inspect)
        for (const fault of (await looks.jsonValue())!) report(fault)
      } catch {
        report('keeps waiting')
      }
    }
    expect(faults).toEqual([])
  })
}
