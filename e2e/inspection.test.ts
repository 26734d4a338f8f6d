import type { Page } from '@playwright/test'
import { control, demoPhones, expect, signedOut, signInByHand, test } from './journey'
import { button, card, find, handPhoto, openAddress, pause, pauseAndReload, tap } from './screen'

const result = (page: Page, name: string) => page.getByRole('radio', { name })

/** Takes the photo of an item, which then shows. */
async function takePhoto(page: Page) {
  await handPhoto(page, button(page, /拍照/))
  await expectPhoto(page)
}

const expectPhoto = (page: Page) =>
  expect
    .poll(() =>
      card(page, '上传图片')
        .locator('img:not(.default)')
        .evaluate((image: HTMLImageElement) => image.naturalWidth),
    )
    .toBeGreaterThan(0)

const submit = (page: Page, done: number, name = '提交') =>
  tap(button(page, name), page.locator('.progress-bar', { hasText: `${done}/` }))

async function openHome(page: Page) {
  await page.goto('/')
  await expect(button(page, /待巡检$/)).toContainText(/\d/)
}

async function waitingPatrols(page: Page) {
  return parseInt(await button(page, /待巡检$/).innerText())
}

test('a worker runs a patrol, reports what is wrong and has it repaired', async ({ page }) => {
  await openHome(page)
  const count = await waitingPatrols(page)
  await button(page, /待巡检$/).tap()
  const title = '立式加工中心 1号周巡检'
  await card(page, title).getByRole('button', { name: '开始执行' }).tap()

  await expect(page.getByText('主轴电机')).toBeVisible()
  await submit(page, 1)

  await expect(page.getByText('传动机构')).toBeVisible()
  await result(page, '异常').tap()
  await page.getByPlaceholder('请输入异常原因').fill('皮带边缘起毛')
  await takePhoto(page)
  // The next item has no place for a photo, and this one keeps its own.
  for (let turn = 0; turn < 2; turn++) {
    await tap(button(page, '下一项'), page.getByText('气动三联件'))
    await tap(button(page, '上一项'), page.getByText('传动机构'))
    await expectPhoto(page)
  }
  await pauseAndReload(page)
  await expectPhoto(page)
  await expect(result(page, '异常')).toBeChecked()
  await expect(page.getByPlaceholder('请输入异常原因')).toHaveValue('皮带边缘起毛')
  await submit(page, 2)

  await expect(page.getByText('气动三联件')).toBeVisible()
  await submit(page, 3, '提交并完成')
  await expect(page.getByText('有巡检项目异常')).toBeVisible()
  await button(page, '申请内部维修').tap()
  await expect(page).toHaveURL(/repair\/newrepair\/new-repair\?assetId=\d+&type=6/)

  await page.goBack()
  await expect(card(page, '立式加工中心 2号周巡检')).toBeVisible()
  await expect(card(page, title)).toHaveCount(0)
  await page.goBack()
  await expect.poll(() => waitingPatrols(page)).toBe(count - 1)
})

test('the last check of a device asks for the shift', async ({ page }) => {
  await openHome(page)
  await openAddress(page, '/pages/index/pending/index?typeId=3')
  const title = '平面磨床 1号日常点检'
  await find(page, card(page, title))
  await card(page, title).getByRole('button', { name: '开始执行' }).tap()
  await submit(page, 1)
  await submit(page, 2, '提交并完成')

  await expect(page.getByText('请选择此次设备开班下班点检结果')).toBeVisible()
  await result(page, '下班').tap()
  await button(page, '确定').tap()
  await expect(page.getByText('当前点检计划项目已全部执行')).toBeVisible()
  await button(page, '确定').tap()
  await expect(page).toHaveURL(/pending/)
  await expect(card(page, title)).toHaveCount(0)
})

test('a preserve item demands its photo, and shows it once it is done', async ({ page }) => {
  await openHome(page)
  await openAddress(page, '/pages/index/pending/index?typeId=5')
  await page.getByRole('button', { name: '开始执行' }).first().tap()
  await button(page, '提交').tap()
  await expect(page.getByText('请上传图片')).toBeVisible()
  await takePhoto(page)
  await submit(page, 1)
  await button(page, '上一项').tap()
  await expectPhoto(page)
  await expect(result(page, '正常')).toBeDisabled()
  await expect(button(page, '提交')).toBeDisabled()
})

const groupsOfLathe = '/pages/index/device-detail/group/choose-group?type=3&assetId=5001'

async function startTemporaryCheck(page: Page, group = '收工点检(2项)') {
  await result(page, group).tap()
  await tap(button(page, '确认'), page.getByText('执行临时点检'))
}

test('a check outside its schedule begins with the choice of a group', async ({ page }) => {
  await openHome(page)
  await openAddress(page, groupsOfLathe)
  await button(page, '确认').tap()
  await expect(page.getByText('请选择计划分组')).toBeVisible()
  await startTemporaryCheck(page)

  await submit(page, 1)
  await page.reload()
  await expect(button(page, '提交并完成')).toBeVisible()
  await page.getByRole('button', { name: '返回' }).tap()
  await button(page, '继续填写').tap()
  await submit(page, 2, '提交并完成')
  await expect(page.getByText('当前点检计划项目已全部执行')).toBeVisible()
  await button(page, '确定').tap()
  await expect(page).toHaveURL(/home/)
})

signedOut('a check outside its schedule goes on after the session has ended', async ({ page }) => {
  async function begin() {
    await openAddress(page, groupsOfLathe)
    await startTemporaryCheck(page)
  }
  await signInByHand(page, demoPhones.company)
  await expect(page).toHaveURL(/home/)
  await begin()
  await submit(page, 1)
  await control(page, 'sessions/expire', { phone: demoPhones.company })
  await button(page, '提交并完成').tap()
  await expect(page).toHaveURL(/phone-login/)

  await signInByHand(page, demoPhones.company)
  await expect(page).toHaveURL(/home/)
  await begin()
  await expect(button(page, '重新开始')).toBeVisible()
  await submit(page, 2, '提交并完成')
  await button(page, '确定').tap()
  await begin()
  await expect(page.locator('.progress-bar', { hasText: '0/2' })).toBeVisible()
})

test('no second tap records an item that nobody has looked at', async ({ page }) => {
  await openHome(page)
  await openAddress(page, groupsOfLathe)
  await startTemporaryCheck(page, '开机点检(4项)')
  await button(page, '提交').tap({ trial: true })
  const { x, y } = (await button(page, '提交').boundingBox())!
  // The moment in which the next item is looked at lasts as long on any machine.
  await page.addStyleTag({ content: '* { animation-play-state: paused !important }' })
  for (let taps = 0; taps < 2; taps++) {
    await page.touchscreen.tap(x + 20, y + 20)
    await expect(page.getByText('第2项')).toBeVisible()
    await pause(page)
  }
  await expect(page.locator('.progress-bar', { hasText: '1/4' })).toBeVisible()
})

test('the field that the keyboard came for stays in view', async ({ page }) => {
  await openHome(page)
  await openAddress(page, '/pages/index/pending/index?typeId=5')
  await page.getByRole('button', { name: '开始执行' }).first().tap()
  await result(page, '异常').tap()
  const reason = page.getByPlaceholder('请输入异常原因')
  await reason.tap()
  await page.setViewportSize({ width: 390, height: 480 })
  const gap = async () => {
    const [field, bar] = await Promise.all([
      reason.boundingBox(),
      page.locator('.bottom-button .bar:visible').boundingBox(),
    ])
    return bar!.y - field!.y - field!.height
  }
  await expect.poll(gap).toBeGreaterThan(0)
})
