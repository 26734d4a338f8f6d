import type { Route } from '@playwright/test'
import { asOperator, control, demoPhones, expect, hold, signedOut, test } from './journey'
import { back, button, card, find, onTop, openAddress, pause, tab, title } from './screen'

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

test('back returns to the page as it was left, though more of its list comes in meanwhile', async ({
  page,
}) => {
  await page.goto('/#/pages/common/employee/employee?type=13')
  const people = page.getByText(/\(1\d{10}\)/)
  await expect(people).toHaveCount(20)
  const answer = await hold(page, '**/*current=3*')
  const content = page.locator('.content:visible')
  /** The browser moves what it keeps in view with the next frames. */
  const readPlace = () =>
    content.evaluate(async element => {
      for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame)
      return element.scrollTop
    })
  await content.evaluate(element => element.scrollTo(0, element.scrollHeight))
  const place = await readPlace()
  await openAddress(page, '/pages/user/feedback/index')
  await expect(title(page)).toHaveText('意见反馈')
  await page.goBack()
  await expect(title(page)).toHaveText('选择人员')
  expect(await readPlace()).toBe(place)
  answer()
  await expect(people).toHaveCount(30)
  expect(await readPlace()).toBe(place)
})

test('a reload keeps the pages below, and their open tabs', async ({ page }) => {
  await page.goto('/')
  await expect(page).toHaveURL(/home/)
  await openAddress(page, '/pages/common/promote/details/index?type=2')
  await tab(page, '维修师傅').tap()
  await openAddress(page, '/pages/user/feedback/index')
  await page.reload()
  await expect(title(page)).toHaveText('意见反馈')
  await page.goBack()
  await expect(tab(page, '维修师傅')).toHaveAttribute('aria-selected', 'true')
  await page.goForward()
  await expect(title(page)).toHaveText('意见反馈')
  await page.goBack()
  await page.goBack()
  await expect(page).toHaveURL(/home/)
})

test('the enter key of a scanner asks no question twice', async ({ page }) => {
  await page.goto('/#/pages/user/setting/setting')
  await page.getByText('账号注销').tap()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(dialog).toHaveCount(1)
})

test('back closes a popup before the page', async ({ page }) => {
  await page.goto('/#/pages/user/feedback/index')
  await expect(title(page)).toHaveText('意见反馈')
  await openAddress(page, '/pages/newLogin/register/trial-register')
  await page.getByRole('textbox', { name: '请选择公司所属地区' }).tap()
  const confirm = page.getByRole('button', { name: '确认' })
  await expect(confirm).toBeVisible()
  const entries = await page.evaluate(() => history.length)
  await page.goBack()
  await expect(confirm).toBeHidden()
  await expect(title(page)).toHaveText('试用企业注册')
  // Chrome's next step back would leave the app for an entry that came without a tap.
  expect(await page.evaluate(() => history.length)).toBe(entries)
  await page.goBack()
  await expect(title(page)).toHaveText('意见反馈')
})

test('back closes a popup over the first page before it leaves the app', async ({ page }) => {
  await page.goto('/#/pages/newLogin/register/trial-register')
  await page.getByRole('textbox', { name: '请选择公司所属地区' }).tap()
  const confirm = page.getByRole('button', { name: '确认' })
  await expect(confirm).toBeVisible()
  await openAddress(page, '/pages/user/feedback/index')
  await expect(title(page)).toHaveText('意见反馈')
  await page.evaluate(() => history.go(-2))
  await expect(confirm).toBeVisible()
  await page.goBack()
  await expect(confirm).toBeHidden()
  await expect(title(page)).toHaveText('试用企业注册')
  await page.goBack()
  await expect(page).toHaveURL('about:blank')
})

test('back closes a filter in which something was chosen, and leads to the page below', async ({ page }) => {
  await page.goto('/#/pages/user/feedback/index')
  await expect(title(page)).toHaveText('意见反馈')
  await openAddress(page, '/pages/index/device-watch/index')
  for (const _ of 'ab') {
    await button(page, '筛选').tap()
    await onTop(page).getByRole('button', { name: '离线', exact: true }).tap()
    await page.goBack()
    await expect(button(page, '确定')).toBeHidden()
    // What the closed filter keeps is written a moment later.
    await pause(page)
  }
  await page.goBack()
  await expect(title(page)).toHaveText('意见反馈')
})

