import type { Page } from '@playwright/test'
import { asOperator as test, colleague, control, demoPhones, expect, hold } from './journey'
import {
  back,
  button,
  card,
  cards,
  onTop,
  openAddress,
  pauseAndReload,
  queryOf,
  tab,
  tap,
  title,
} from './screen'

test('a repair team gets help: accepted, priced, approved by somebody else, and supplemented', async ({
  page,
}) => {
  await page.goto('/')
  await openAddress(page, '/pages/admin/assist/index')
  await tab(page, '待确认').tap()
  // A card that is only just coming has no text to be seen yet.
  const number = (await cards(page).first().getByText(/^XZ/).textContent())!
  await card(page, number).tap()
  await button(page, '协助确认').tap()
  await page.getByRole('radio', { name: '通过' }).check()
  await page.getByPlaceholder(/推荐的协助维修/).fill('恒沛工业服务有限公司')
  await tap(button(page, '协助确认'), page.getByText('提交成功'))

  // Who helps is looked up on another page, and the phone reloads between the two.
  await onTop(page).getByPlaceholder('请填写金额').fill('19.99')
  await onTop(page).getByPlaceholder('请填写供应商', { exact: true }).fill('恒沛工业服务有限公司')
  await button(page, '选择维修员').tap()
  await expect(title(page)).toHaveText('维修员列表')
  const helper = onTop(page).locator('.repairman-card:not(.disabled)').first()
  const name = await helper.locator('.line > b').innerText()
  await pauseAndReload(page)
  await helper.tap()
  await expect(onTop(page).locator('.repairman-card')).toContainText(name)
  await expect(onTop(page).getByPlaceholder('请填写金额')).toHaveValue('19.99')
  await tab(page, '平台外').tap()
  await button(page, '增加协助员').tap()
  await button(page, '提交审批').tap()
  await expect(onTop(page).locator('.form-row.invalid')).toHaveCount(3)
  await button(page, '删除协助员1').tap()
  await tap(button(page, '提交审批'), page.getByText('确认提交审批？'))
  await button(page, '确定').tap()
  await expect(card(page, '处理信息')).toContainText('19.99')

  await control(page, 'helpOrders/agree', { id: queryOf(page).get('id')! })
  await page.reload()
  await expect(card(page, '基本信息')).toContainText('已完成')
  await button(page, '补录协助员数据').tap()
  await button(page, '选择维修员').tap()
  await onTop(page).locator('.repairman-card:not(.disabled)').first().tap()
  await tap(button(page, '确认补录'), page.getByText('确认提交补录？'))
  await button(page, '确定').tap()
  await expect(title(page)).toHaveText('协助申请单详情')
  await expect(onTop(page).locator('.repairman-card')).toHaveCount(2)
  await back(page)
  await tab(page, '全部').tap()
  await expect(card(page, number)).toContainText('已完成')
})

test('a request for help is refused with a reason', async ({ page }) => {
  await page.goto('/')
  await openAddress(page, '/pages/admin/assist/index')
  await tab(page, '待确认').tap()
  await cards(page).first().tap()
  await page.getByRole('radio', { name: '拒绝' }).check()
  await button(page, '协助确认').tap()
  await expect(onTop(page).locator('.form-row.invalid')).toHaveCount(1)
  await page.getByPlaceholder('请输入拒绝原因').fill('请先联系设备厂家')
  await tap(button(page, '协助确认'), page.getByText('提交成功'))
  await expect(card(page, '基本信息')).toContainText('已取消')
  await expect(card(page, '基本信息')).toContainText('请先联系设备厂家')
})

test('whoever leaves while his word is on its way finds what has come of it', async ({ page }) => {
  await page.goto('/')
  await openAddress(page, '/pages/admin/assist/index')
  await tab(page, '待确认').tap()
  const number = (await cards(page).first().getByText(/^XZ/).textContent())!
  await card(page, number).tap()
  await page.getByRole('radio', { name: '拒绝' }).check()
  await page.getByPlaceholder('请输入拒绝原因').fill('请先联系设备厂家')
  const send = await hold(page, '**/update/refuse?*')
  await button(page, '协助确认').tap()
  await back(page)
  await card(page, number).tap()
  await expect(page.getByRole('radio', { name: '拒绝' })).toBeVisible()
  send()
  await expect(card(page, '基本信息')).toContainText('已取消')
  await back(page)
  await expect(cards(page, number)).toHaveCount(0)
})

test('work that was sent back goes out as a colleague has corrected it, and a refusal is for one approval', async ({
  page,
  browser,
}) => {
  const other = await colleague(browser, demoPhones.both, true)
  for (const phone of [page, other]) await phone.goto('/')
  const reason = (phone: Page) => onTop(phone).getByPlaceholder('请输入拒绝原因')
  const money = (phone: Page) => onTop(phone).getByPlaceholder('请填写金额')
  const state = (phone: Page) => card(phone, '基本信息')
  async function refuse(phone: Page) {
    await phone.getByRole('radio', { name: '拒绝' }).check()
    await reason(phone).fill('金额偏高')
  }
  async function submit(phone: Page) {
    await tap(button(phone, '提交审批'), phone.getByText('确认提交审批？'))
    await button(phone, '确定').tap()
    await expect(state(phone)).toContainText('待审批')
  }
  for (const phone of [page, other]) {
    await openAddress(phone, '/pages/admin/assist/detail?id=540004&tabkey=audit')
    await refuse(phone)
  }
  await button(other, '确认审批').tap()
  await expect(state(other)).toContainText('待处理')
  await pauseAndReload(page)
  for (const phone of [page, other]) {
    await tab(phone, '协助处理').tap()
    await expect(money(phone)).toHaveValue('1200')
  }

  await money(other).fill('1000')
  await submit(other)
  await refuse(other)
  await button(other, '确认审批').tap()
  await expect(state(other)).toContainText('待处理')
  await onTop(page).getByPlaceholder('请填写供应商联系方式').fill('051988120018')
  await submit(page)
  await expect(page.getByRole('radio', { name: '拒绝' })).not.toBeChecked()
  await tab(page, '协助处理').tap()
  await expect(card(page, '处理信息')).toContainText('1000.00')
  await expect(card(page, '处理信息')).toContainText('051988120018')
})
