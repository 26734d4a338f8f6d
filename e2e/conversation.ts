/*
 * Gives the chat tests their shared way into a conversation, and the means to write in it and find
 * its messages.
 */
import { expect, type Page } from '@playwright/test'
import { button, onTop, tab, tap } from './screen'

export const rows = (page: Page, text = '') => onTop(page).locator('.message-row', { hasText: text })
export const box = (page: Page) => onTop(page).getByLabel('输入消息')

/** Starts the app and opens its list of conversations. */
export async function openMessages(page: Page) {
  await page.goto('/')
  await page.getByRole('navigation').getByRole('button', { name: '消息中心' }).tap()
  await tab(page, /对话消息/).tap()
}
/**
 * Open means that the input box shows, so a chat without one can't be opened this way.
 */
export const openChat = (page: Page, name: string) =>
  tap(onTop(page).locator('.row', { hasText: name }), box(page))

/**
 * The text must be new to the conversation, since exactly one row may contain it.
 */
export async function write(page: Page, text: string) {
  await box(page).fill(text)
  await button(page, '发送').tap()
  await expect(rows(page, text)).toHaveCount(1)
}
