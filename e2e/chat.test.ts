/*
 * Plays conversations between two phones, or between one phone and a sandbox that answers on
 * request. act opens the menu of a message with the resting finger of press; the other steps go
 * through the shared chat helpers. Where a step builds on a message, the test first waits until
 * that message has arrived. Two tests also disturb the connection and expect the chat to carry on
 * afterwards.
 */
import type { Locator } from '@playwright/test'
import { box, openChat, openMessages, rows, write } from './conversation'
import { colleague, control, expect, hold, test } from './journey'
import { back, button, handPhoto, onTop, tap, title } from './screen'

/** Rests a finger on something until it has an effect. */
async function press(target: Locator, effect: Locator) {
  // Waits until the page has come to rest, and takes touches again.
  await target.tap({ trial: true })
  // boundingBox gives null for something that isn't visible; the trial tap before it has already
  // waited for that.
  const { x, y } = (await target.boundingBox())!
  const page = target.page()
  // The touch goes through the DevTools protocol because tap() lifts the finger at once. Such a
  // session exists in Chromium only.
  const session = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints })
  // The finger lands 12 pixels inside the top left corner: a box at 100, 300 is touched at 112,
  // 312.
  await touch('touchStart', { x: x + 12, y: y + 12 })
  await effect.waitFor()
  // The finger lifts once the effect shows, so the page decides how long the press lasts, not a
  // fixed time. No finger is left on the screen, hence no touch points.
  await touch('touchEnd')
}

/** Chooses what to do with a message. */
async function act(message: Locator, action: string) {
  const page = message.page()
  await press(message.locator('.bubble'), page.getByRole('menu'))
  await page.getByRole('menuitem', { name: action }).tap()
}

test('a worker asks the repairman of his order, and finds the answer by the badge', async ({ page }) => {
  const answer = (text: string) =>
    page.request.get('/sandbox/control/chat/act', {
      params: { as: '7806-4', place: '0-0-1001-1', deed: 'text', text },
    })
  await openMessages(page)
  await openChat(page, '戈向阳')
  // A locator searches anew at each use, so this one also finds the order bar in the chat that is
  // opened from the order further down.
  const order = onTop(page).locator('.order-bar').getByRole('button')
  const device = await order.locator('strong').innerText()
  await order.tap()
  await expect(page).toHaveURL(/outrepair\/detail/)
  await button(page, '联系').tap()

  await expect(title(page)).toContainText('戈向阳')
  await expect(order).toContainText(device)
  await box(page).fill('主轴今天能修好吗？')
  // The second tap is a slip, and the keyboard stays.
  await button(page, '发送').dblclick()
  await expect(rows(page, '主轴今天')).toHaveCount(1)
  await expect(box(page)).toBeFocused()
  // He can't answer what hasn't reached him.
  await expect(rows(page, '主轴今天')).toContainText(/送达|已读/)
  await answer('能，三点前试机。')
  await expect(rows(page, '三点前试机')).toBeVisible()

  // The phone loads the page anew while he is typing.
  await box(page).fill('那我三点')
  await page.reload()
  await expect(rows(page, '三点前试机')).toBeVisible()
  await expect(box(page)).toHaveValue('那我三点')
  await box(page).clear()
  await back(page)
  const row = onTop(page).locator('.row', { hasText: '戈向阳' })
  await expect(row).toContainText('三点前试机')
  // He read the answer in the open chat, so it must not count as news. The next one arrives while
  // the list is on top, and does.
  await expect(row.locator('.van-badge')).toBeHidden()
  await answer('备件到了。')
  await expect(row.locator('.van-badge')).toHaveText('1')
  await openChat(page, '戈向阳')
  await expect(rows(page, '备件到了')).toBeVisible()
})

