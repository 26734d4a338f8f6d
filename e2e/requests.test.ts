import type { Page } from '@playwright/test'
import { asCustomer, control, demoPhones, expect, hold, test } from './journey'
import {
  back,
  button,
  card,
  cards,
  handPhoto,
  onTop,
  openAddress,
  pauseAndReload,
  queryOf,
  speak,
  typeCode,
} from './screen'

const row = (page: Page, label: string) => onTop(page).locator('.form-row', { hasText: label }).first()

/** What orders have been sent, by the path of their operation. */
function recordOrders(page: Page) {
  const sent: [path: string, order: unknown][] = []
  page.on('request', request => {
    const path = /\/(\w+\/\w+)\/save\?/.exec(request.url())?.[1]
    if (path && request.method() === 'POST') sent.push([path, request.postDataJSON()])
  })
  return sent
}

async function chooseFault(page: Page) {
  await row(page, '故障类别').getByRole('button').tap()
  await page.getByText('机械故障').tap()
  await page.getByText('主轴异响').tap()
  await page.reload()
  await button(page, '确认').tap()
  await expect(row(page, '故障类别')).toContainText('主轴异响')
}

test('a company orders from the platform: the machine is scanned, all else is known', async ({ page }) => {
  const sent = recordOrders(page)
  await page.goto('/')
  await button(page, '外部报修').tap()
  await button(page, '继续报修').tap()
  const answer = await hold(page, '**/serviceId/5005?*')
  await button(page, /扫码选择/).tap()
  await typeCode(page, '3005,5005')
  await expect(page.getByRole('status')).toBeVisible()
  // The phone closes the app before it has heard what machine that is.
  await page.reload()
  answer()
  await expect(row(page, '维修设备')).toContainText('数控车床 5号')
  await expect(row(page, '数控系统')).toContainText('QH-50i')
  await chooseFault(page)
  await button(page, '立刻发布').dblclick()

  await expect(onTop(page)).toContainText('等待接单')
  const order = {
    assetId: 5005,
    afterSales: 0,
    subType: 1,
    companyAddress: expect.stringContaining('3号厂房'),
  }
  expect(sent).toEqual([['lightweight/repairOrder', expect.objectContaining(order)]])
  await button(page, '查看详情').tap()
  await expect(onTop(page)).toContainText('数控车床 5号')
})

test('an order whose answer is lost is not sent again unasked, whichever way the person comes back', async ({
  page,
}) => {
  const sent = recordOrders(page)
  let arrive = () => {}
  const hasArrived = new Promise<void>(resolve => (arrive = resolve))
  // The backend takes it, and the phone closes the app before it hears of that.
  await page.route('**/repair/save?**', route => void route.fetch().then(arrive), { times: 1 })
  const form = '/pages/index/repair/newrepair/new-repair?type=6'
  await page.goto(`/#${form}`)
  await button(page, /扫码选择/).tap()
  await typeCode(page, '3005,5005')
  await expect(onTop(page)).toContainText('数控车床 5号')
  await onTop(page).getByRole('textbox').fill('主轴异响')
  await button(page, '提交审批').tap()
  await hasArrived
  await page.reload()
  await expect(onTop(page).getByRole('textbox')).toHaveValue('主轴异响')
  await button(page, '提交审批').tap()
  await expect(page.getByText('可能已经提交成功')).toBeVisible()
  await button(page, '取消').tap()

  // From the machine's own page he reports it as if for the first time.
  await openAddress(page, `${form}&assetId=5005`)
  await expect(onTop(page)).toContainText('数控车床 5号')
  await onTop(page).getByRole('textbox').fill('主轴异响')
  await button(page, '提交审批').tap()
  await expect(page.getByText('可能已经提交成功')).toBeVisible()
  expect(sent).toHaveLength(1)
  await button(page, '仍要提交').tap()
  await expect(onTop(page)).toContainText('新建维修单审批')
  expect(sent).toHaveLength(2)
})

test('a company with a repair team lets the maker maintain a machine under warranty', async ({ page }) => {
  const sent = recordOrders(page)
  await page.route('**/query/repServType*', route => route.fulfill({ json: { code: '000000', data: 1 } }))
  await page.goto('/#/pages/repair/index?assetId=5006&repServType=1')
  await button(page, '设备厂家').tap()
  await expect(row(page, '是否停机')).toHaveCount(0)
  await onTop(page).getByRole('tab', { name: '保养' }).tap()
  await row(page, '期望到场时间').getByRole('button').tap()
  await page.getByText('4小时内').tap()
  await button(page, '立刻发布').tap()
  // Another repairman is busy with the machine.
  await button(page, '继续报修').tap()
  await expect(onTop(page)).toContainText('等待接单')
  const order = { afterSales: 1, subType: 3, repairType: [], expectedArrivalHours: 4 }
  expect(sent).toEqual([['lightweight/repairOrder', expect.objectContaining(order)]])
})

test('an emergency goes to the platform, whoever repairs for the company, and takes the order with it', async ({
  page,
}) => {
  const sent = recordOrders(page)
  await page.route('**/query/repServType*', route => route.fulfill({ json: { code: '000000', data: 1 } }))
  await page.goto('/#/pages/repair/index?orderId=8010&repServType=2')
  await button(page, '继续报修').tap()
  await expect(row(page, '设备名称')).toContainText('立式加工中心 2号')
  await expect(row(page, '故障类别')).toContainText('伺服驱动器报警')
  await button(page, '立刻发布').tap()
  await expect(onTop(page)).toContainText('等待接单')
  const order = { toRetailId: '8010', afterSales: 0, faultDesc: '刀库伺服驱动器损坏' }
  expect(sent).toEqual([['lightweight/repairOrder', expect.objectContaining(order)]])
})

