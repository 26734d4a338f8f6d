import type { Browser, Page } from '@playwright/test'
import { agree, header, openPurchase } from './buying'
import { asOperator as test, colleague, control, demoPhones, expect, hold } from './journey'
import { back, button, card, handPhoto, onTop, pauseAndReload, tab, tap } from './screen'

const choice = (page: Page, name: string | RegExp) => page.getByRole('radio', { name }).last()

/** The second of those whose word a purchase needs. */
async function secondApprover(browser: Browser) {
  const page = await colleague(browser, demoPhones.both, true)
  await page.goto('/')
  return page
}

/** What the company hears of its request. */
async function openRequest(browser: Browser, id: number) {
  const page = await colleague(browser, demoPhones.company)
  await page.goto(`/#/pages/user/spare-part-purchase/detail/index?id=${id}`)
  return page
}

test.beforeEach(({ page }) => page.goto('/'))

test('a request goes back to its applicant; what was entered for it outlives a change of tab and a reload', async ({
  page,
  browser,
}) => {
  await openPurchase(page, 20040)
  const price = onTop(page).getByPlaceholder('请输入预估单价').first()
  await choice(page, '通过').tap()
  await price.fill('186')
  await onTop(page).getByText('请选择备件类别').first().tap()
  await page.getByPlaceholder('请输入关键字搜索').fill('轴承')
  await page.getByRole('listitem').filter({ hasText: '轴承' }).last().tap()
  await button(page, '确定').tap()
  await expect(onTop(page).locator('.form-row', { hasText: '类别' }).first()).toContainText('-')

  await tab(page, '地址').tap()
  await expect(price).toBeHidden()
  await tab(page, '采购确认').tap()
  await expect(price).toHaveValue('186.00')
  await pauseAndReload(page)
  await expect(price).toHaveValue('186.00')
  await expect(choice(page, '通过')).toBeChecked()

  // Its photo is still on its way.
  const release = await hold(page, '**/storage')
  await button(page, '修改').tap()
  await button(page, /上传图片/).tap()
  await handPhoto(page, button(page, '从手机相册选择'))
  await button(page, '保存').tap()
  release()
  await expect(card(page, '骨架油封').getByRole('button', { name: '查看图片' })).toHaveText('2')

  await choice(page, '驳回修改').tap()
  await expect(price).toBeHidden()
  const reason = '请补充轴承的精度等级'
  await button(page, '采购单确认').tap()
  await onTop(page).getByPlaceholder('请输入驳回原因').fill(reason)
  await tap(button(page, '采购单确认'), header(page).getByText('驳回修改'))
  await expect(tab(page, '采购确认')).toBeHidden()

  const applicant = await openRequest(browser, 20040)
  await expect(onTop(applicant)).toContainText(reason)
  await expect(button(applicant, '修改备件申请')).toBeVisible()
})

test('an approval is refused, another withdrawn and its purchase cancelled: everybody reads why', async ({
  page,
  browser,
}) => {
  const approver = await secondApprover(browser)
  await openPurchase(approver, 20030)
  await button(approver, '拒绝').tap()
  await expect(approver.getByText('请输入拒绝审批备注')).toBeVisible()
  const objection = '价格高于上次采购，请重新询价'
  await approver.getByPlaceholder('请输入审批备注').fill(objection)
  await pauseAndReload(approver)
  await expect(approver.getByPlaceholder('请输入审批备注')).toHaveValue(objection)
  await button(approver, '拒绝').tap()
  await expect(header(approver)).toContainText('审批失败')

  await openPurchase(page, 20030)
  await tab(page, '审批').tap()
  await expect(card(page, '请购审批')).toContainText(objection)
  await back(page)

  await openPurchase(page, 20032)
  await button(page, '撤回').tap()
  await button(page, '确认撤回').tap()
  await expect(header(page)).toContainText('待采购')
  await tab(page, '备件需求').tap()
  await button(page, '取消采购').tap()
  await choice(page, '其他').tap()
  const reason = '已从其他车间调拨'
  await page.getByPlaceholder('请输入取消原因').fill(reason)
  await button(page, '确认').tap()
  await expect(header(page)).toContainText('已取消')
  await expect(header(page)).toContainText(reason)

  const applicant = await openRequest(browser, 20032)
  await expect(onTop(applicant)).toContainText(reason)
})

test('a scattered purchase is billed, paid by the customer, and approved up to the seal', async ({
  page,
  browser,
}) => {
  await openPurchase(page, 20002)
  await choice(page, '线下采购').tap()
  await onTop(page).getByPlaceholder('请填写实际渠道').fill('恒沛工业品有限公司')
  await onTop(page).getByPlaceholder('请填写含税单价').fill('2600')
  await button(page, '发送账单').tap()
  // 2600 and 200 × 0.342; what the first supplier of the mall has cancelled costs nothing.
  await expect(onTop(page)).toContainText('2668.40')
  await button(page, '增加').tap()
  await expect(onTop(page)).toContainText('2935.24')
  await pauseAndReload(page)
  await expect(onTop(page)).toContainText('2935.24')
  await button(page, '确认发送').tap()
  await choice(page, /^非合作供方付款/).tap()
  await button(page, '添加').tap()
  await expect(button(page, /顾明川/)).toBeVisible()
  await pauseAndReload(page)
  await button(page, /顾明川/).tap()
  await button(page, '确定(1/10)').tap()
  await expect(page.locator('.copy-users')).toContainText('顾明川')
  await expect(choice(page, /^非合作供方付款/)).toBeChecked()
  await button(page, '确认提交').tap()
  await expect(header(page)).toContainText('待付款')

  await control(page, 'purchases/move', { id: 20002, move: 'pay' })
  await back(page)
  await openPurchase(page, 20002)
  await agree(page)
  const approver = await secondApprover(browser)
  await openPurchase(approver, 20002)
  await agree(approver)
  await expect(card(approver, '请购审批')).toContainText('审批成功')

  await back(page)
  await openPurchase(page, 20002)
  await tab(page, '账单').tap()
  await expect(card(page, '实付合计')).toContainText('2935.24')
  await expect(card(page, '支付信息')).toContainText('线下打款')
  await tab(page, '审批').tap()
  await button(page, '提交用印审批').tap()
  await button(page, '确认提交').tap()
  await agree(page)
  await expect(card(page, '用印审批')).toContainText('审批中')
})

test("words and people that were meant for one approval don't go into the next", async ({ page }) => {
  const id = 20022
  const atTheComputer = async (...moves: string[]) => {
    for (const move of moves) await control(page, 'purchases/move', { id, move })
    await pauseAndReload(page)
  }
  const remark = page.getByPlaceholder('请输入审批备注')
  const told = page.locator('.copy-users')

  await openPurchase(page, id)
  await tab(page, '审批').tap()
  await button(page, '提交用印审批').tap()
  await button(page, '添加').tap()
  await button(page, /顾明川/).tap()
  await button(page, '确定(1/10)').tap()
  await pauseAndReload(page)
  await expect(told).toContainText('顾明川')
  await button(page, '取消').tap()

  await atTheComputer('submit')
  await remark.fill('仅此一次')
  await atTheComputer()
  await expect(remark).toHaveValue('仅此一次')
  await atTheComputer('agree', 'agree', 'submitPayment')
  await expect(page.getByRole('heading', { name: '付款审批' }).last()).toBeVisible()
  await expect(remark).toHaveValue('')

  await atTheComputer('agree', 'agree')
  await button(page, '提交核销审批').tap()
  await expect(told).toBeVisible()
  await expect(told).not.toContainText('顾明川')
})
