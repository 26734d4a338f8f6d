import { test as base, type Browser, type Page } from '@playwright/test'

export { expect } from '@playwright/test'

export const demoPassword = 'Demo@2026'

/** What an operator may do, by the ids of his menu resources. */
async function readRights(page: Page, token: string) {
  const answer = await page.request.get('/sandbox/system-backstage/api/authorization/query/list', {
    headers: { Authorization: `Bearer ${token}` },
  })
  const { data } = await answer.json()
  return Object.fromEntries(data.map((right: { id: number }) => [right.id, right]))
}

/**
 * Signs in through the backend alone, for journeys that begin behind the sign-in page. Some people work for a company
 * and for the park.
 */
export async function signIn(page: Page, phone: string, isOperator = phone === '13800000003') {
  const query = new URLSearchParams({
    scope: 'read',
    grant_type: isOperator ? 'systemMobile' : 'mobile',
    valid_type: 'password',
    username: phone,
    password: isOperator ? btoa(demoPassword) : demoPassword,
  })
  const answer = await page.request.post(`/sandbox/authorization-server/oauth/token?${query}`, {
    headers: { Authorization: `Basic ${btoa('sandbox:sandbox')}` },
  })
  const token = await answer.json()
  // A company's page asks for them itself.
  const rights = isOperator && (await readRights(page, token.access_token))
  await page.addInitScript(
    ({ token, isOperator, rights }) => {
      // Frames from outside have no storage.
      if (window !== top || localStorage.getItem('tamsel.accessToken')) return
      const now = new Date()
      const today = [now.getFullYear(), now.getMonth() + 1, now.getDate()].join('-')
      const role = isOperator ? 'admin' : token.userType?.includes('2') ? 'privateUser' : 'companyUser'
      const session = {
        accessToken: token.access_token,
        userInfo: {
          ...token,
          userName: token.nickname,
          companyName: token.tenantName,
          phoneNum: token.phone,
        },
        appLoginType: role,
        systemType: isOperator ? 'admin' : 'company',
        btnPermission: rights || {},
        // The guide of the home page has been seen, and an attendant has said whether he is at work today.
        workbenchKey: 'true',
        timeRecord: today,
        lifetimes: { timeRecord: 'signOut' },
      }
      for (const [key, value] of Object.entries(session))
        localStorage.setItem(`tamsel.${key}`, JSON.stringify(value))
    },
    { token, isOperator, rights },
  )
}

/** Signs in on the sign-in page. */
export async function signInByHand(page: Page, phone: string, password = demoPassword) {
  await page.goto('/')
  await page.getByRole('button', { name: '账号密码登录' }).click()
  await page.getByPlaceholder('请输入账号').fill(phone)
  await page.getByPlaceholder('请输入密码').fill(password)
  await page.getByRole('checkbox', { name: '我已阅读并同意' }).check()
  await page.getByRole('button', { name: '登录', exact: true }).click()
}

/** Opens the last tab, past the tour for new users and the announcement of the day. */
export async function openUserCentre(page: Page) {
  for (const name of ['跳过', '关闭']) {
    const dismissal = page.locator('.pub-guide, .notice').getByRole('button', { name })
    await page.addLocatorHandler(dismissal, button => button.click())
  }
  await page.getByRole('navigation').getByText('个人中心').click()
}

/**
 * Each journey has a sandbox of its own, so that they run side by side and find the company as it was seeded. A second
 * phone, `browser.newPage()`, meets the same company.
 */
export const signedOut = base.extend({
  extraHTTPHeaders: async ({ baseURL }, use, { testId, retry }) => {
    const headers = { 'Sandbox-World': `${testId}.${retry}` }
    await use(headers)
    await fetch(`${baseURL}/sandbox/`, { method: 'DELETE', headers })
  },
})

/** Somebody else of the company, on a phone of his own. */
export async function colleague(browser: Browser, phone: string) {
  const page = await browser.newPage()
  await signIn(page, phone)
  return page
}

/** A journey of the demo company user, already signed in. */
export const test = signedOut.extend({
  page: async ({ page }, use) => {
    await signIn(page, '13800000001')
    await use(page)
  },
})
