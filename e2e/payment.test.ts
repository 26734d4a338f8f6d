import type { Page } from '@playwright/test'
import { colleague, control, demoPhones, expect, hold, holdAnswer, loseAnswer, test } from './journey'
import { addPhoto, back, button, card, onTop, openAddress, pauseAndReload, tap } from './screen'

const detail = '/pages/index/outrepair/detail'

/** Counts the requests to an operation. */
function count(page: Page, path: string) {
  let sent = 0
  page.on('request', request => void (sent += Number(request.url().includes(path))))
  return () => sent
}

/** Over the home page, so that there is a way back. */
async function open(page: Page, address: string) {
  await page.goto('/')
  await openAddress(page, address)
}

/** The order waits for its acceptance, and its bill to be paid. */
const order = 8014
const bill = '80140'

async function startPayment(page: Page, way: string) {
  const choice = page.getByRole('radio', { name: way })
  // The last sheet may still be on its way out.
  await expect(choice).toBeHidden()
  await tap(onTop(page).getByRole('button', { name: '支付', exact: true }), choice)
  await choice.tap()
}

const payInDialog = (page: Page) =>
  page
    .getByRole('dialog')
    .filter({ hasText: '不会产生真实扣款' })
    .getByRole('button', { name: '支付', exact: true })
    .tap()

test('a bill tells the truth about its card payment, whichever answer gets lost on the way', async ({
  page,
}) => {
  const payments = count(page, '/postPay/online?')
  await open(page, `${detail}/index?id=${order}`)
  await button(page, '支付账单').tap()
  await expect(card(page, '账单编号')).toContainText('待支付')

  // The backend holds the bill for a payment of which the phone has not heard.
  await loseAnswer(page, '**/postPay/online?*')
  await startPayment(page, '云闪付')
  await button(page, '确认并支付').dblclick()
  await button(page, '取消支付').tap()
  await expect(page.getByText('取消成功')).toBeVisible()
  expect(payments()).toBe(1)

  await startPayment(page, '云闪付')
  await button(page, '确认并支付').tap()
  await tap(button(page, '放弃支付'), page.getByText('取消成功'))

  await startPayment(page, '云闪付')
  await button(page, '确认并支付').tap()
  const network = '**/billInfo/*'
  await page.route(network, route => route.abort())
  await payInDialog(page)
  // Nobody is asked for the money again while the state of the bill is unknown.
  await expect(button(page, '重新加载')).toBeVisible()
  await expect(onTop(page).getByRole('button', { name: '支付', exact: true })).toHaveCount(0)
  await page.unroute(network)
  await button(page, '重新加载').tap()
  await expect(card(page, '账单编号')).toContainText('已支付')
  await back(page)
  await expect(button(page, '验收通过')).toBeVisible()
  await expect(onTop(page).getByRole('button', { name: '支付账单' })).toHaveCount(0)
})

test('nobody is asked for money after turning away from a payment', async ({ page }) => {
  await open(page, `${detail}/bill-info?id=${bill}&state=704&sourceSystem=tamsel`)
  const answer = await hold(page, '**/postPay/online?*')
  await startPayment(page, '云闪付')
  await button(page, '确认并支付').tap()
  await page.goBack()
  await expect(page.getByRole('radio', { name: '云闪付' })).toBeHidden()
  answer()
  await expect(page.getByText('取消成功')).toBeVisible()
  await expect(page.getByText('不会产生真实扣款')).toHaveCount(0)
  await expect(card(page, '账单编号')).toContainText('待支付')
})

test('a payment that somebody has turned away from leaves the next one alone, however late it is answered', async ({
  page,
}) => {
  const address = `${detail}/bill-info?id=${bill}&state=704&sourceSystem=tamsel`
  await open(page, address)
  const request = '**/postPay/online?*'
  const answer = await holdAnswer(page, request)
  const isHeld = page.waitForRequest(request)
  await startPayment(page, '云闪付')
  await button(page, '确认并支付').tap()
  await isHeld
  await page.goBack()
  await expect(page.getByRole('radio', { name: '云闪付' })).toBeHidden()
  await back(page)

  await openAddress(page, address)
  await onTop(page).getByRole('button', { name: '支付', exact: true }).tap()
  await tap(button(page, '取消支付'), page.getByText('取消成功'))
  await startPayment(page, '云闪付')
  await tap(button(page, '确认并支付'), page.getByText('不会产生真实扣款'))
  const late = page.waitForResponse(request)
  answer()
  await (await late).finished()
  await payInDialog(page)
  await expect(card(page, '账单编号')).toContainText('已支付')
})

