/*
 * Follows devices through the app: scanned, reported, repaired, let into the ledger and picked
 * from a long list. Each test carries an action through several pages and checks what it has left
 * behind, such as a new repair among the records. Some taps are doubled and must still count once.
 * Steps back and reloads must keep the chosen tab and the typed text.
 */
import { expect, test } from './journey'
import { back, button, card, find, onTop, pause, tab, tap, title, typeCode } from './screen'

test('somebody scans a machine, looks at its state and its past, and reports a fault', async ({ page }) => {
  await page.goto('/')
  await button(page, '扫一扫').tap()
  await typeCode(page, '3004,5004')
  await expect(card(page, '设备信息')).toContainText('数控车床 4号')
  await expect(card(page, '待办任务')).toContainText('主轴高速运转时异响')

  await tab(page, '预警监控').tap()
  await expect(onTop(page)).toContainText('中度预警')
  await tab(page, '监控数据').tap()
  await expect(onTop(page).locator('.tile', { hasText: '设备运行状态' })).toContainText('异常')
  await button(page, /MTBF/).tap()
  await expect(page.getByText('总负荷时长/总故障次数')).toBeVisible()
  await page.goBack()

  await tab(page, '维保记录').tap()
  await tab(page, '委外维修').tap()
  await expect(card(page, '主轴电机绕组绝缘下降')).toBeVisible()
  // The pattern is anchored at both ends because the tab 委外维修 contains the same word.
  await tab(page, /^维修$/).tap()
  await card(page, '主轴高速运转时异响').tap()
  await expect(title(page)).toContainText('维修单详情')
  await back(page)
  await expect(tab(page, /^维修$/)).toHaveAttribute('aria-selected', 'true')

  await button(page, '新建').tap()
  await page.getByRole('menuitem', { name: '内部维修' }).tap()
  // The device comes from the page where the report began; nobody has chosen it here.
  await expect(card(page, '维修设备')).toContainText('数控车床 4号')
  await onTop(page).getByRole('textbox').fill('尾座锁不紧')
  await button(page, '提交审批').tap()
  await expect(title(page)).toContainText('新建维修单审批')
  await back(page)
  await expect(card(page, '尾座锁不紧')).toBeVisible()
})

test('a repairman sets a deadline at the machine, and starts', async ({ page }) => {
  await page.goto('/#/pages/index/device-detail/index?id=3008&assetId=5008')
  const repair = onTop(page).locator('.todos > *', { hasText: '刀库无法回零' })
  // Two quick taps may raise one question only: after a single cancel no confirm button may be
  // left.
  await repair.getByRole('button').dblclick()
  await page.getByRole('button', { name: '取消' }).tap()
  await expect(tab(page, '设备信息')).toBeVisible()
  await expect(button(page, '确认')).toBeHidden()
  // Cancelling has not begun the work, so the question has to come again.
  await tap(repair.getByRole('button'), button(page, '确认'))
  await button(page, '确认').tap()
  await expect(title(page)).toContainText('提交维修记录')
  await back(page)
  // The work has begun: the next time nobody asks.
  await repair.getByRole('button').tap()
  await expect(title(page)).toContainText('提交维修记录')
})

test('a manager lets a device into the ledger, and refuses its verification', async ({ page }) => {
  // Only fills in the search; the caller says what the list should show: nothing before the
  // approval, the device after it.
  const search = async (name: string) => {
    await page.goto('/#/pages/common/device/device?showALLDevice=true')
    await onTop(page).getByRole('searchbox').fill(name)
  }
  await search('数控车床 6号')
  await expect(onTop(page)).toContainText('没有找到相关设备')

  await page.goto('/')
  await button(page, /待审批$/).tap()
  await find(page, card(page, '设备台账待审批'))
  await card(page, '设备台账待审批').tap()
  await expect(card(page, '拓展信息')).toContainText('保管部门')
  // The name is read before the decision, since the last search needs it when this page is long
  // closed.
  const device = await card(page, '基本信息')
    .locator('.row', { hasText: '设备名称' })
    .locator('dd')
    .innerText()
  // The second tap must not decide again. Two success messages at once would make the next check
  // ambiguous, and it would fail.
  await button(page, '同意').dblclick()
  await expect(page.getByText('台账审批成功!')).toBeVisible()
  await expect(card(page, '基本信息')).toContainText('启用')
  await expect(button(page, '同意')).toHaveCount(0)
  await back(page)
  await expect(card(page, device)).toHaveCount(0)

  // The second decision starts from the same list, so the step back above must have led there.
  await find(page, card(page, '三坐标测量机年度检定'))
  await card(page, '三坐标测量机年度检定').tap()
  await expect(card(page, '检定员')).toContainText('计量员')
  const reason = page.getByPlaceholder('请填写拒绝原因')
  await tap(button(page, '拒绝'), reason)
  await reason.fill('与生产计划冲突')
  await page.getByRole('button', { name: '确定' }).tap()
  await expect(title(page)).toContainText('检定计划详情')
  await expect(card(page, '基本信息')).toContainText('审批失败')

  await search(device)
  await expect(card(page, device)).toBeVisible()
})

test('somebody finds one device among some hundred for his report, though the phone reloads the page', async ({
  page,
}) => {
  await page.goto('/#/pages/index/repair/newrepair/new-repair?type=6')
  await onTop(page).getByRole('textbox').fill('起升异响')
  await pause(page)
  await button(page, '选择设备').tap()
  await find(page, card(page, 'LL-037'))

  await page.reload()
  await onTop(page).getByRole('searchbox').fill('悬臂吊 17')
  await expect(onTop(page).locator('.device-card')).toHaveCount(1)
  // The second tap may come when the choice is already made, and must not lead away from the
  // report.
  await onTop(page).locator('.device-card').dblclick()
  await expect(card(page, '维修设备')).toContainText('悬臂吊 17号')
  // This was typed before the reload, which wipes the memory of the page, so the text must have
  // been stored where it outlasts that.
  await expect(onTop(page).getByRole('textbox')).toHaveValue('起升异响')
})
