import type { Page } from '@playwright/test'
import {
  control,
  demoPassword,
  demoPhones,
  expect,
  hold,
  holdAnswer,
  readMessage,
  signedOut as test,
  signInByHand,
} from './journey'

const signInButton = (page: Page) => page.getByRole('button', { name: '登录', exact: true })
const consent = (page: Page) => page.getByRole('checkbox', { name: '我已阅读并同意' })
const tabs = (page: Page) => page.getByRole('navigation').filter({ hasText: '首页' })

const homes = {
  company: { address: /\/pages\/index\/home\/index/, tab: '数据中心' },
  lightweight: { address: /\/pages\/quickly-index\/home\/index/, tab: '我的订单' },
  admin: { address: /\/pages\/admin\/home\/index/, tab: '异常跟单' },
}

async function expectHome(page: Page, { address, tab }: { address: RegExp; tab: string }) {
  await expect(page).toHaveURL(address)
  await expect(tabs(page).getByText(tab)).toBeVisible()
}

for (const role of ['company', 'lightweight', 'admin'] as const) {
  test(`the ${role} account lands on the home of its role`, async ({ page }) => {
    await signInByHand(page, demoPhones[role])
    await expectHome(page, homes[role])
  })
}

for (const [system, home] of [
  ['Tamsel系统', homes.company],
  ['管理后台', homes.admin],
] as const) {
  test(`an account of both systems chooses ${system}`, async ({ page }) => {
    await signInByHand(page, demoPhones.both)
    await page.getByRole('dialog').getByRole('button', { name: system }).click()
    await expectHome(page, home)
  })
}

test('a code from the phone signs in, and the next one has to wait', async ({ page }) => {
  const phone = demoPhones.company
  await page.goto('/')
  await page.getByRole('button', { name: '验证码登录' }).click()
  await page.getByPlaceholder('请输入手机号').fill(phone)
  await page.getByRole('button', { name: '获取验证码' }).click()
  await expect(page.getByRole('button', { name: /^\d+s重新获取$/ })).toBeDisabled()
  // The phone has closed the app while the message was being read.
  await page.reload()

  await page.getByPlaceholder('请输入验证码').fill(await readMessage(page, phone, '验证码'))
  await signInButton(page).click()
  await expect(page.getByText('请先阅读并同意Tamsel平台用户协议与隐私协议')).toBeVisible()
  await consent(page).check()
  await signInButton(page).click()
  await expectHome(page, homes.company)
})

test('the message with the code is quicker than the answer of the backend', async ({ page }) => {
  const phone = demoPhones.company
  const answer = await holdAnswer(page, '**/sms/sendCode?**')
  await page.goto('/')
  await page.getByRole('button', { name: '验证码登录' }).click()
  await consent(page).check()
  await page.getByPlaceholder('请输入手机号').fill(phone)
  const sent = page.waitForRequest('**/sms/sendCode?**')
  await page.getByRole('button', { name: '获取验证码' }).click()
  await sent
  await expect(async () => {
    await page.getByPlaceholder('请输入验证码').fill(await readMessage(page, phone, '验证码'))
  }).toPass()
  await signInButton(page).click()
  await expectHome(page, homes.company)
  answer()
})

test('an accepted sign-in goes on when its form has gone meanwhile', async ({ page }) => {
  const answer = await hold(page, '**/oauth/token?**')
  await signInByHand(page, demoPhones.company)
  await page.getByRole('button', { name: '验证码登录' }).click()
  await expect(page.getByPlaceholder('请输入手机号')).toBeVisible()
  answer()
  await expectHome(page, homes.company)
})

test('a wrong password says so and leaves the form filled', async ({ page }) => {
  await signInByHand(page, demoPhones.company, 'wrong')
  await expect(page.getByRole('alert').getByText('账号或密码错误')).toBeVisible()
  await expect(page.getByPlaceholder('请输入账号')).toHaveValue(demoPhones.company)
  await expect(signInButton(page)).toBeEnabled()
})

test('a remembered password waits encrypted for the next sign-in', async ({ page }) => {
  const phone = demoPhones.company
  await page.goto('/')
  await page.getByRole('button', { name: '账号密码登录' }).click()
  await page.getByText('记住密码').click()
  await page.getByPlaceholder('请输入账号').fill(phone)
  await page.getByPlaceholder('请输入密码').fill(demoPassword)
  await consent(page).check()
  await signInButton(page).click()
  await expectHome(page, homes.company)
  const stored = await page.evaluate(() => JSON.stringify(localStorage))
  expect(stored).toContain(phone)
  expect(stored).not.toContain(demoPassword)

  await control(page, 'sessions/expire', { phone })
  await page.reload()
  await expect(page).toHaveURL(/phone-login/)
  await page.getByRole('button', { name: '账号密码登录' }).click()
  await expect(page.getByPlaceholder('请输入密码')).toHaveValue(demoPassword)
  await signInButton(page).click()
  await expectHome(page, homes.company)
})
