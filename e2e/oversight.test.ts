/*
 * Goes through the operator's overview pages and compares each figure with the list it opens, then
 * follows late orders, regions, the attendant's position and the cameras. Every test begins on the
 * home page. The usual path is to read a number with countOf, tap the figure, and let total look
 * for the same number in the list's heading. The number has to be read before the tap, as the
 * figure is gone from the page on top afterwards.
 */
import type { Page } from '@playwright/test'
import { asOperator as test, expect } from './journey'
import { back, button, card, cards, onTop, openAddress, tab, tap, title } from './screen'

test.beforeEach(({ page }) => page.goto('/'))

/** A number and its label, which lead to what was counted. */
const figure = (page: Page, label: string) =>
  onTop(page)
    .getByRole('button', { name: new RegExp(`^\\d+\\s*${label}$`) })
    .first()

/**
 * parseInt reads the leading digits and stops at the label: "12 接入企业" gives 12.
 */
const countOf = async (page: Page, label: string) =>
  Number.parseInt(await figure(page, label).innerText(), 10)

/** What a list says of its length. */
const total = (page: Page, count: number) =>
  expect(onTop(page).getByText(new RegExp(`^(共${count}单|数量: ${count}[条家台支人])$`))).toBeVisible()

test('every figure agrees with the list behind it', async ({ page }) => {
  const check = async (label: string, name: string) => {
    const count = await countOf(page, label)
    // Without this a figure of 0 over an empty list would pass and prove nothing.
    expect(count).toBeGreaterThan(0)
    await figure(page, label).tap()
    await expect(title(page)).toHaveText(name)
    await total(page, count)
    await back(page)
  }
  for (const [label, name] of [
    ['接入企业', '企业列表'],
    ['接入设备', '接入设备列表'],
    ['已完结', '维修工单列表'],
    ['未完结', '维修工单列表'],
    ['维修团队', '维修团队列表'],
    ['维修人员', '维修员列表'],
  ] as const)
    await check(label, name)

  // check goes back after each list, so the loop finds itself on this page again for the next
  // label.
  await page.getByRole('navigation').getByText('异常跟单').tap()
  for (const label of ['一级', '二级', '三级', '四级', '待接单', '维修中', '挂起中', '待验收', '转派中'])
    await check(label, '维修工单列表')
  for (const label of ['逾期', '待确认', '待采购', '待审批', '采购中']) {
    const count = await countOf(page, label)
    await figure(page, label).tap()
    await expect(title(page)).toHaveText('采购单列表')
    // Purchase orders are counted by their numbers, one for each order, instead of by a heading.
    // The pattern is anchored at both ends, so a longer text that merely mentions a number is not
    // counted.
    await expect(onTop(page).getByText(/^CG\d+$/)).toHaveCount(count)
    await back(page)
  }
})

test('a late order leads to its company, which is one tap from the phone', async ({ page }) => {
  await page.getByRole('navigation').getByText('异常跟单').tap()
  await figure(page, '二级').tap()
  // The latest comes first, until the operator wants another order.
  await expect(cards(page).first()).toContainText('四柱液压机')
  await button(page, '推荐').tap()
  await expect(cards(page).first()).toContainText('平面磨床 1号')

  await card(page, '四柱液压机').tap()
  await expect(onTop(page)).toContainText('此订单验收未通过')
  await tab(page, '报修信息').tap()
  await expect(card(page, '客户信息').locator('.call-button').first()).toBeVisible()
  // It is the company's business.
  await expect(button(page, '验收')).toHaveCount(0)
})

test('a region leads to its companies, and one of these to its devices', async ({ page }) => {
  await openAddress(page, '/pages/admin/service-asset-view/index')
  await button(page, /江苏省/).tap()
  const city = onTop(page).locator('.city', { hasText: '苏州市' })
  // Number, unlike parseInt, accepts no label behind the digits, so this button has to hold the
  // bare number.
  const count = Number(await city.getByRole('button').first().innerText())
  await city.getByRole('button').first().tap()
  await total(page, count)
  // The region stays when another kind of company is wanted.
  await tab(page, '试用企业').tap()
  await expect(cards(page).first()).toContainText('江苏省-苏州市')
  await tab(page, '正式企业').tap()

  await cards(page).first().tap()
  // Read on the company's page; its list of devices must then give the same number.
  const devices = await countOf(page, '接入设备')
  await button(page, '查看接入设备').tap()
  await total(page, devices)
  await cards(page).first().tap()
  await expect(card(page, '基本信息')).toContainText('设备名称')
})

test('an attendant at work is seen where he is, on whatever page, and not when he rests', async ({
  page,
}) => {
  // Lives in the test and not in the page, so it outlasts the reload below.
  const reports: string[] = []
  page.on('request', request => {
    if (request.url().includes('update/position')) reports.push(request.postData()!)
  })
  // The state is part of the button's name, so finding the button by the new state proves that the
  // choice took effect. The exact match in the dialog keeps longer texts out.
  const choose = async (before: string, after: string) => {
    await button(page, new RegExp(before)).tap()
    await page.getByRole('dialog').getByText(after, { exact: true }).tap()
    await expect(button(page, new RegExp(after))).toBeVisible()
  }
  await expect(button(page, /休息中/)).toBeVisible()
  // Nothing may be sent while he rests; the first report is expected only after the choice of 工作中.
  expect(reports).toEqual([])
  await choose('休息中', '工作中')
  await expect.poll(() => reports.length).toBeGreaterThan(0)

  // Also after a reload, which phones do by themselves.
  await figure(page, '接入企业').tap()
  await page.reload()
  await expect(title(page)).toHaveText('企业列表')
  await expect.poll(() => reports.length).toBeGreaterThan(2)
  await page.context().setGeolocation({ longitude: 119.95, latitude: 31.71 })
  // Polls the latest report, as the new position arrives some time after the move and older
  // reports still carry the former one.
  await expect.poll(() => reports.at(-1)).toMatch(/119\.95/)

  await back(page)
  await choose('工作中', '休息中')
})

test('a camera shows its warehouse, and another one takes its place', async ({ page }) => {
  await openAddress(page, '/pages/admin/video-monitor/index')
  // A frame locator is resolved at each use, so it also finds the picture after another camera is
  // chosen.
  const picture = page.frameLocator('iframe')
  await expect(picture.getByText('园区中心备件库 入口')).toBeVisible()
  await tap(button(page, /入口/), page.getByText('请选择摄像头'))
  await page.getByText('货架区(机加分库)').tap()
  await expect(picture.getByText('机加分库 货架区')).toBeVisible()
  // The token stays where it is needed.
  expect(page.url()).not.toContain('accessToken')
})
