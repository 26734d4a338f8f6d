import type { Page } from '@playwright/test'
import { agree, header, linkGoods, openPurchase, orderGoods, pay, setPayPassword } from './buying'
import { asOperator as test, colleague, control, demoPhones, expect } from './journey'
import { addPhoto, back, button, card, onTop, pauseAndReload, tab, tap, title } from './screen'

const spares = [
  ['角接触球轴承', '7206C'],
  ['骨架油封', 'TC 45×62×8'],
  ['梯形齿同步带', 'XL-220-037'],
  ['快插接头', 'PC8-02'],
  ['中间继电器', 'MY4N-J'],
  ['三角皮带', 'B-1750'],
  ['接近开关', 'LJ12A3'],
  ['光电开关', 'E3F-DS30'],
] as const

/** A purchase that has been confirmed, with so many lines to be priced. */
async function request(page: Page, count: number) {
  const token = await page.evaluate(() => JSON.parse(localStorage.getItem('tamsel.accessToken')!))
  const answer = await page.request.post('/sandbox/commodity/api/purchase/apply/saveOrUpdate', {
    headers: { Authorization: `Bearer ${token}` },
    data: {
      applyType: 3,
      organId: '',
      urgency: 2,
      products: spares
        .slice(0, count)
        .map(([productName, productModel]) => ({ productName, productModel, stockNum: 2 })),
    },
  })
  const { data: id } = await answer.json()
  await moveOn(page, id, 'confirm')
  return id as number
}

/** Somebody else takes the next step. */
const moveOn = (page: Page, id: number, move: string) => control(page, 'purchases/move', { id, move })

const field = (page: Page, spare: string, name: string) => card(page, spare).getByLabel(name)

async function price(page: Page, spare: string, yuan: string) {
  await card(page, spare).getByText('线下采购').tap()
  await field(page, spare, '实际渠道').fill('恒沛工业品有限公司')
  await field(page, spare, '含税单价').fill(yuan)
}

test.beforeEach(({ page }) => page.goto('/'))

test('two spares are priced, one is bought in the mall, all are approved and received with a photo', async ({
  page,
}) => {
  await setPayPassword(page)
  const id = await request(page, 3)
  await openPurchase(page, id)
  await price(page, '角接触球轴承', '186')
  await price(page, '骨架油封', '12.5')
  await card(page, '梯形齿同步带').getByText('合作供方-电商商城').tap()
  await button(page, '提交请购审批').tap()
  await expect(page.getByText('请在商城下单后, 再发送帐单')).toBeVisible()

  await card(page, '梯形齿同步带').getByRole('button', { name: '去商城采购' }).tap()
  await card(page, 'XL-220-037').tap()
  await orderGoods(page, 2)
  await linkGoods(page, 'XL-220-037')
  await button(page, '预下单').tap()
  await pay(page)
  await button(page, '查看采购单').tap()

  // What was typed before the mall is still there.
  await expect(title(page)).toHaveText('采购单详情')
  await tab(page, '备件需求').tap()
  await expect(field(page, '角接触球轴承', '含税单价')).toHaveValue('186.00')
  await button(page, '提交请购审批').tap()
  await expect(page.locator('.bottom-sheet').last()).toContainText('453.00')
  await button(page, '确认提交').tap()
  await expect(header(page)).toContainText('待审批')

  await tab(page, '审批').tap()
  await agree(page)
  await moveOn(page, id, 'agree')
  await moveOn(page, id, 'ship')
  await page.reload()
  await expect(header(page)).toContainText('采购中')
  await tab(page, '备件需求').tap()

  await tap(button(page, '确认收货'), button(page, '请选择备件库'))
  await button(page, '请选择备件库').tap()
  await button(page, '园区中心备件库').tap()
  await onTop(page).getByText('全选').tap()
  await button(page, '选在库备件').tap()
  await card(page, '库存').tap()
  await expect(button(page, '重新选择')).toBeVisible()
  await pauseAndReload(page)
  await expect(onTop(page)).toContainText('已选3种')
  await button(page, '确认收货').tap()
  await button(page, '确定').tap()
  await expect(page.getByText('请拍照确认')).toBeVisible()
  await addPhoto(page)
  await button(page, '确定').tap()

  await expect(header(page)).toContainText('到货待领')
  await button(page, '关联入库单').tap()
  await expect(onTop(page)).toContainText('待审批')
  await expect(onTop(page)).toContainText('梯形齿同步带')
})

test('prices of eight spares outlive a call, a reload and a look at another tab', async ({ page }) => {
  const id = await request(page, 8)
  await openPurchase(page, id)
  for (const [index, [spare]] of spares.entries()) await price(page, spare, `${index + 1}.5`)
  await field(page, spares[0][0], '税率(%)').fill('1')
  await field(page, spares[1][0], '实际渠道').fill('')

  // The phone closes the app in the middle of a word.
  await page.reload()
  const checkAll = async () => {
    for (const [index, [spare]] of spares.entries())
      await expect(field(page, spare, '含税单价')).toHaveValue(new RegExp(`^${index + 1}\\.50?$`))
    await expect(field(page, spares[0][0], '税率(%)')).toHaveValue('1')
    await expect(field(page, spares[1][0], '实际渠道')).toHaveValue('')
    await expect(field(page, spares[2][0], '实际渠道')).toHaveValue('恒沛工业品有限公司')
  }
  await checkAll()
  await back(page)
  await openPurchase(page, id)
  await checkAll()

  // One per cent is one per cent to the approvers, too.
  await button(page, '提交请购审批').tap()
  await expect(page.locator('.bottom-sheet').last()).toContainText('80.00')
  await button(page, '确认提交').tap()
  await expect(header(page)).toContainText('待审批')
  await tab(page, '备件需求').tap()
  await expect(card(page, spares[0][0]).locator('.row', { hasText: '税率' })).toContainText('1%')
})

test('two phones follow a purchase and receive it in parts: neither undoes what the other has done', async ({
  page,
  browser,
}) => {
  const other = await colleague(browser, demoPhones.admin, true)
  await other.goto('/')
  const first = '空压机空气滤芯'
  const parcel = (phone: Page) => field(phone, first, '物流公司及单号')
  for (const phone of [page, other]) await openPurchase(phone, 20027)
  await expect(parcel(other)).toBeVisible()
  await parcel(page).fill('顺丰 SF1001')
  await card(page, first).getByRole('button', { name: '提交跟踪' }).tap()
  await expect(page.getByText('提交跟踪成功')).toBeVisible()
  await card(other, first).getByRole('button', { name: '提交跟踪' }).tap()
  await expect(other.getByText('提交跟踪成功')).toBeVisible()
  await expect(parcel(other)).toHaveValue('顺丰 SF1001')

  for (const phone of [page, other]) {
    await tap(button(phone, '确认收货'), button(phone, '请选择备件库'))
    await button(phone, '请选择备件库').tap()
    await button(phone, '园区中心备件库').tap()
  }
  async function receive(phone: Page) {
    await button(phone, '确认收货').tap()
    await addPhoto(phone)
    await button(phone, '确定').tap()
  }
  await onTop(page).getByRole('checkbox').first().tap()
  await receive(page)
  await expect(title(page)).toHaveText('采购单详情')
  await onTop(other).getByText('全选').tap()
  await receive(other)
  await expect(onTop(other)).toContainText('已选1种')
  await expect(onTop(other)).not.toContainText(first)
  await button(other, '确认收货').tap()
  await button(other, '确定').tap()
  await expect(header(other)).toContainText('到货待领')
})
