import { expect, test as signedOut, type Page } from '@playwright/test'
import { test } from './signedIn'

const open = (page: Page, address: string) => page.evaluate(target => void (location.hash = target), address)
const heading = (page: Page) => page.locator('.title-bar:visible .title')

signedOut('without a session the app opens on the sign-in page', async ({ page }) => {
  await page.goto('/')
  await expect(page).toHaveURL(/phone-login/)
})

test('a signed-in user starts at home, and the tabs keep their pages', async ({ page }) => {
  await page.goto('/')
  await expect(page).toHaveURL(/pages\/index\/home\/index/)
  await page.getByRole('navigation').getByText('消息中心').click()
  await expect(page).toHaveURL(/pages\/notice\/message\/index/)
  await page.reload()
  await expect(page).toHaveURL(/pages\/notice\/message\/index/)
})

test('back returns to the page as it was left', async ({ page }) => {
  await page.goto('/#/pages/common/employee/employee?type=13')
  await expect(page.getByText(/\(1\d{10}\)/)).not.toHaveCount(0)
  const content = page.locator('.content:visible')
  const top = () => content.evaluate(element => element.scrollTop)
  await content.evaluate(element => element.scrollTo(0, 300))
  await open(page, '/pages/user/feedback/index')
  await expect(heading(page)).toHaveText('意见反馈')
  await page.goBack()
  await expect(heading(page)).toHaveText('选择人员')
  expect(await top()).toBe(300)
})

test('an unknown address opens nothing and says so', async ({ page }) => {
  await page.goto('/#/pages/user/feedback/index')
  await expect(heading(page)).toHaveText('意见反馈')
  await open(page, '/pages/nowhere')
  await expect(page.getByText('页面不存在')).toBeVisible()
  await expect(heading(page)).toHaveText('意见反馈')
  await expect(page).toHaveURL(/feedback/)
})

test('an expired session leads to the sign-in page', async ({ page }) => {
  await page.goto('/')
  await expect(page).toHaveURL(/home/)
  await page.request.get('/sandbox/control/sessions/expire?phone=13800000001')
  await open(page, '/pages/common/employee/employee?type=13')
  await expect(page).toHaveURL(/phone-login/)
})

test('a broken saved state starts a clean session instead of a white screen', async ({ page }) => {
  await page.addInitScript(() => {
    localStorage.setItem('tamsel.state', '{"loginStore": 5, "commonStore"')
    localStorage.setItem('tamsel.btnPermission', 'not JSON')
  })
  await page.goto('/')
  await expect(page.getByRole('navigation').getByText('个人中心')).toBeVisible()
})
