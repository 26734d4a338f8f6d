import type { Locator, Page } from '@playwright/test'
import { expect, readMessage, signedOut, test } from './journey'
import { button, onTop, openAddress } from './screen'

/** Goes there by the tab key alone. */
async function reach(page: Page, target: Locator) {
  await target.waitFor()
  for (let stops = 0; stops < 60; stops++) {
    await page.keyboard.press('Tab')
    if (await target.evaluate(element => element === document.activeElement)) return
  }
  throw new Error(`The tab key never stops at ${target}`)
}

async function press(page: Page, target: Locator, key = 'Enter') {
  await reach(page, target)
  await page.keyboard.press(key)
}

test('a repairman with gloves reports his work by the keys of his phone alone', async ({ page }) => {
  await page.goto('/#/pages/index/repair/repairdetail/index?id=7001&type=6')
  await press(page, button(page, '维修完成'))
  await press(page, button(page, '提交'))
  // What is missing first has the focus, and says so.
  const kind = onTop(page).locator('.form-row', { hasText: '故障类别' }).getByRole('button')
  await expect(kind).toBeFocused()
  await expect(kind).toHaveAccessibleName('请选择故障类别')
  await page.keyboard.press('Enter')

  const tree = page.getByRole('dialog', { name: '故障类别' })
  await expect(tree).toBeFocused()
  // The page below is out of reach.
  await page.keyboard.press('Shift+Tab')
  await expect(tree.getByRole('button', { name: '确定' })).toBeFocused()
  await press(page, tree.getByRole('button', { name: '机械故障' }))
  await press(page, tree.getByRole('radio', { name: '主轴异响' }), 'Space')
  await press(page, tree.getByRole('button', { name: '确定' }))
  await expect(kind).toBeFocused()
  await expect(kind).toHaveAccessibleName('故障类别：主轴异响')

  const levels = page.getByRole('radiogroup', { name: '故障等级' }).getByRole('radio')
  await reach(page, levels.first())
  await page.keyboard.press('ArrowRight')
  await expect(levels.nth(1)).toBeChecked()
  await page.keyboard.press('Tab')
  const record = onTop(page).getByRole('textbox', { name: '维修记录' })
  await expect(record).toBeFocused()
  await page.keyboard.type('更换主轴前轴承')

  await press(page, button(page, /上传图片/))
  const chooser = page.waitForEvent('filechooser')
  await press(page, button(page, '从手机相册选择'))
  await (await chooser).setFiles('public/static/image/double/common/vibration@3x.png')
  await press(page, button(page, /查看图片/))
  await expect(page.getByRole('dialog').getByRole('img')).toBeVisible()
  await press(page, button(page, '关闭'))

  // Back from another page he goes on where he was.
  const spares = onTop(page).locator('.form-row', { hasText: '申请备件' }).getByRole('button')
  await press(page, spares)
  await press(page, button(page, '返回'))
  await expect(spares).toBeFocused()
  await press(page, button(page, '提交'))
  await expect(page.getByText('维修单验收')).toBeVisible()
})

signedOut('a company registers by keys, and turns the wheels of its region by arrows', async ({ page }) => {
  const field = (name: string) => page.getByRole('textbox', { name, exact: true })
  await page.goto('/#/pages/newLogin/register/trial-register')
  await reach(page, field('请输入企业名称'))
  await page.keyboard.type('远航机械')
  await press(page, field('请选择公司所属地区'))
  await reach(page, button(page, '北京市'))
  await page.keyboard.press('ArrowDown')
  await reach(page, button(page, '和平区'))
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await expect(field('请选择公司所属地区')).toHaveValue('天津市-市辖区-河东区')

  const phone = '13900000001'
  const answers = { 请输入姓名: '沈清和', 请输入手机号: phone }
  for (const [name, answer] of Object.entries(answers)) {
    await reach(page, field(name))
    await page.keyboard.type(answer)
  }
  await press(page, button(page, '获取验证码'))
  await expect(field('请输入验证码')).toBeFocused()
  await expect(page.getByText(/重新获取/)).toBeVisible()
  await page.keyboard.type(await readMessage(page, phone, '验证码'))
  for (const name of ['请输入密码', '请再次输入密码']) {
    await reach(page, field(name))
    await page.keyboard.type('Lathe#2026')
  }
  await press(page, page.getByRole('checkbox'), 'Space')
  await press(page, button(page, '立刻注册'))
  // The tour for new people has the focus until it is over.
  await expect(page.getByRole('dialog', { name: '操作指导' })).toBeFocused()
  await press(page, button(page, '跳过'))
  await press(page, button(page, '内部报修'))
  await expect(page).toHaveURL(/new-repair/)
})

test('the focus stays clear of bars, and leaves a page for the one that comes up over it', async ({
  page,
}) => {
  await page.goto('/#/pages/common/employee/employee')
  const people = onTop(page).locator('.employee-card')
  const isCovered = () => {
    const here = document.activeElement!
    const { x, y, width, height } = here.getBoundingClientRect()
    const pile = document.elementsFromPoint(x + width / 2, y + height / 2)
    // What drops late taps is unseen, and lets keys through.
    return !here.contains(pile.find(one => !one.matches('.shield'))!)
  }
  // The next ones come by themselves, and may come late.
  await people.nth(12).waitFor()
  await reach(page, people.first())
  const covered: string[] = []
  for (const key of [...Array(12).fill('Tab'), ...Array(9).fill('Shift+Tab')]) {
    await page.keyboard.press(key)
    if (await page.evaluate(isCovered)) covered.push(key)
  }
  expect(covered).toEqual([])

  await openAddress(page, '/pages/upgrade/popup')
  await expect(page.getByRole('dialog')).toBeFocused()
  await press(page, button(page, '以后再说'))
  await expect(people.nth(3)).toBeFocused()
})

test('the escape key leads from a menu or a question back to its button', async ({ page }) => {
  const escape = async (opener: Locator) => {
    await page.keyboard.press('Escape')
    await expect(opener).toBeFocused()
  }
  await page.goto('/#/pages/index/device-detail/index?id=3001&assetId=5001')
  const add = button(page, '新建')
  await press(page, add)
  await expect(page.getByRole('menu')).toBeFocused()
  await page.keyboard.press('Shift+Tab')
  await expect(page.getByRole('menuitem').last()).toBeFocused()
  await escape(add)

  await openAddress(page, '/pages/common/spareparts/detail/index?id=6026')
  const refuse = button(page, '拒绝')
  await press(page, refuse)
  await expect(page.getByRole('dialog', { name: '拒绝审批' })).toBeFocused()
  await escape(refuse)
})