test('two people quote, read, recall, show and speak', async ({ page, browser }) => {
  const friend = await colleague(browser, '13800000004')
  await friend.context().grantPermissions(['microphone'])
  for (const [phone, name] of [
    [page, '顾明川'],
    [friend, '周启衡'],
  ] as const) {
    await openMessages(phone)
    await openChat(phone, name)
  }

  await write(page, '点检表放哪了？')
  await expect(rows(page, '点检表放哪了？')).toContainText('已读')
  await act(rows(friend, '点检表放哪了？'), '引用')
  await write(friend, '在班组长桌上')
  const quote = rows(page, '在班组长桌上').locator('.quote')
  await expect(quote).toContainText('点检表放哪了？')
  // The message that quotes it contains the same words, so two rows match by now; the first is the
  // original.
  await act(rows(page, '点检表放哪了？').first(), '撤回')
  await expect(quote).toContainText('消息已撤回')

  await tap(button(page, '更多'), button(page, '相册'))
  await handPhoto(page, button(page, '相册'))
  await expect(rows(friend).last().locator('.media-bubble')).toBeVisible()
  await button(friend, '语音').tap()
  // The button is held until the recording shows one second, and then released.
  await press(button(friend, '按住 说话'), friend.getByRole('status').getByText('1″'))
  await button(page, /播放语音/).tap()
  await expect(button(page, /停止播放/)).toBeVisible()

  await write(page, '我十点去那')
  // The friend must have the message first, or its absence after the recall would prove nothing.
  await expect(rows(friend, '我十点去那')).toBeVisible()
  await act(rows(page, '我十点去那'), '撤回')
  await expect(rows(friend, '我十点去那')).toHaveCount(0)
  await expect(rows(friend).last()).toContainText('周启衡撤回了一条消息')
  // The earlier recall left such a line as well, so the last one is taken.
  await rows(page, '你撤回了一条消息').last().getByRole('button', { name: '重新编辑' }).tap()
  await expect(box(page)).toHaveValue('我十点去那')
})

test('several messages go on one by one to a new group, then as one history, and one is deleted', async ({
  page,
}) => {
  await openMessages(page)
  await openChat(page, '戈向阳')
  await act(rows(page, '上午那一单'), '多选')
  await rows(page, '看到了，先别通电').tap()
  await button(page, '逐条转发').tap()
  await button(page, '新建聊天').tap()
  for (const name of ['边永昌', '柴景行'])
    await page.locator('.choice-row:visible', { hasText: name }).last().tap()
  // The request is held until answer() is called, which gives the test time to see the sign of
  // progress.
  const answer = await hold(page, '**/chat/createGroup')
  await button(page, '发送(2)').tap()
  // Whoever sees nothing happen would make another group.
  await expect(onTop(page).getByRole('status')).toBeVisible()
  answer()
  await expect(title(page)).toContainText('边永昌、柴景行')
  // A list of patterns asks for exactly these bubbles in this order: two messages chosen, two
  // separate messages in the group.
  await expect(rows(page).locator('.bubble')).toHaveText([/上午那一单/, /看到了，先别通电/])
  await back(page)
  await openChat(page, '戈向阳')

  // Without a connection the photo stays unsent, and merging must be refused for as long as it is.
  await control(page, 'chat/cut')
  await tap(button(page, '更多'), button(page, '相册'))
  await handPhoto(page, button(page, '相册'))
  const photo = rows(page).last()
  await expect(photo.locator('.media-bubble')).toBeVisible()
  await button(page, '更多').tap()
  await act(photo, '多选')
  await rows(page, '看到了，先别通电').tap()
  await button(page, '合并转发').tap()
  await expect(page.getByText('所选内容还没有全部发出')).toBeVisible()
  await control(page, 'chat/connect')
  await expect(photo.getByRole('img', { name: '发送中' })).toHaveCount(0)
  // The choice has survived the refusal, so the same button works without choosing again.
  await button(page, '合并转发').tap()
  await page.locator('.choice-row', { hasText: '顾明川' }).tap()
  await button(page, /^发送/).tap()
  await expect(page.getByText('转发给')).toBeHidden()

  await act(rows(page, '上午那一单'), '多选')
  await button(page, '删除').tap()
  await expect(rows(page, '上午那一单')).toHaveCount(0)
  // This message was chosen for forwarding before. That it stays shows that no old choice has
  // slipped into the deletion.
  await expect(rows(page, '看到了，先别通电')).toHaveCount(1)

  await back(page)
  await openChat(page, '顾明川')
  await rows(page, '的聊天记录').last().locator('.bubble').tap()
  await expect(page.locator('.bottom-sheet').getByText('看到了，先别通电')).toBeVisible()
  await expect(page.locator('.bottom-sheet .media-bubble')).toBeVisible()
})

test('the chat comes up by itself after a lost answer and a refusal', async ({ page }) => {
  // Each rule applies once: the first token request gets no answer, the first question for changes
  // a 401, and later ones pass. Nothing here reloads the page, so the app has to ask again by
  // itself.
  await page.route('**/get_token*', route => route.abort(), { times: 1 })
  await page.route('**/chat/changes*', route => route.fulfill({ status: 401 }), { times: 1 })
  await openMessages(page)
  await expect(onTop(page).locator('.row', { hasText: '戈向阳' })).toBeVisible()
})
