/*
 * Checks the way from a warning to its device and to the repair order that closes it, then a very
 * long list of warnings, then the operator's view of all companies. The first test relies on its
 * order: the workshop is narrowed first, so the later counts are those of 磨削车间 alone until the
 * order is sent. Locators such as moderate and warning are kept in variables and looked up again
 * at each use, also after going back or reloading.
 */
import { asOperator, expect, test } from './journey'
import { back, button, card, find, onTop, pauseAndReload } from './screen'

test('a warning leads to its device, and closes with the order that reports it', async ({ page }) => {
  await page.goto('/')
  await button(page, /监控设备/).tap()
  const moderate = onTop(page).getByRole('button', { name: '中度预警设备' })
  await expect(moderate).toContainText('2')

  // The numbers of a workshop lead to its devices alone.
  await button(page, '全部企业').tap()
  await page.getByRole('radio', { name: '磨削车间' }).tap()
  await button(page, '确认').tap()
  await expect(moderate).toContainText('1')
  await moderate.tap()
  await expect(onTop(page)).toContainText('共1台')
  await back(page)

  const warning = card(page, '外圆磨床 1号')
  await warning.getByRole('heading').tap()
  await expect(card(page, '监控项点统计')).toContainText('中度')
  await back(page)
  // Used twice: the first form is abandoned, which must leave the warning open, and only the
  // second is submitted.
  const report = async () => {
    await warning.getByRole('button', { name: '处理' }).tap()
    await expect(page.getByText('超过报警值 7.1 mm/s')).toBeVisible()
    await button(page, '报修').tap()
    await expect(card(page, '维修设备')).toContainText('外圆磨床 1号')
  }
  await report()
  await back(page)
  await expect(warning).toBeVisible()
  await report()
  // A phone may reload the page meanwhile.
  await page.reload()
  await expect(onTop(page).getByRole('textbox')).toHaveValue(/故障项点：主轴前端，\n故障预警等级：中度预警/)
  // Waits from before the submission, as the request that closes the warning may be answered
  // before the new page shows. Going back only after it keeps the list from being read too early.
  const closed = page.waitForResponse(/warn\/ignore/)
  await button(page, '提交审批').tap()
  await expect(onTop(page)).toContainText('新建维修单审批')
  await closed
  await back(page)
  // The other one of that level is of another workshop.
  await expect(moderate).toContainText('1')
  await expect(warning).toHaveCount(0)
})

test('the last of many warnings can be reached, and is there again after a reload', async ({ page }) => {
  await page.route('**/query/warnInfo**', async route => {
    const response = await route.fetch()
    const answer = await response.json()
    const [record] = answer.data.records
    // Copies the first real record 90 times, with its own id and name each: index 0 becomes 1号机床,
    // index 89 becomes 90号机床. The route stays set, so the reload gets the same list.
    answer.data.records = Array.from({ length: 90 }, (_, index) => ({
      ...record,
      taskItemId: index,
      deviceName: `${index + 1}号机床`,
    }))
    await route.fulfill({ response, json: answer })
  })
  await page.goto('/#/pages/index/early-warning/index')
  await expect(card(page, '1号机床')).toBeVisible()
  const last = onTop(page).getByText('90号机床')
  await find(page, last)
  await last.scrollIntoViewIfNeeded()
  await pauseAndReload(page)
  // Stricter than being visible: the list has to be scrolled to its old place again.
  await expect(last).toBeInViewport()
})

asOperator('an operator sees the monitored devices and warnings of all companies', async ({ page }) => {
  await page.goto('/#/pages/admin/device-watch/index')
  await expect(card(page, '监控设备分布')).toContainText(/数控车床\s*6/)
  await expect(page.locator('canvas')).toHaveCount(2)
})
