import type { Page } from '@playwright/test'
import { colleague, expect, test } from './journey'
import { back, button, card, find, handPhoto, onTop, openAddress, tap } from './screen'

test.slow(() => true, 'Several phones take part')

/** Goes through the next items that are due; only the first may be at fault. */
async function execute(page: Page, items: number, fault?: string) {
  for (let item = 1; item <= items; item++) {
    const place = page.getByText(`第${item}项`)
    await expect(place).toBeVisible()
    if (fault && item === 1) {
      await page.getByRole('radio', { name: '异常' }).tap()
      await page.getByPlaceholder('请输入异常原因').fill(fault)
    }
    const camera = button(page, /拍照/)
    if (await camera.isVisible()) await handPhoto(page, camera)
    await tap(button(page, /^提交/), page.getByText(`第${item + 1}项`).or(page.getByText('已全部执行')))
  }
}

test('a manager approves a plan, which is then in use, and refuses another with a reason', async ({
  page,
}) => {
  await page.goto('/')
  await button(page, /待审批$/).tap()
  await page.getByRole('tab', { name: '点巡保审批' }).tap()
  await card(page, '巡检计划待审批').tap()
  await button(page, '同意').tap()
  await expect(card(page, '启用中')).toBeVisible()
  const plan = await card(page, '计划名称').locator('dd').innerText()
  await openAddress(page, '/pages/index/patrol/patrol-list/index')
  await find(page, card(page, plan))
  await page.goBack()
  await back(page)
  await expect(card(page, '巡检计划待审批')).toHaveCount(0)

  await card(page, '点检计划待审批').tap()
  await button(page, '拒绝').tap()
  await page.getByRole('textbox').fill('收工点检漏了导轨')
  await button(page, '确定').tap()
  await expect(card(page, '审批失败')).toBeVisible()
  await button(page, '审批历史').tap()
  await expect(onTop(page)).toContainText('收工点检漏了导轨')
})

test('a worker starts what is due of a plan; what he finds wrong reaches the manager and a repair order', async ({
  page: manager,
  browser,
}) => {
  const worker = await colleague(browser, '13800000127')
  await worker.goto('/')
  const machine = '斜床身数控车床'
  await button(worker, '点检计划').tap()
  await card(worker, machine).tap()
  await button(worker, '开始执行').tap()
  await worker.getByRole('radio', { name: '收工点检' }).tap()
  await button(worker, '确认').tap()
  const submission = worker.waitForRequest('**/check/execute?**')
  await execute(worker, 2, '排屑口堵塞')
  const { taskItemId } = (await submission).postDataJSON()
  await button(worker, '取消').tap()

  // One group is left, which needs no choice.
  await button(worker, '开始执行').tap()
  await expect(worker.getByText('第1项')).toBeVisible()
  await back(worker)
  await button(worker, '执行记录').tap()
  await card(worker, '切屑与冷却液').tap()
  await expect(card(worker, '异常')).toContainText('排屑口堵塞')
  await openAddress(
    worker,
    '/pages/index/device-detail/index?id=5006&assetId=5006&currentTab=1&currentSecondTab=1',
  )
  await expect(card(worker, `${machine}日常点检`)).toBeVisible()

  await manager.goto(`/#/pages/index/check/abnormal-msg/index?taskItemIds=${taskItemId}`)
  await expect(card(manager, '异常项目')).toContainText('排屑口堵塞')
  await button(manager, '内部维修').tap()
  await expect(manager.getByRole('textbox')).toHaveValue('排屑口堵塞')
  await expect(onTop(manager)).toContainText(machine)
})

test('what a worker can not do goes to the successor whom the manager names', async ({
  page: manager,
  browser,
}) => {
  const worker = await colleague(browser, '13800000101')
  await worker.goto('/')
  const machine = '立式加工中心 1号'
  await button(worker, /待巡检$/).tap()
  await card(worker, machine).getByRole('button', { name: '开始执行' }).tap()
  await button(worker, '更多操作').tap()
  await worker.getByRole('menuitem', { name: '申请转派' }).tap()
  await button(worker, /转派原因/).tap()
  await worker.locator('.van-action-sheet__item').first().tap()
  await button(worker, '确定').tap()
  await expect(worker.getByText('转派成功')).toBeVisible()

  await manager.goto('/')
  await button(manager, /待审批$/).tap()
  await card(manager, machine).tap()
  await expect(card(manager, '转派中')).toBeVisible()
  await button(manager, '同意').tap()
  await manager.getByPlaceholder('请输入姓名搜索').fill('邵立群')
  await manager.keyboard.press('Enter')
  await onTop(manager).locator('.employee-card', { hasText: '邵立群' }).tap()
  await button(manager, '确定').tap()
  await expect(manager).toHaveURL(/home/)

  const successor = await colleague(browser, '13800000103')
  await successor.goto('/')
  await button(successor, /待巡检$/).tap()
  await expect(card(successor, machine)).toBeVisible()
})

test('what was not preserved well is done again before it is accepted', async ({
  page: manager,
  browser,
}) => {
  const worker = await colleague(browser, '13800000104')
  await worker.goto('/')
  const machine = '外圆磨床 1号'
  await button(worker, '保养计划').tap()
  await card(worker, machine).tap()
  await button(worker, '开始执行').tap()
  await execute(worker, 2)
  await back(worker)

  await manager.goto('/')
  await button(manager, /待审批$/).tap()
  await card(manager, machine).tap()
  await button(manager, '不合格').first().tap()
  await expect(button(manager, '确认完成')).toHaveCount(1)
  await button(manager, '确认完成').tap()
  await expect(card(manager, machine)).toHaveCount(0)

  await button(worker, '开始执行').tap()
  await worker.getByRole('radio', { name: '1项' }).tap()
  await button(worker, '确认').tap()
  await execute(worker, 1)

  await manager.reload()
  await card(manager, machine).tap()
  await button(manager, '确认完成').tap()
  await expect(manager.getByText('该任务验收完成!')).toBeVisible()
  await expect(card(manager, machine)).toHaveCount(0)
})
