import { expect, test } from './journey'
import { pause } from './screen'

const form = '/#/pages/user/feedback/index'

test('what was entered stays through a reload, until it is emptied or sent', async ({ page }) => {
  await page.goto(form)
  const text = page.getByRole('textbox')
  await expect(text).toBeVisible()
  await pause(page)
  await text.fill('夜班没有提醒')
  // The phone doesn't wait for the last letters to be kept.
  await page.reload()
  await expect(text).toHaveValue('夜班没有提醒')
  await page.getByText('重填').tap()
  await page.getByRole('button', { name: '清空' }).tap()
  await expect(text).toHaveValue('')

  await text.fill('白班也没有')
  await pause(page)
  await page.getByRole('button', { name: '提交' }).tap()
  await expect(page.getByText('感谢反馈')).toBeVisible()
  await page.reload()
  await expect(text).toHaveValue('')
})