test('a bank transfer is sent back, and an e-bank at a computer pays instead', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await open(page, `${detail}/bill-info?id=${bill}&state=704&sourceSystem=tamsel`)
  await startPayment(page, '线下打款')
  await button(page, '上传打款凭证').tap()
  await addPhoto(page)
  // The camera may take the phone's memory.
  await pauseAndReload(page)
  await expect(button(page, '删除')).toBeVisible()
  const taken = await hold(page, '**/offlinePay?*')
  await button(page, '确定').tap()
  await page.goBack()
  await expect(page.getByText('凭证须包含打款账户信息')).toBeHidden()
  taken()
  await expect(card(page, '账单编号')).toContainText('待确认')
  await expect(card(page, '打款凭证')).toBeVisible()

  await control(page, 'transfers/reject', { id: bill })
  await page.reload()
  await expect(card(page, '打款结果')).toContainText('未收到该笔打款')

  const answer = await hold(page, '**/corpPayUrl/*')
  await startPayment(page, '企业网银')
  await button(page, '复制').tap()
  await expect(page.getByText('支付地址生成中，请稍后再复制')).toBeVisible()
  answer()
  await expect(page.getByText('/quotation-info?id=')).toBeVisible()
  // On the way to the computer the phone closes the app.
  await pauseAndReload(page)
  await expect(page.getByText('/quotation-info?id=')).toBeVisible()
  await button(page, '复制').tap()
  await expect(page.getByText('成功复制到粘贴板')).toBeVisible()

  const computer = await context.newPage()
  await computer.goto(await page.evaluate(() => navigator.clipboard.readText()))
  await computer.getByRole('button', { name: '付款' }).click()
  await expect(computer.getByText('付款成功')).toBeVisible()
  await page.bringToFront()
  await page.reload()
  await expect(card(page, '账单编号')).toContainText('企业网银')
  await expect(card(page, '账单编号')).toContainText('已支付')
  // Nobody is asked for the money of a paid bill.
  await expect(page.getByText('请选择支付方式')).toHaveCount(0)
})

test('whoever has built a machine has its repair under warranty settled on account', async ({
  page,
  browser,
}) => {
  const address = `${detail}/index?id=8027`
  const customer = await colleague(browser, demoPhones.lightweight)
  await open(customer, address)
  await button(customer, '验收通过').tap()
  await button(customer, '确认').tap()
  await expect(customer.getByText('提交成功')).toBeVisible()

  await open(page, address)
  await onTop(page).getByRole('tab', { name: '账单信息' }).tap()
  await card(page, '维修报价单').tap()
  const answer = await hold(page, '**/postPay/confirm?*')
  await button(page, '确认账期结算').tap()
  await button(page, '确认').tap()
  await expect(page.getByRole('status')).toBeVisible()
  // He doesn't wait for it, and looks at the bill again.
  await back(page)
  await card(page, '维修报价单').tap()
  await expect(card(page, '账单编号')).toContainText('待支付')
  answer()
  await expect(card(page, '账单编号')).toContainText('待结算')
})

test('an invoice that failed is filed again with its whole address', async ({ page }) => {
  const applications = count(page, '/api/invoice?')
  const address = '砺岚智造园澄湖路18号 3号厂房'
  await open(page, `${detail}/index?id=8018`)
  await button(page, '更多操作').tap()
  await page.getByRole('menuitem', { name: '申请开票' }).tap()
  // Only what was paid: another bill has expired.
  await expect(card(page, '开票金额')).toContainText('1160.00')
  await page.getByPlaceholder('请输入发票抬头').fill('砺岚机械制造有限公司')
  await page.getByPlaceholder('请输入税号').fill('91320412MA1XK3T58X')
  // The backend has the application, but the phone never hears of it.
  await loseAnswer(page, '**/api/invoice?*')
  await button(page, '申请开票').dblclick()
  await expect(page.getByText('网络连接失败')).toBeVisible()
  await expect(page.getByText('平台正在处理开票信息')).toBeVisible()
  await expect(card(page, '地址')).toContainText(address)
  expect(applications()).toBe(1)

  await control(page, 'invoices/settle', { id: '28018', state: '924' })
  await page.reload()
  await button(page, '重新申请').tap()
  await expect(page.getByPlaceholder('请输入税号')).toHaveValue('91320412MA1XK3T58X')
  await button(page, '申请开票').tap()
  await expect(onTop(page)).toContainText('平台正在处理开票信息')
  await expect(card(page, '地址')).toContainText(address)
})

