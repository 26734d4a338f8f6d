/*
 * Tests sending without reception, and people coming and going in a group. A second phone is the
 * witness in both tests, since what counts is what the others get to see. The first test cuts the
 * connection, reloads, reconnects and then counts the messages on the other side. The second
 * follows the number of members from 7 to 8 and back to 7, so its steps depend on their order.
 */
import type { Page } from '@playwright/test'
import { box, openChat, openMessages, rows, write } from './conversation'
import { colleague, expect, test } from './journey'
import { back, button, handPhoto, onTop, pauseAndReload, tap, title } from './screen'

const person = (page: Page, name: string) => onTop(page).locator('.choice-row:visible', { hasText: name })

test('what is written and photographed without reception arrives once, though the app reloads', async ({
  page,
  browser,
}) => {
  const friend = await colleague(browser, '13800000004')
  await openMessages(page)
  await openChat(page, '顾明川')
  await page.request.get('/sandbox/control/chat/cut')

  await write(page, '电柜里有焦味，照片在下面')
  await tap(button(page, '更多'), button(page, '相册'))
  await handPhoto(page, button(page, '相册'))
  // One sign belongs to the text and one to the photo. The half sentence that follows is a draft
  // and adds none.
  await expect(onTop(page).getByRole('img', { name: '发送中' })).toHaveCount(2)
  await box(page).fill('我先把总闸')

  await pauseAndReload(page)
  await expect(onTop(page).getByRole('img', { name: '发送中' })).toHaveCount(2)
  await expect(box(page)).toHaveValue('我先把总闸')

  await page.request.get('/sandbox/control/chat/connect')
  // Reconnecting and sending are left to the app here, so they get a minute instead of the usual
  // limit.
  await expect(onTop(page).getByRole('img', { name: '发送中' })).toHaveCount(0, { timeout: 60_000 })

  await openMessages(friend)
  await openChat(friend, '周启衡')
  // The photo was sent last, so once it shows, the text should be there too, and the counts below
  // would reveal a second copy.
  await expect(rows(friend).last().locator('.media-bubble')).toBeVisible()
  await expect(rows(friend, '照片在下面')).toHaveCount(1)
  await expect(rows(friend).locator('.media-bubble')).toHaveCount(1)
})

test('the owner of a group adds and removes people, renames it, tells them something and leaves', async ({
  page,
  browser,
}) => {
  const group = '主轴大修协调群'
  const member = await colleague(browser, '13800000004')
  await openMessages(member)
  await openChat(member, group)
  await openMessages(page)
  await openChat(page, group)
  await tap(button(page, '群聊信息'), onTop(page).getByText('群成员(7)'))

  await button(page, '添加').tap()
  await expect(person(page, '边永昌')).toBeDisabled()
  await onTop(page).getByPlaceholder('搜索姓名').fill('柴')
  await person(page, '柴景行').tap()
  await page.route('**/addMembers', request => request.abort())
  await button(page, '添加(1)').tap()
  await expect(page.getByText(/邀请新成员失败/)).toBeVisible()
  // The person stays chosen after the failure, so lifting the block and tapping again is enough.
  await page.unroute('**/addMembers')
  await button(page, '添加(1)').tap()
  await expect(onTop(page).getByText('群成员(8)')).toBeVisible()

  await onTop(page).getByText('群聊名称').tap()
  await page.getByRole('dialog').getByRole('textbox').fill('主轴大修')
  await button(page, '确定').tap()
  await expect(title(page)).toHaveText('主轴大修')
  // The member has done nothing: the new name reaches his open chat by itself.
  await expect(title(member)).toHaveText('主轴大修')

  await onTop(page).getByText('群公告', { exact: true }).tap()
  await page.getByPlaceholder('请输入群公告').fill('周五八点吊装，戴好安全帽')
  await button(page, '保存').tap()
  await expect(onTop(page).getByText('周五八点吊装')).toBeVisible()
  await tap(button(member, '群聊信息'), onTop(member).getByText('周五八点吊装'))
  await expect(button(member, '移除')).toBeHidden()
  await button(member, '返回').tap()

  // He is in the middle of a message when he is removed, and the notice has to appear all the
  // same.
  await box(member).fill('我带')
  await button(page, '移除').tap()
  await person(page, '顾明川').tap()
  await button(page, '移除(1)').tap()
  await expect(onTop(page).getByText('群成员(7)')).toBeVisible()
  await expect(onTop(member).getByText('您已不在该群聊中')).toBeVisible()
  // He can still read what was said.
  await back(member)
  // openChat would wait for the input box, which a removed member doesn't get, so an old message
  // serves as the sign that the chat is open.
  await tap(onTop(member).locator('.row', { hasText: '主轴大修' }), rows(member, '碟簧断了两片'))
  await expect(onTop(member).getByText('您已不在该群聊中')).toBeVisible()
  await expect(box(member)).toBeHidden()

  await button(page, '退出群聊').tap()
  await button(page, '退出').tap()
  await expect(onTop(page).locator('.row', { hasText: '主轴大修' })).toContainText('您退出了群组')
})
