import { expect, type Locator, type Page } from '@playwright/test'

/** The page on top. What its popups and dialogs show lies over it, sometimes outside it. */
export const onTop = (page: Page) => page.locator('.page:not([aria-hidden])').last()

export const title = (page: Page) => onTop(page).locator('.title-bar .title')
export const tab = (page: Page, name: string | RegExp) => onTop(page).getByRole('tab', { name })
export const cards = (page: Page, text = '') => onTop(page).locator('.card-frame', { hasText: text })
export const card = (page: Page, text: string) => cards(page, text).first()

/** The uppermost button of that name, be it in a dialog. */
export const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).last()

export async function back(page: Page) {
  const left = page.url()
  await button(page, '返回').tap()
  // The browser takes the step a moment after the app.
  await expect(page).not.toHaveURL(left)
}

/** Opens an address as if somebody had typed it. */
export async function openAddress(page: Page, address: string) {
  // The app may still be starting, and takes a moment to follow.
  const isSettled = () => page.waitForFunction(() => history.state?.pages)
  await isSettled()
  await page.evaluate(target => void (location.hash = target), address)
  await isSettled()
}

/** What the address of the page says about it. */
export const queryOf = (page: Page) => new URLSearchParams(page.url().split('?')[1])

/** Taps, and waits for what comes of that. */
export async function tap(target: Locator, effect: Locator) {
  // An earlier step may have had the same effect.
  await expect(effect).toBeHidden()
  await target.tap()
  await expect(effect).toBeVisible()
}

/** Scrolls down a long list to it. */
export const find = (page: Page, target: Locator) =>
  expect(async () => {
    await onTop(page)
      .locator('.content')
      .evaluate(list => list.scrollTo(0, list.scrollHeight))
    await expect(target).toBeVisible({ timeout: 500 })
  }).toPass()

/** People stop for a moment, and what they have entered is kept. The phone's own clock tells when its waits are over. */
export const pause = (page: Page) =>
  page.evaluate(() => new Promise<void>(resolve => setTimeout(resolve, 1000)))

/** A phone may close the app at any moment. */
export async function pauseAndReload(page: Page) {
  await pause(page)
  await page.reload()
}

/** Hands over a photo when this button asks for one. */
export async function handPhoto(page: Page, ask: Locator) {
  const chooser = page.waitForEvent('filechooser')
  await ask.tap()
  await (await chooser).setFiles('public/static/image/double/common/vibration@3x.png')
}

/** Adds a photo from the album to a form. */
export async function addPhoto(page: Page) {
  await button(page, /上传图片/).tap()
  await handPhoto(page, button(page, '从手机相册选择'))
  await expect(button(page, '删除')).toBeVisible()
  // It may still be on its way.
  await expect(onTop(page).locator('.file-upload .pending')).toHaveCount(0)
}

/** Says something to the phone instead of writing it. */
export async function speak(page: Page) {
  await button(page, /留一段语音/).tap()
  await expect(page.getByRole('timer')).toContainText(/0:0[1-9]/)
  await button(page, '说完了').tap()
}

/** Types what a code says into the open scanner. */
export async function typeCode(page: Page, code: string) {
  await button(page, /输入编码/).tap()
  const field = page.getByPlaceholder(/下方的编码/)
  await expect(field).toBeFocused()
  await field.fill(code)
  await button(page, '确定').tap()
}