test('no button of the browser leads back into a session that has ended', async ({ page }) => {
  await page.goto('/#/pages/user/feedback/index')
  await expect(title(page)).toHaveText('意见反馈')
  await openAddress(page, '/pages/user/setting/setting')
  await page.getByRole('button', { name: '退出登录' }).click()
  await page.getByRole('button', { name: '确定' }).click()
  await expect(page).toHaveURL(/phone-login/)
  await page.goForward()
  await expect(page).toHaveURL(/phone-login/)
  await expect(page.getByText('欢迎登录')).toBeVisible()
  await expect(title(page)).toHaveCount(0)
})

test('what gets lost on the way comes by itself', async ({ page }) => {
  const lose = (files: string) => page.route(`**/assets/${files}`, route => route.abort())
  const news = page.getByText('网络连接失败，恢复后自动显示')

  await lose('TabBar*')
  // It goes after two seconds.
  await Promise.all([expect(news).toBeVisible(), page.goto('/')])
  await expect(page.getByText('我的操作')).toBeVisible()
  await page.unrouteAll()
  await expect(page.getByRole('navigation')).toBeVisible()

  await lose('*')
  await openAddress(page, '/pages/user/setting/setting')
  await expect(page.getByText('页面加载失败')).toBeVisible()
  await page.unrouteAll()
  await expect(page.getByText('账号注销')).toBeVisible()

  // A question needs no line.
  await lose('*')
  await page.getByText('账号注销').tap()
  await expect(page.getByRole('dialog')).toBeVisible()
})

signedOut(
  'a page that the browser has kept from an older version gives way to the present one',
  async ({ page }) => {
    const keepOlder = async (route: Route) => {
      const response = await route.fetch()
      const body = (await response.text()).replaceAll('/assets/index-', '/assets/older-')
      await route.fulfill({ response, body })
    }
    await page.route('/', keepOlder, { times: 1 })
    await page.goto('/')
    await expect(page.getByText('欢迎登录')).toBeVisible()
  },
)

signedOut('an app that has got lost on the way says so, and starts with a tap', async ({ page }) => {
  await page.route('**/assets/*.js', route => route.abort())
  await page.goto('/')
  await expect(page.getByText('网络连接失败')).toBeVisible()
  await page.unrouteAll()
  await button(page, '重试').tap()
  await expect(page.getByText('欢迎登录')).toBeVisible()
})

asOperator('a newer version brings the page whose file it has replaced, and loads once', async ({ page }) => {
  await page.goto('/#/pages/user/feedback/index')
  await page.getByRole('textbox').fill('主轴异响')
  const files = '**/assets/**'
  const removeFiles = () =>
    page.route(files, route => {
      const isNew = route.request().url().includes('/newer-')
      return route.fulfill(isNew ? { contentType: 'text/javascript' } : { status: 404 })
    })
  let loads = 0
  await page.route('/', async route => {
    if (route.request().isNavigationRequest()) {
      loads++
      await page.unroute(files)
      return route.continue()
    }
    const response = await route.fetch()
    await route.fulfill({
      response,
      body: (await response.text()).replaceAll('/assets/index-', '/assets/newer-'),
    })
  })

  await removeFiles()
  await openAddress(page, '/pages/user/setting/setting')
  await expect(page.getByRole('button', { name: '退出登录' })).toBeVisible()
  await back(page)
  await expect(page.getByRole('textbox')).toHaveValue('主轴异响')

  await removeFiles()
  await openAddress(page, '/pages/common/promote/index')
  await expect(page.getByText('页面加载失败')).toBeVisible()
  expect(loads).toBe(1)
})

test('an unknown address opens nothing and says so', async ({ page }) => {
  await page.goto('/#/pages/user/feedback/index')
  await expect(title(page)).toHaveText('意见反馈')
  await openAddress(page, '/pages/nowhere')
  await expect(page.getByText('页面不存在')).toBeVisible()
  await expect(title(page)).toHaveText('意见反馈')
  await expect(page).toHaveURL(/feedback/)
})

test('an expired session leads to the sign-in page', async ({ page }) => {
  await page.goto('/')
  await expect(page).toHaveURL(/home/)
  await control(page, 'sessions/expire', { phone: demoPhones.company })
  await openAddress(page, '/pages/common/employee/employee?type=13')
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

test('a long list stands where it was left, though the phone reloads the page over it', async ({ page }) => {
  await page.goto('/#/pages/index/device-watch/index')
  await find(page, card(page, 'LL-048'))
  await card(page, 'LL-048').tap()
  await expect(title(page)).not.toHaveText('设备列表')
  await page.reload()
  await expect(onTop(page).getByText('LL-048').first()).toBeVisible()
  await back(page)
  await expect(card(page, 'LL-048')).toBeInViewport()
})
