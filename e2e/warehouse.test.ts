import { createWorld } from '../sandbox/world'
import {
  back,
  button,
  card,
  cards,
  handPhoto,
  onTop,
  openAddress,
  pauseAndReload,
  tab,
  tap,
  typeCode,
} from './screen'
import { asOperator as test, colleague, control, demoPhones, expect, hold, signInByHand } from './journey'

// The sandbox starts with the same records every time.
const { storedSpares, warehouseDocuments, outRepairs } = createWorld()

const stockOf = (text: string) => Number(/库存：\s*(\d+)/.exec(text)![1])

test.beforeEach(({ page }) => page.goto('/'))

test('twelve kinds of goods are scanned in, past a reload, and then lie in the warehouse', async ({
  page,
}) => {
  const arrival = warehouseDocuments.find(({ kind, lines }) => kind === 'in' && lines.length === 12)!
  const known = arrival.lines.filter(({ spare }) => spare)
  const [first] = known

  await openAddress(page, `/pages/admin/spare/library/detail?id=${first!.spare!.productId}`)
  const stock = onTop(page).getByText('当前库存')
  await expect(stock).toContainText(/\d/)
  const before = stockOf((await stock.innerText()).replace('当前库存', '库存'))
  await back(page)

  await openAddress(page, '/pages/admin/spare/stock-in/index')
  const next = card(page, '待审批')
  const content = await next.locator('.lead dd').innerText()
  await next.tap()
  await tab(page, '审批').tap()
  const remark = page.getByPlaceholder('请输入审批备注')
  await remark.fill('数量已核对')
  await tab(page, '入库内容').tap()
  await pauseAndReload(page)
  await tab(page, '审批').tap()
  await expect(remark).toHaveValue('数量已核对')
  await button(page, '同意').tap()
  await expect(button(page, '扫码入库')).toBeVisible()
  await back(page)
  await expect(card(page, content)).toContainText('待入库')

  await card(page, arrival.num).getByRole('button', { name: '扫码入库' }).tap()
  await button(page, '扫码').tap()
  for (const { spare } of known.slice(0, 5)) await typeCode(page, spare!.productCode)
  await expect(page.getByRole('status')).toContainText('已确认 5/12')
  await typeCode(page, first!.spare!.productCode)
  await expect(page.getByRole('status')).toContainText('有重复的备件码')
  await typeCode(page, '6901234567892')
  await expect(page.getByRole('status')).toContainText('请扫描指定备件的备件码')

  await page.reload()
  await expect(onTop(page)).toContainText('5/12')
  await button(page, '扫码').tap()
  await button(page, /输入编码/).tap()
  await expect(page.getByPlaceholder(/下方的编码/)).toBeFocused()
  // A scanner that types ends each code with the enter key, and waits for nothing.
  for (const { spare } of known.slice(5)) {
    await page.keyboard.type(spare!.productCode)
    await page.keyboard.press('Enter')
  }
  // The scanner has closed by itself.
  await button(page, '确认提交').tap()
  await expect(page.getByText('还有备件未入库确认')).toBeVisible()
  await button(page, '新类入库').tap()
  await button(page, /A区/).tap()
  await button(page, '1号货架').tap()
  await button(page, '第2层').tap()
  await button(page, '确定').tap()
  await tap(button(page, '确认提交'), page.getByRole('dialog').getByText('请核对入库单'))
  await button(page, '确定').tap()
  await expect(card(page, arrival.num)).toContainText('入库成功')

  await openAddress(page, `/pages/admin/spare/library/detail?id=${first!.spare!.productId}`)
  await expect(stock).toContainText(String(before + first!.num))
  await tab(page, '入库记录').tap()
  await card(page, arrival.num).tap()
  await card(page, first!.productName).tap()
  await expect(cards(page, 'WL')).toHaveCount(first!.num)
})

test('whoever has to sign in again goes on with the goods that he has scanned', async ({ page }) => {
  const arrival = warehouseDocuments.find(({ kind, lines }) => kind === 'in' && lines.length === 12)!
  await openAddress(page, '/pages/admin/spare/stock-in/index')
  await card(page, arrival.num).getByRole('button', { name: '扫码入库' }).tap()
  await button(page, '扫码').tap()
  const [first, second] = arrival.lines.filter(({ spare }) => spare)
  for (const { spare } of [first!, second!]) await typeCode(page, spare!.productCode)
  await expect(page.getByRole('status')).toContainText('已确认 2/12')
  await control(page, 'sessions/expire', { phone: demoPhones.admin })
  await page.reload()
  await expect(button(page, '账号密码登录')).toBeVisible()

  await signInByHand(page, demoPhones.admin)
  await expect(onTop(page)).toContainText('接入企业')
  await openAddress(page, `/pages/admin/spare/stock-in/detail?id=${arrival.id}`)
  await button(page, '扫码入库').tap()
  await expect(onTop(page)).toContainText('2/12')
  await expect(card(page, first!.productName)).toContainText('已确认')
})

