import { expect, signIn, signedOut as test } from './journey'

const form = '/#/pages/user/feedback/index'

test('what was entered stays through a reload, until it is emptied or sent', async ({ page }) => {
  await signIn(page, '13800000001')
  await page.goto(form)
  const text = page.getByRole('textbox')
  await expect(text).toBeVisible()
  await page.waitForTimeout(500)
  await text.fill('夜班没有提醒')
  // The phone doesn't wait for the last letters to be kept.
  await page.reload()
  await expect(text).toHaveValue('夜班没有提醒')
  await page.getByText('重填').tap()
  await page.getByRole('button', { name: '清空' }).tap()
  await expect(text).toHaveValue('')

  await text.fill('白班也没有')
  await page.waitForTimeout(1000)
  await page.getByRole('button', { name: '提交' }).tap()
  await expect(page.getByText('感谢反馈')).toBeVisible()
  await page.reload()
  await expect(text).toHaveValue('')
})
