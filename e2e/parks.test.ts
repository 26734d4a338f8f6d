import { asOperator as test, expect } from './journey'
import { back, card, cards, onTop, openAddress, tab, title } from './screen'

test('from a city to a park, its companies, their repairmen on the map and one man’s day', async ({
  page,
}) => {
  await page.goto('/')
  await openAddress(page, '/pages/admin/park/index')
  await expect(tab(page, /服务企业（[1-9]\d*）/)).toBeVisible()
  await tab(page, '望江科创园').tap()
  await tab(page, '砺岚智造园').tap()
  await expect(cards(page).first()).toContainText('江苏省-常州市-武进区')

  await card(page, '砺岚机械制造有限公司').getByRole('button', { name: '服务团队' }).tap()
  await expect(title(page)).toHaveText('服务团队')
  const markers = onTop(page).locator('.map-marker')
  await expect(markers.filter({ hasText: '砺岚机械制造...' })).toHaveCount(1)
  // Whoever is chosen on the cards stands out on the map.
  const repairman = await onTop(page).locator('.repairman-card .line > b').first().innerText()
  await onTop(page).getByRole('button', { name: '实时位置' }).first().tap()
  await expect(onTop(page).locator('.map-marker.chosen')).toContainText(repairman)
  await tab(page, '休息中').tap()
  await expect(markers.filter({ hasText: repairman })).toHaveCount(0)

  await tab(page, /工作中/).tap()
  await onTop(page).getByRole('button', { name: '历史位置' }).first().tap()
  await expect(onTop(page)).toContainText(`${repairman} 在线`)
  await tab(page, '地图模式').tap()
  await expect(onTop(page).locator('.map-view')).toBeVisible()
  await back(page)

  await tab(page, '平台人员').tap()
  await expect(cards(page).first()).toContainText('程若溪')
})