test('spares leave for a repair, piece by piece, and the old parts come back', async ({ page, browser }) => {
  const counted = storedSpares.find(({ productModel }) => productModel === '7014C P4 DB 配对')!
  const plain = storedSpares.find(({ productModel }) => productModel === 'NK 30/20')!
  const { id } = outRepairs[0]!

  const worker = await colleague(browser, demoPhones.company)
  await worker.goto(`/#/pages/user/spare-part-inventory/stock-out?source=2&repairOrderId=${id}`)
  for (const { productModel } of [counted, plain]) {
    await worker.getByPlaceholder(/请输入备件名称/).fill(productModel!)
    await worker.keyboard.press('Enter')
    await expect(cards(worker)).toHaveCount(1)
    await card(worker, productModel!).getByRole('button', { name: '增加' }).tap()
  }
  await button(worker, '去领用').tap()
  await button(worker, '提交').tap()
  await expect(worker).toHaveURL(/outrepair\/detail/)

  await openAddress(page, '/pages/admin/spare/stock-out/index')
  const request = card(page, '委外维修(仓库直出)')
  await request.tap()
  await button(page, '同意').tap()
  await button(page, '扫码出库').tap()
  await button(page, '扫码').tap()
  await typeCode(page, counted.productCode)
  await expect(page.getByRole('status')).toContainText('需扫物料码出库')
  await typeCode(page, plain.pieces[0]!.materialCode)
  await expect(page.getByRole('status')).toContainText('不属于此备件')
  await typeCode(page, counted.pieces[0]!.materialCode)
  await typeCode(page, plain.productCode)
  await button(page, '确认提交').tap()
  await button(page, '确定').tap()
  await expect(onTop(page)).toContainText('出库成功')

  await button(page, '旧件回收').tap()
  await button(page, /选择在库备件台账/).tap()
  await onTop(page).getByPlaceholder('请输入备件名称或型号搜索').fill('NK 30')
  await page.keyboard.press('Enter')
  await card(page, plain.productCode).tap()
  const form = (text: string) => onTop(page).locator('.pub-form', { hasText: text })
  await expect(form('备件1').getByLabel('备件名称')).toHaveValue(plain.productName)
  await form('备件1').getByLabel('数量').fill('1')
  await button(page, /增加备件/).tap()
  await form('备件2').getByLabel('备件名称').fill('旧主轴隔套')
  await form('备件2').getByLabel('数量').fill('2')
  await form('备件2').getByText('请选择存放位置').tap()
  await page.getByRole('radio', { name: /C区/ }).tap()
  await button(page, '确定').tap()
  // The phone closes the app while the photo is on its way.
  await hold(page, '**/sandbox/storage')
  const upload = page.waitForRequest('**/sandbox/storage')
  await button(page, /上传图片/).tap()
  await handPhoto(page, button(page, '从手机相册选择'))
  await upload
  await pauseAndReload(page)
  await expect(form('备件2').getByLabel('备件名称')).toHaveValue('旧主轴隔套')
  await expect(button(page, '查看图片')).toBeVisible()
  await button(page, '提交').tap()
  await button(page, '确定').tap()
  await expect(onTop(page)).toContainText('出库单详情')

  await openAddress(page, '/pages/admin/spare/stock-in/index')
  await expect(card(page, '旧主轴隔套×2')).toContainText('待审批')
})

test('a spare is found among two thousand', async ({ page }) => {
  await control(page, 'warehouse/fill', { warehouseId: 3102, count: 2000 })
  await openAddress(page, '/pages/admin/spare/library/index')
  await tab(page, '机加分库').tap()
  const search = page.getByPlaceholder('请输入备件名称或型号进行搜索')
  await search.fill('接触器')
  await page.keyboard.press('Enter')
  await expect(card(page, 'ZX-')).toContainText('接触器')

  async function choose(title: string, name: string) {
    await button(page, '筛选').tap()
    await button(page, new RegExp(title)).tap()
    const sheet = page.getByRole('dialog', { name: title })
    await sheet.getByRole('searchbox').fill(name)
    await sheet.getByRole('radio', { name }).first().tap()
    await sheet.getByRole('button', { name: '确定' }).tap()
    await onTop(page).locator('.panel').getByRole('button', { name: '确定' }).tap()
  }
  await choose('请选择存放位置', 'A区')
  await expect(cards(page, 'A区')).toHaveCount(10)
  await expect(cards(page, 'B区')).toHaveCount(0)
  await choose('请选择备件类别', '滤芯')
  await expect(onTop(page)).toContainText('没有找到备件')
  await search.fill('')
  await page.keyboard.press('Enter')
  await expect(card(page, 'ZX-')).toContainText('滤芯')
})
