import { expect, hold, test } from './journey'
import { addPhoto, back, button, card, onTop, pauseAndReload, speak, tap, title, typeCode } from './screen'

test('a worker reports a fault beside the machine, and finds everything again when he changes the draft', async ({
  page,
}) => {
  const saved: string[] = []
  page.on('request', request => request.url().includes('/repair/save') && saved.push(request.url()))

  await page.goto('/#/pages/index/repair/newrepair/new-repair?type=6')
  await button(page, /扫码选择/).tap()
  await typeCode(page, '3005,5005')
  await expect(card(page, '维修设备')).toContainText('数控车床 5号')

  await page.getByRole('radio', { name: '已停机' }).tap()
  await page.getByRole('radio', { name: '维护单' }).tap()
  await speak(page)
  // The phone writes down what it hears.
  const description = onTop(page).getByRole('textbox')
  await expect(description).not.toHaveValue('')
  await addPhoto(page)

  const expectEverything = async () => {
    await expect(card(page, '维修设备')).toContainText('数控车床 5号')
    await expect(page.getByRole('radio', { name: '已停机' })).toBeChecked()
    await expect(page.getByRole('radio', { name: '维护单' })).toBeChecked()
    await expect(description).not.toHaveValue('')
    await expect(button(page, '删除录音')).toBeVisible()
    await expect(button(page, '删除')).toBeVisible()
  }
  await pauseAndReload(page)
  await expectEverything()

  await button(page, '存草稿').dblclick()
  await expect(title(page)).toContainText('维修单详情')
  expect(saved).toHaveLength(1)

  await tap(button(page, '编辑'), onTop(page).getByRole('radio').first())
  await expectEverything()
  await description.fill('主轴异响，已停机')
  await button(page, '提交审批').tap()
  await expect(title(page)).toContainText('新建维修单审批')
  const report = card(page, '维修信息')
  await expect(report).toContainText('维护单')
  await expect(report).toContainText('主轴异响，已停机')
  await expect(report.locator('.voice-play')).toBeVisible()
  await expect(report.locator('img').first()).toBeVisible()
})

test('a repairman draws spares for an order and reports his work, and the store hands them out', async ({
  page,
}) => {
  await page.goto('/#/pages/index/repair/repairdetail/index?id=7001&type=6')
  await tap(button(page, '维修完成'), page.getByText('提交维修记录'))
  await button(page, '提交').tap()
  for (const missing of ['请选择故障类别', '请选择故障等级', '请上传现场照片'])
    await expect(onTop(page).getByText(missing)).toBeVisible()

  await onTop(page).locator('.form-row', { hasText: '申请备件' }).getByRole('button').tap()
  const more = (name: string) => card(page, name).locator('.van-stepper__plus')
  await more('深沟球轴承').tap()
  await more('深沟球轴承').tap()
  await onTop(page).getByRole('searchbox').fill('油')
  await page.keyboard.press('Enter')
  await expect(card(page, '深沟球轴承')).toHaveCount(0)
  await more('导轨油').tap()
  await onTop(page).getByRole('tab', { name: 'ERP备件' }).tap()
  await more('骨架油封').tap()
  await pauseAndReload(page)
  await expect(onTop(page)).toContainText('已选 3 种')
  await expect(card(page, '骨架油封').getByRole('spinbutton')).toHaveValue('1')

  await tap(button(page, '提交'), page.getByText('请确认选择的备件'))
  await page.getByRole('button', { name: '移除导轨油' }).tap()
  await page.getByRole('button', { name: '确认' }).dblclick()
  const parts = onTop(page).locator('.form-row', { hasText: '申请备件' })
  await expect(parts).toContainText('深沟球轴承、骨架油封')

  await onTop(page).locator('.form-row', { hasText: '故障类别' }).getByRole('button').tap()
  await page.getByText('机械故障').tap()
  await page.getByText('主轴异响').tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await onTop(page).getByRole('radio', { name: /较重/ }).tap()
  await onTop(page).getByRole('textbox').fill('更换主轴前轴承')
  await addPhoto(page)
  await pauseAndReload(page)
  await expect(parts).toContainText('深沟球轴承、骨架油封')
  await tap(button(page, '提交'), page.getByText('维修单验收'))
  await expect(card(page, '更换主轴前轴承')).toBeVisible()

  await page.goto('/#/pages/common/spareparts/stock/index?id=6808&type=9')
  const line = card(page, '出库单内容').locator('.card-frame', { hasText: '深沟球轴承' })
  await expect(line).toContainText('当前库存：46')
  await expect(line).toContainText('出库数量：2')
  await tap(button(page, '同意'), page.getByText('备件出库详情'))
  await expect(line).toContainText('当前库存：44')
})

test('a manager refuses a new spare with a reason', async ({ page }) => {
  await page.goto('/#/pages/common/spareparts/detail/index?id=6026')
  await expect(title(page)).toContainText('备件录入审批')
  await expect(card(page, '关联指定设备')).toContainText('数控车床 1号')
  const reason = page.getByPlaceholder('请填写拒绝原因')
  await tap(button(page, '拒绝'), reason)
  await reason.fill('型号不全')
  await page.getByRole('button', { name: '确定' }).tap()
  await expect(title(page)).toContainText('备件录入详情')
  await expect(card(page, '备件基础信息')).toContainText('审批失败')
  await expect(button(page, '同意')).toHaveCount(0)
})

test('spares that were still on their way as the repairman went back stand in his record', async ({
  page,
}) => {
  await page.goto('/#/pages/index/repair/submitrepair/submit-repair?id=7001&type=6')
  const parts = onTop(page).locator('.form-row', { hasText: '申请备件' })
  await parts.getByRole('button').tap()
  await card(page, '深沟球轴承').locator('.van-stepper__plus').tap()
  const question = page.getByText('请确认选择的备件')
  await tap(button(page, '提交'), question)
  const send = await hold(page, '**/applyProduct?*')
  const sent = page.waitForRequest('**/applyProduct?*')
  await button(page, '确认').tap()
  await sent
  await page.goBack()
  await expect(question).toBeHidden()
  await back(page)
  send()
  await expect(parts).toContainText('深沟球轴承')
})