asCustomer('a customer orders with photo and voice, after a reload in the middle', async ({ page }) => {
  const sent = recordOrders(page)
  await page.goto('/')
  await button(page, '快速报修').tap()
  await button(page, /从已有设备选择/).tap()
  await page.getByText('二手数控车床').tap()
  await expect(row(page, '维修设备')).toContainText('二手数控车床')
  await chooseFault(page)
  await speak(page)
  await button(page, /上传图片视频/).tap()
  await button(page, /^图片$/).tap()
  await handPhoto(page, button(page, '从手机相册选择'))
  await expect(button(page, /^删除$/)).toBeVisible()

  await pauseAndReload(page)
  await expect(row(page, '维修设备')).toContainText('二手数控车床')
  await expect(row(page, '故障类别')).toContainText('主轴异响')
  await expect(button(page, '删除录音')).toBeVisible()
  await button(page, '立刻发布').dblclick()

  await expect(onTop(page)).toContainText('等待接单')
  const file = { viewPath: expect.stringMatching(/^http/) }
  const order = {
    assetId: 9751,
    deviceModel: 'CK6140',
    contactUserPhone: demoPhones.lightweight,
    picFiles: [expect.objectContaining(file)],
    voiceFiles: [expect.objectContaining(file)],
  }
  expect(sent).toEqual([['lightweight/repairOrder', expect.objectContaining(order)]])
  await button(page, '查看详情').tap()
  await expect(onTop(page)).toContainText('待接单')
  await expect(onTop(page).locator('.voice-play')).toBeVisible()
})

asCustomer('a customer bargains with who offers to come, and takes his offer', async ({ page }) => {
  await page.goto('/')
  await button(page, '快速报修').tap()
  await button(page, /从已有设备选择/).tap()
  await page.getByText('二手数控车床').tap()
  await chooseFault(page)
  await button(page, '立刻发布').tap()
  await button(page, '查看详情').tap()
  await expect(onTop(page)).toContainText('待接单')
  await control(page, 'out-repairs/move', { id: queryOf(page).get('id')!, move: 'quote' })
  await page.reload()
  await button(page, '还 价').tap()
  await page.getByPlaceholder('请填写还价内容').fill('500元')
  await button(page, '确定').tap()
  await expect(page.getByText('操作成功')).toBeVisible()
  await page.reload()
  await expect(card(page, '订单总报价')).toContainText('已收到还价：500元')
  await button(page, '指 派').tap()
  await button(page, '指派给他').tap()
  await expect(onTop(page)).toContainText('待维修')
})

asCustomer(
  'a customer is reminded of his order once a day, and scans a machine to have it maintained',
  async ({ page }) => {
    const remind = () => control(page, 'acceptance/remind', { user: 1002 })
    await remind()
    await page.goto('/')
    await expect(page.getByRole('dialog')).toContainText('台式钻床')
    await button(page, '今日不再提醒').tap()
    await remind()
    const isAsked = page.waitForResponse(/check\/alert/)
    await page.reload()
    expect(await (await isAsked).text()).toContain('台式钻床')

    const sent = recordOrders(page)
    await button(page, '扫一扫').tap()
    await typeCode(page, '33::8801')
    await expect(onTop(page)).toContainText('高刚性立式加工中心')
    const viewer = page.waitForEvent('popup')
    await button(page, /出厂合格证/).tap()
    await (await viewer).close()
    await button(page, '报修').tap()
    await expect(row(page, '维修设备')).toContainText('设备在质保期内，此次维修免费')
    await row(page, '数控系统').getByRole('button').tap()
    await page.getByText('启衡数控').tap()
    await page.getByText('QH-30M').tap()
    await button(page, '确认').tap()
    await onTop(page).getByRole('tab', { name: '保养' }).tap()
    await button(page, '立刻发布').tap()
    await expect(onTop(page)).toContainText('等待接单')
    const order = { mftrAssetId: 8801, afterSales: 1, subType: 3, repairType: [] }
    expect(sent).toEqual([['lightweight/repairOrder', expect.objectContaining(order)]])

    await back(page)
    await onTop(page).getByRole('tab', { name: '维保记录' }).tap()
    await expect(cards(page)).toContainText('待接单')
  },
)

asCustomer('a customer with an old bill is led to it, whatever he has gone on to', async ({ page }) => {
  let tell = () => {}
  const isAsked = new Promise<void>(resolve => (tell = resolve))
  await page.route('**/billInfo/unpaid*', async route => {
    await isAsked
    await route.fulfill({ json: { code: '000000', data: { hasUnpaid: true, timeLimitExceeded: true } } })
  })
  await page.route(/queryUnpaidOnly=true/, async route => {
    const all = route.request().url().replace('queryUnpaidOnly=true', '')
    const answer = await (await route.fetch({ url: all })).json()
    answer.data.records = [{ ...answer.data.records[0], unpaid: 1 }]
    await route.fulfill({ json: answer })
  })
  // The addresses never come: nothing else waits for them.
  await page.route('**/destination/query/list*', () => {})
  await page.goto('/')
  await button(page, '快速报修').tap()
  await button(page, /从已有设备选择/).tap()
  tell()
  await page.getByText('二手数控车床').tap()
  await expect(row(page, '维修设备')).toContainText('二手数控车床')
  await button(page, '前往支付').tap()
  await expect(cards(page)).toHaveCount(1)
  await expect(cards(page)).toContainText('账单未支付')

  const show = (name: string) => onTop(page).getByRole('navigation').getByText(name).tap()
  await show('首页')
  await show('我的订单')
  await expect(cards(page)).toHaveCount(4)
})