test('spares are asked for, mended, paid, followed and received', async ({ page }) => {
  const application = page.waitForResponse(/productBySystem/)
  await open(page, `${detail}/apply-plat-goods?id=8009`)
  await page.getByPlaceholder('请输入名称').fill('主轴皮带')
  await page.getByPlaceholder('请输入规格型号').fill('8M')
  await addPhoto(page)
  await button(page, '提交申请').tap()
  await expect(page.getByText('申请成功')).toBeVisible()
  await expect(page).not.toHaveURL(/apply-plat-goods/)
  const purchaseId = String((await (await application).json()).data)
  const move = (name: string) => control(page, 'purchases/move', { purchaseId, move: name })

  await move('sendBack')
  await open(page, `${detail}/apply-plat-goods?id=8009&purchaseId=${purchaseId}`)
  await expect(onTop(page)).toContainText('驳回原因：请补充规格型号')
  await page.getByPlaceholder('请输入规格型号').fill('8M-1200-30')
  await addPhoto(page)
  await expect(onTop(page).getByRole('button', { name: '删除', exact: true })).toHaveCount(2)
  await button(page, '提交申请').tap()
  await expect(page.getByText('申请成功')).toBeVisible()
  await expect(page).not.toHaveURL(/apply-plat-goods/)

  for (const name of ['confirm', 'sendBill']) await move(name)
  await open(page, `${detail}/bill-info?id=80090&state=707&sourceSystem=tamsel`)
  await expect(card(page, '账单明细')).toContainText('8M-1200-30')
  await startPayment(page, '云闪付')
  await button(page, '确认并支付').tap()
  await payInDialog(page)
  await expect(card(page, '账单编号')).toContainText('已支付')

  for (const name of ['agree', 'agree', 'ship', 'deliver']) await move(name)
  await open(page, `/pages/index/outrepair/spare-logistics-info/index?purchaseId=${purchaseId}`)
  await button(page, /物流单号/).tap()
  await button(page, '查看轨迹').tap()
  await expect(onTop(page)).toContainText('正在派送')

  await open(page, `${detail}/index?id=8009`)
  await button(page, '领取备件').tap()
  const parcel = page.getByRole('checkbox', { name: /CG\d+/ })
  await parcel.tap()
  await button(page, '确认收货').tap()
  await expect(page.getByText('请选择收货备件')).toBeVisible()
  await parcel.tap()
  await tap(button(page, '确认收货'), button(page, '确认'))
  await button(page, '确认').tap()
  await expect(page.getByText('确认收货成功')).toBeVisible()
})

test('a stored rating can be changed only once it is there', async ({ page }) => {
  await open(page, `${detail}/evaluate?orderId=18018&type=new&source=lightweight`)
  // The left half of the third star.
  const star = page.getByRole('radiogroup', { name: '服务质量' }).getByRole('radio', { name: '3分' })
  await star.tap({ position: { x: 8, y: 20 } })
  await expect(card(page, '服务质量')).toContainText('差')
  await addPhoto(page)
  await button(page, '提交').tap()
  await expect(page.getByText('评价成功')).toBeVisible()
  await expect(page).not.toHaveURL(/evaluate/)

  const stored = '**/outRepairOrder/score/*'
  await page.route(stored, route => route.abort())
  await open(page, `${detail}/evaluate?orderId=18018&type=edit&source=company`)
  await expect(button(page, '重新加载')).toBeVisible()
  await expect(page.getByRole('button', { name: '保存' })).toHaveCount(0)
  await page.unroute(stored)
  await button(page, '重新加载').tap()
  await addPhoto(page)
  await expect(onTop(page).getByRole('button', { name: '删除', exact: true })).toHaveCount(2)
  const saved = page.waitForRequest(request => request.method() === 'PUT' && request.url().includes('/score'))
  await button(page, '保存').tap()
  expect((await saved).postDataJSON()).toMatchObject({ attitude: 5, quality: 2.5 })
  await expect(page.getByText('修改评价成功')).toBeVisible()
})
