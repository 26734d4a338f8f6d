import { expect, signIn, signedOut as test } from './journey'
import { pauseAndReload } from './screen'

const form = '/#/pages/user/feedback/index'

test('what was entered stays through a reload, until it is emptied or sent', async ({ page }) => {
  await signIn(page, '13800000001')
  await page.goto(form)
  const text = page.getByRole('textbox')
  await text.fill('夜班没有提醒')
  await pauseAndReload(page)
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
