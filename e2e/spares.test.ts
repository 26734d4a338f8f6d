import { colleague, control, demoPhones, expect, holdAnswer, openUserCentre, test } from './journey'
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

test.beforeEach(async ({ page }) => {
  await page.goto('/')
  await openUserCentre(page)
})

test('a worker fills his carts in two stores, and sends the one that he needs today', async ({ page }) => {
  await button(page, '备件库存').tap()
  await button(page, '领用备件').tap()
  await button(page, '去领用').tap()
  await expect(page.getByText('请先选择备件，再去领用')).toBeVisible()

  const [mine, other] = [cards(page).nth(0), cards(page).nth(1)]
  const name = await mine.locator('.name').innerText()
  for (const spare of [mine, mine, other]) await spare.getByRole('button', { name: '增加' }).tap()
  await tab(page, '机加分库').tap()
  await expect(button(page, /已选/)).toHaveText('已选')
  await cards(page).first().getByRole('button', { name: '增加' }).tap()

  await pauseAndReload(page)
  await tab(page, '园区中心备件库').tap()
  await button(page, '去领用').tap()
  const sheet = page.locator('.bottom-sheet')
  await sheet.getByRole('checkbox').nth(1).tap()
  await button(page, '提交').tap()
  await expect(page.locator('.form-row.invalid')).toBeVisible()
  await page.getByPlaceholder('请输入领用原因').fill('磨床换轴承')
  await tap(button(page, '提交'), page.getByText('出库备件成功'))

  // What he left out stays in the cart, and the other store's cart is as it was.
  await expect(button(page, /已选/)).toHaveText(/1\s*已选/)
  await tab(page, '机加分库').tap()
  await expect(button(page, /已选/)).toHaveText(/1\s*已选/)

  await openAddress(page, '/pages/user/inventory-log/index')
  await expect(cards(page).first()).toContainText('磨床换轴承')
  await expect(cards(page).first()).toContainText(`${name}×2`)
  await cards(page).first().tap()
  await expect(title(page)).toHaveText('出库单详情')
  await expect(card(page, name)).toContainText(/出库数量：\s*2/)
})

test('who comes back to the store before his request is answered finds in the cart only what is left', async ({
  page,
}) => {
  await openAddress(page, '/pages/user/spare-part-inventory/index')
  await button(page, '领用备件').tap()
  for (const index of [0, 1]) await cards(page).nth(index).getByRole('button', { name: '增加' }).tap()
  await button(page, '去领用').tap()
  await page.locator('.bottom-sheet').getByRole('checkbox').nth(1).tap()
  await page.getByPlaceholder('请输入领用原因').fill('换轴承')
  const answer = await holdAnswer(page, '**/stockOut/save?*')
  await button(page, '提交').tap()
  // The phone's own back button closes the sheet, and then the page.
  await page.goBack()
  await expect(page.getByPlaceholder('请输入领用原因')).toBeHidden()
  await back(page)
  await button(page, '领用备件').tap()
  await expect(page.getByText('正在提交上次填写的内容')).toBeVisible()
  answer()
  await expect(button(page, /已选/)).toHaveText(/1\s*已选/)
  await expect(cards(page).nth(0).getByRole('spinbutton')).toHaveValue('')
})

test('two people want the last bearings, and the second one asks for what is left', async ({
  page,
  browser,
}) => {
  const other = await colleague(browser, demoPhones.company)
  const sheetOf = (phone: typeof page) => phone.locator('.bottom-sheet')
  async function choose(phone: typeof page, count: number) {
    await openAddress(phone, '/pages/user/spare-part-inventory/stock-out')
    await card(phone, '6205-2RS').getByRole('spinbutton').tap()
    await phone.keyboard.type(String(count))
    await button(phone, '去领用').tap()
    await phone.getByPlaceholder('请输入领用原因').fill('换轴承')
  }
  await choose(page, 10)
  await other.goto('/')
  await choose(other, 70)
  await tap(button(other, '提交'), other.getByText('出库备件成功'))

  await button(page, '提交').tap()
  await expect(sheetOf(page)).toContainText(/库存：\s*6/)
  await button(page, '提交').tap()
  await expect(page.getByText('深沟球轴承 6205-2RS 只剩6件')).toBeVisible()
  const count = sheetOf(page).getByRole('spinbutton')
  await expect(count).toHaveValue('10')
  await sheetOf(page).getByRole('button', { name: '减少' }).tap()
  await expect(count).toHaveValue('6')

  await count.tap()
  await page.keyboard.press('End')
  await page.keyboard.press('Backspace')
  await expect(count).toHaveValue('')
  await page.keyboard.type('4')
  await tap(button(page, '提交'), page.getByText('出库备件成功'))
  await openAddress(page, '/pages/user/inventory-log/index')
  await expect(cards(page).first()).toContainText('深沟球轴承×4')
})

test('a request for three spares comes back with a remark, is mended and sent again', async ({ page }) => {
  await button(page, '备件申请').tap()
  await button(page, '申请备件').tap()
  await button(page, '提交').tap()
  await expect(page.getByText('请选择申请部门').last()).toBeVisible()
  await button(page, /申请部门/).tap()
  await page.getByRole('radio').first().tap()
  await button(page, '确定').tap()

  const spares = ['主轴拉刀爪', '刀库换刀臂', '液压油滤芯']
  for (const [index, name] of spares.entries()) {
    if (index) await button(page, '增加备件').tap()
    await page.getByRole('textbox', { name: '备件名称' }).nth(index).fill(name)
    await page
      .getByRole('textbox', { name: '规格型号' })
      .nth(index)
      .fill(`型号${index + 1}`)
  }
  await tap(button(page, '提交'), page.getByText('申请成功'))

  await expect(title(page)).toHaveText('备件申请列表')
  await onTop(page)
    .getByPlaceholder(/单号、申请人/)
    .fill('主轴拉刀爪')
  await page.keyboard.press('Enter')
  await expect(cards(page)).toHaveCount(1)
  await cards(page).first().tap()
  for (const name of spares) await expect(card(page, name)).toContainText('数量：1')
  await control(page, 'purchases/move', { move: 'sendBack', purchaseId: queryOf(page).get('purchaseId')! })

  await page.reload()
  await expect(card(page, '基本信息')).toContainText('驳回原因')
  await button(page, '修改备件申请').tap()
  await expect(onTop(page)).toContainText('驳回原因')
  await expect(page.getByRole('textbox', { name: '备件名称' })).toHaveCount(3)
  await page.getByRole('textbox', { name: '规格型号' }).first().fill('HSK-A63')
  await button(page, '提交').tap()
  await expect(title(page)).toHaveText('备件申请详情')
  await expect(card(page, '基本信息')).toContainText('待确认')
  await back(page)

  await openAddress(page, '/pages/user/purchase-detail/index')
  await onTop(page)
    .getByPlaceholder(/备件名称/)
    .fill('主轴拉刀爪')
  await page.keyboard.press('Enter')
  await expect(cards(page)).toHaveCount(1)
  await expect(cards(page).first()).toContainText('HSK-A63')
})
