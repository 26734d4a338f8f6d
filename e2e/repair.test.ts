import type { Page } from '@playwright/test'
import { colleague, control, expect, test } from './journey'
import {
  addPhoto,
  back,
  button,
  card,
  onTop,
  pauseAndReload,
  queryOf,
  speak,
  tab,
  title,
  typeCode,
} from './screen'

const message = (page: Page, text: string) => expect(page.getByText(text)).toBeVisible()

/** Opens the home page, which tells how many tasks wait, and from there the first thing that has this name. */
async function openTask(page: Page, tile: RegExp, name: string) {
  await page.goto('/')
  await button(page, tile).tap()
  await card(page, name).tap()
}

async function choose(page: Page, action: string, ...names: string[]) {
  await button(page, action).tap()
  for (const name of names) await page.locator('.employee-card', { hasText: name }).tap()
  await button(page, '确定').tap()
}

async function giveReason(page: Page, action: string, reason: string) {
  await button(page, action).tap()
  await page.locator('.popup').getByRole('textbox').fill(reason)
  await button(page, '确定').tap()
}

/** A tile of the home page with the number of its tasks. */
const tasks = (page: Page, name: string, count = '\\d+') => button(page, new RegExp(`^${count}\\s*${name}$`))

async function countTasks(page: Page, name: string) {
  await page.goto('/')
  return parseInt(await tasks(page, name).innerText())
}

/** Opens the tasks when there are that many. */
async function openTasks(page: Page, name: string, count: number) {
  await page.goto('/')
  await tasks(page, name, String(count)).tap()
}

/** Reports the work as done. */
async function complete(page: Page, record: string) {
  await button(page, '维修完成').tap()
  await page.getByText('故障类别').tap()
  for (const name of ['机械故障', '主轴异响']) await page.locator('.popup').getByText(name).tap()
  await button(page, '确定').tap()
  await page.getByText('较重').tap()
  await page.getByPlaceholder('请简要填写维修记录').fill(record)
  await addPhoto(page)
  await pauseAndReload(page)
  await expect(page.getByPlaceholder('请简要填写维修记录')).toHaveValue(record)
  await button(page, '提交').tap()
  await expect(card(page, '待验收')).toBeVisible()
}

test('a fault goes from its report to the repair that its reporter accepts', async ({
  page: manager,
  browser,
}) => {
  const name = '数控车床 1号'
  const reporter = await colleague(browser, '13800000129')
  const repairman = await colleague(browser, '13800000101')
  const decisions = await countTasks(manager, '待审批')
  const repairs = await countTasks(repairman, '内部维修')

  await reporter.goto('/')
  await button(reporter, '内部报修').tap()
  await button(reporter, '选择设备').tap()
  await card(reporter, name).tap()
  await reporter.getByRole('radio', { name: '已停机' }).tap()
  await reporter.getByPlaceholder('请简要描述设备故障内容').fill('主轴高速时异响')
  await speak(reporter)
  await addPhoto(reporter)
  await button(reporter, '提交审批').tap()
  await expect(card(reporter, '报修录音')).toContainText('主轴高速时异响')

  await openTasks(manager, '待审批', decisions + 1)
  await card(manager, '主轴高速时异响').tap()
  await button(manager, '同意').tap()
  await choose(manager, '指派维修员', '方志衡')
  await expect(card(manager, '待维修')).toBeVisible()

  await openTasks(repairman, '内部维修', repairs + 1)
  await card(repairman, name).tap()
  await button(repairman, '开始维修').tap()
  await button(repairman, '确认').tap()
  await button(repairman, '更多操作').tap()
  await repairman.getByRole('menuitem', { name: '申请备件' }).tap()
  await card(repairman, '深沟球轴承').locator('.van-stepper__plus').tap()
  await button(repairman, '提交').tap()
  await button(repairman, '确认').tap()
  await expect(card(repairman, '备品备件')).toContainText('深沟球轴承')
  await complete(repairman, '更换前轴承')

  await openTask(reporter, /待审批$/, '主轴高速时异响')
  await giveReason(reporter, '维修失败', '仍有异响')
  await expect(button(reporter, '维修失败')).toBeHidden()
  await repairman.reload()
  await expect(card(repairman, '失败原因')).toContainText('仍有异响')
  await complete(repairman, '重新预紧')
  await reporter.reload()
  await button(reporter, '维修成功').tap()
  await expect(card(reporter, '已完成')).toBeVisible()
  await expect(card(reporter, '维修结果')).toContainText('重新预紧')

  // He has heard that the order is his, that it had failed, and that it is accepted.
  await repairman.goto('/')
  await expect(tasks(repairman, '内部维修', String(repairs))).toBeVisible()
  await repairman.getByRole('navigation').getByText('消息中心').tap()
  await expect(tab(repairman, /业务通知/)).toHaveText('业务通知3')
})

