import { expect, test } from './journey'
import { cards, onTop } from './screen'

test('finds entries by brand, filter and words, and comes back to its place in the list', async ({
  page,
}) => {
  await page.goto('/#/pages/knowledge/list/index')
  await page.getByRole('tab', { name: '变频器' }).click()
  await page.getByRole('button', { name: '迈澜驱动' }).click()
  await expect(page.getByText('努力搜集知识中，敬请期待...')).toBeVisible()
  await page.getByRole('tab', { name: '数控系统' }).click()
  await page.getByRole('button', { name: '启衡数控' }).click()

  // Two pages fill the screen.
  await expect(cards(page)).toHaveCount(20)
  const later = cards(page).filter({ hasText: '如何校准零点' })
  await cards(page).last().scrollIntoViewIfNeeded()
  await expect(later).toHaveCount(1)
  await later.click()
  await expect(page.getByRole('cell', { name: '栅格偏移量' })).toBeVisible()
  await page.getByRole('button', { name: '返回' }).last().click()
  await expect(later).toBeInViewport()

  await page.getByRole('button', { name: '筛选' }).click()
  await page.getByRole('button', { name: '请选择故障类型' }).click()
  const tree = page.locator('.van-popup--bottom:visible')
  await tree.getByPlaceholder('请输入关键字搜索').fill('报警')
  await tree.getByText('伺服驱动器报警').click()
  await tree.getByRole('button', { name: '确定' }).click()
  await expect(tree).toBeHidden()
  await onTop(page).getByRole('button', { name: '确定' }).click()
  await expect(cards(page)).toHaveCount(2)

  await onTop(page).getByRole('searchbox').click()
  await page.locator('.search-layer').getByRole('searchbox').fill('NOT (过电流')
  await page.keyboard.press('Enter')
  await expect(onTop(page).getByText('暂无数据')).toBeVisible()
  await onTop(page).getByRole('searchbox').click()
  await page.locator('.search-layer').getByRole('searchbox').fill('4005 过电流')
  await page.keyboard.press('Enter')
  await cards(page).click()

  await page.getByRole('button', { name: '查看图片' }).last().click()
  await expect(page.getByText('2 / 2')).toBeVisible()
  await page.goBack()
  const viewer = page.waitForEvent('popup')
  await page.getByRole('button', { name: 'QH-20T 维修手册' }).click()
  expect((await viewer).url()).toMatch(/^blob:/)
})

test('a document that is gone says so, and pasted markup stays harmless', async ({ page }) => {
  await page.goto('/#/pages/knowledge/list/list?keywords=点检表')
  await page.getByRole('button', { name: 'QH-20T 点检表.2026版' }).click()
  await expect(page.getByText('打开文件失败')).toBeVisible()
  await expect(page.getByText('加载中...')).toBeHidden()

  await page.goto('/#/pages/knowledge/list/list?keywords=抖动')
  await page.getByText('X轴抖动').click()
  await page.getByRole('heading', { name: 'X轴抖动' }).click()
  await expect(page.getByAltText('导轨')).toHaveAttribute('src', 'https://invalid.invalid/rail.png')
  await page.getByText('脚本', { exact: true }).click()
  await expect(page).toHaveTitle('Tamsel')
  await page.getByRole('link', { name: '参考资料' }).click()
  await expect(page).toHaveURL(/WebViewPage/)
})

test('draws the fault codes of a model and tells what they mean, also after a reload', async ({ page }) => {
  await page.goto('/#/pages/knowledge/list/index')
  await page.getByRole('button', { name: '知识图谱' }).click()
  const graph = page.frameLocator('iframe')
  await expect(graph.getByRole('heading', { name: 'QH-20T' })).toBeVisible()
  await graph.getByLabel('产品型号').fill('LT-35M')
  await graph.getByRole('button', { name: '搜索' }).click()
  await expect(graph.getByRole('heading', { name: 'LT-35M' })).toBeVisible()

  async function tapFirstCode() {
    const canvas = graph.locator('canvas')
    const { width, height } = (await canvas.boundingBox())!
    // The first code stands above the model in the middle.
    await canvas.tap({ position: { x: width / 2, y: height / 2 - 60 } })
  }
  await tapFirstCode()
  await expect(graph.getByText('总线通讯中断')).toBeVisible()

  await page.reload()
  await expect(graph.getByLabel('产品型号')).toHaveValue('LT-35M')
  await expect(graph.getByRole('heading', { name: 'LT-35M' })).toBeVisible()
})
