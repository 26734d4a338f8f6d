import { test as base, type Browser, type BrowserContext, type Page, type Route } from '@playwright/test'
import { demoPassword, demoPhones } from '../sandbox/world/users'

export { expect } from '@playwright/test'
export { demoPassword, demoPhones }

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
export async function signIn(page: Page, phone: string, isOperator = phone === demoPhones.admin) {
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
  // The app asks for those of a company's people by itself.
  const rights = isOperator ? { btnPermission: await readRights(page, token.access_token) } : {}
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
        ...rights,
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
 * Imitates another machine, so that journeys can be tried on it: `MACHINE=quick npm run test:e2e`. On a quick one the
 * app's own waits last long for whoever taps, on a slow one each answer takes its time.
 */
async function imitateMachine(context: BrowserContext) {
  if (process.env.MACHINE === 'quick')
    await context.addInitScript(() => {
      const { setTimeout } = window
      const stretch = (delay = 0) => (delay >= 250 && delay <= 3000 ? delay * 4 : delay)
      window.setTimeout = ((run: TimerHandler, delay?: number, ...values: unknown[]) =>
        setTimeout(run, stretch(delay), ...values)) as typeof setTimeout
    })
  if (process.env.MACHINE === 'slow')
    // Vibration collectors stand beside the phone.
    await context.route(/\/sandbox\/(?!bluetooth)/, async route => {
      await new Promise(resolve => setTimeout(resolve, Math.random() * 1200))
      await route.fallback()
    })
}

/**
 * Each journey has a sandbox of its own, so that they run side by side and find the company as it was seeded. A second
 * phone, `browser.newPage()`, meets the same company.
 */
export const signedOut = base.extend({
  context: async ({ context }, use) => {
    await imitateMachine(context)
    await use(context)
    // What is asked for as a journey ends would fail it.
    await Promise.all(context.pages().map(page => page.unrouteAll({ behavior: 'ignoreErrors' })))
    // Those of colleagues would go on beside the next journeys.
    const phones = context.browser()!.contexts()
    await Promise.all(phones.map(phone => phone !== context && phone.close()))
  },
  extraHTTPHeaders: async ({ baseURL }, use, { testId, retry }) => {
    const headers = { 'Sandbox-World': `${testId}.${retry}` }
    await use(headers)
    await fetch(`${baseURL}/sandbox/`, { method: 'DELETE', headers })
  },
})

/** Somebody else, on a phone of his own. */
export async function colleague(browser: Browser, phone: string, isOperator?: boolean) {
  const page = await browser.newPage()
  await imitateMachine(page.context())
  await signIn(page, phone, isOperator)
  return page
}

const signedIn = (phone: string) =>
  signedOut.extend({
    page: async ({ page }, use) => {
      await signIn(page, phone)
      await use(page)
    },
  })

/* Journeys of the demo users, who are already signed in. */
export const test = signedIn(demoPhones.company)
export const asOperator = signedIn(demoPhones.admin)
export const asCustomer = signedIn(demoPhones.lightweight)

/** The other side does its part, as on the sandbox's control page. */
export const control = (page: Page, action: string, fields: Record<string, string | number> = {}) =>
  page.request.get(`/sandbox/control/${action}`, { params: fields })

/** What the control page shows: short messages, feedback and all that waits. */
export const readControlPage = async (page: Page) => (await page.request.get('/sandbox/control')).text()

/** What stands behind the words in the latest short message to a phone. */
export async function readMessage(page: Page, phone: string, words: string) {
  const messages = await readControlPage(page)
  return new RegExp(`${phone}.*?${words} ([^\\s，]+)`, 's').exec(messages)![1]!
}

/* The line between phone and backend */

/** Keeps the next request to an address waiting until the returned function is called. */
export async function hold(page: Page, address: string) {
  let release = () => {}
  const released = new Promise<void>(resolve => (release = resolve))
  await page.route(address, route => released.then(() => route.continue()), { times: 1 })
  return release
}

/** The backend does the next thing that is asked of it there, but the phone hears of that only when the function is called. */
export async function holdAnswer(page: Page, address: string) {
  let release = () => {}
  const released = new Promise<void>(resolve => (release = resolve))
  const deliver = async (route: Route) => {
    const response = await route.fetch()
    await released
    await route.fulfill({ response })
  }
  await page.route(address, deliver, { times: 1 })
  return release
}

/** The same, but it never does. */
export const loseAnswer = (page: Page, address: string) =>
  page.route(address, route => route.fetch().then(() => route.abort()), { times: 1 })
