/*
 * Takes a patrol item from no data to a submitted vibration measurement, with collectors connected
 * over the sandbox's Bluetooth. connect runs twice, because the first collector is lost after one
 * of three measurements. What has been measured must outlast both the change of collector and a
 * reload.
 */
import type { Page } from '@playwright/test'
import { control, expect, test } from './journey'
import { button, card, onTop, pauseAndReload } from './screen'

async function connect(page: Page, name: string) {
  // Only the beginning is matched, because the label goes on with the collector's name once one is
  // connected.
  await button(page, /^连接设备/).tap()
  await button(page, new RegExp(name)).tap()
  await expect(page.getByText('已连接', { exact: true })).toBeVisible()
  await page.goBack()
  await expect(button(page, `连接设备 已连接：${name}`)).toBeVisible()
}

test('a worker measures the vibration that a patrol item asks for', async ({ page }) => {
  await page.goto('/')
  await page.getByRole('button', { name: /待巡检$/ }).tap()
  const patrol = card(page, '卧式加工中心 1号周巡检')
  await patrol.getByRole('button', { name: '开始执行' }).tap()
  await page.getByRole('radio', { name: /机械巡检/ }).tap()
  await page.getByRole('button', { name: '确认' }).tap()

  await expect(button(page, '点击振动采集')).toBeVisible()
  // Nothing is measured yet, so this attempt must end in the request for data.
  await button(page, '提交').tap()
  await expect(page.getByText('请采集数据')).toBeVisible()
  await button(page, '点击振动采集').tap()
  await connect(page, 'TMS-VIB-0123')
  await button(page, '开始').tap()
  await expect(page.getByText('1/3')).toBeVisible()
  // The loss comes after the first measurement is counted, so 1/3 must be kept, and two remain for
  // the next collector.
  await control(page, 'bluetooth/lose')
  await expect(page.getByText('采集已中断')).toBeVisible()

  // Another collector does as well, and a phone may close the app before the data are sent.
  await connect(page, 'TMS-VIB-0207')
  await expect(page.getByText('1/3')).toBeVisible()
  await button(page, '继续采集').tap()
  // Thousands of samples come in small parts.
  await expect(page.getByText('采集完成')).toBeVisible({ timeout: 120_000 })
  await pauseAndReload(page)
  await expect(page.getByText('3/3')).toBeVisible()
  await button(page, '提交').tap()

  await button(page, '查看结果').tap()
  await expect(onTop(page).locator('canvas')).toHaveCount(2)
  await expect(onTop(page).locator('.card-rows')).toContainText(/采集频率：\s*416\s*采样次数：\s*3/)
  await page.goBack()
  await button(page, '提交').tap()
  await expect(onTop(page).locator('.progress-bar', { hasText: '1/3' })).toBeVisible()
})