test('a repairman clocks in at the machine, gets help, and hands on what he can not finish', async ({
  page: manager,
  browser,
}) => {
  await control(manager, 'repairs/scan')
  const name = '立式加工中心 4号'
  await openTask(manager, /待审批$/, name)
  await expect(title(manager)).toContainText('维修单待分配')
  await choose(manager, '指派维修员', '邵立群')
  await expect(card(manager, '维修人员')).toContainText('邵立群')

  const repairman = await colleague(browser, '13800000103')
  await openTask(repairman, /内部维修$/, name)
  for (const [code, answer] of [
    ['3001,5001', '打卡失败，请扫描当前维修单的二维码'],
    ['3010,5010', '打卡成功'],
  ] as const) {
    await button(repairman, '开始维修').tap()
    await button(repairman, '点击扫码').tap()
    await typeCode(repairman, code)
    await message(repairman, answer)
    // He reads it before he tries again.
    await expect(repairman.getByText(answer)).toBeHidden()
  }
  await button(repairman, '确认').tap()
  await expect(card(repairman, '维修中')).toBeVisible()

  await giveReason(repairman, '申请协助', '主轴太重')
  await message(repairman, '申请成功')
  await manager.reload()
  await choose(manager, '同意协助', '温继光', '柯明远')
  await expect(card(manager, '维修协助人')).toContainText('温继光、柯明远')

  await repairman.reload()
  await giveReason(repairman, '申请挂起', '等待轴承到货')
  await message(repairman, '成功提交挂起申请')
  await manager.reload()
  await button(manager, '同意挂起').tap()
  await expect(card(manager, name)).toContainText('挂起')
  await choose(manager, '指派维修员', '许承泽')
  await expect(card(manager, '维修人员')).toContainText('许承泽')

  await giveReason(manager, '取消订单', '改为更换整机')
  await expect(card(manager, '取消原因')).toContainText('改为更换整机')
  await back(manager)
  await expect(card(manager, name)).toHaveCount(0)
})

test("a company's own team repairs a machine, and comes again when the fault does", async ({
  page: manager,
  browser,
}) => {
  const foreman = await colleague(browser, '13800000101')
  await foreman.route('**/query/repServType*', route => route.fulfill({ json: { code: '000000', data: 1 } }))
  await foreman.goto('/#/pages/repair/index?assetId=5005&faultDesc=主轴高速时异响&haltFlag=0')
  await button(foreman, '请选择故障类别').tap()
  for (const name of ['机械故障', '主轴异响']) await foreman.getByText(name).tap()
  await button(foreman, '确认').tap()
  await button(foreman, '立刻发布').tap()
  await expect(onTop(foreman)).toContainText('待审批')

  await openTask(manager, /待审批$/, '主轴高速时异响')
  await button(manager, '同意').tap()
  await button(manager, '指定验收人').tap()
  await choose(manager, '委外维修验收人：请选择', '方志衡')
  await button(manager, '企业联系人：请选择').tap()
  await button(manager, '维修单创建人').tap()
  await button(manager, '确定').tap()
  await expect(onTop(manager)).toContainText('待接单')

  const id = queryOf(foreman).get('id')!
  const team = async (...moves: string[]) => {
    for (const move of moves) await control(manager, 'out-repairs/move', { id, move })
    await foreman.reload()
  }
  await team('take', 'start', 'finish')
  await button(foreman, '验收通过').tap()
  await button(foreman, '确认').tap()
  await giveReason(foreman, '发起整改', '仍有异响')
  await expect(onTop(foreman)).toContainText('待整改')
  await team('start', 'finish')
  await expect(button(foreman, '验收通过')).toBeVisible()
})
