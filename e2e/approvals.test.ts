/*
 * Follows approvals from the waiting list to the decision and back, once for a manager and once
 * through asOperator. Both tests read the number of waiting matters first and derive later numbers
 * from it, so the order of the steps matters. numberOf supplies that starting number. Other people
 * take part through a second session or a control request.
 */
import type { Page } from '@playwright/test'
import { asOperator, colleague, control, expect, test } from './journey'
import { back, button, card, cards, onTop, queryOf, tab } from './screen'

/** The number on a tab or behind a tile. */
async function numberOf(page: Page, name: string, role: 'tab' | 'button' = 'tab') {
  const place = page.getByRole(role, { name })
  // It is left out until it is known.
  await expect(place).toContainText(/\d/)
  // The digits run together into one number, so the text may hold only one: "(12)" gives 12, but
  // "3/12" would give 312.
  return parseInt((await place.innerText()).replace(/\D/g, ''))
}

test('a manager refuses a new device with a reason, and approves a repair up to its assignment', async ({
  page,
  browser,
}) => {
  await page.goto('/')
  const waiting = button(page, /待审批$/)
  await expect(waiting).toContainText(/\d/)
  const count = await numberOf(page, '待审批', 'button')
  await waiting.tap()
  await expect(tab(page, '全部审批')).toContainText(`(${count})`)

  const device = '数控车床 6号'
  await button(page, '最早的在前').tap()
  await card(page, device).tap()
  await button(page, '审批历史').tap()
  await expect(card(page, '审批中')).toContainText('周启衡, 顾明川')
  await expect(card(page, '缺少设备铭牌照片')).toBeVisible()
  await back(page)
  await button(page, '拒绝').tap()
  await page.getByRole('textbox').fill('铭牌照片仍不清楚')
  await button(page, '确定').tap()
  await expect(button(page, '拒绝')).toBeHidden()
  await back(page)
  // This card is awaited first: on a list still empty, the next check would pass without proving
  // anything.
  await expect(card(page, '检定计划待审批')).toBeVisible()
  await expect(card(page, device)).toBeHidden()
  await expect(tab(page, '全部审批')).toContainText(`(${count - 1})`)

  // The next decision on the same order takes the place of the first.
  await tab(page, '设备维修').tap()
  const fault = '切割头气压报警'
  await card(page, fault).tap()
  await button(page, '同意').tap()
  await expect(button(page, '指派维修员')).toBeVisible()
  await back(page)
  await expect(card(page, fault)).toContainText('维修单待分配')
  await back(page)
  // Only the refusal has lowered the number, because the repair still waits, now for its
  // assignment. From 9 at the start, 8 are left.
  await expect(waiting).toContainText(String(count - 1))

  const applicant = await colleague(browser, '13800000130')
  await applicant.goto('/')
  await expect(applicant.getByRole('navigation').getByText('消息中心')).toContainText('1')
})

asOperator('an operator goes through what waits for him', async ({ page }) => {
  await page.goto('/#/pages/admin/approve/index')
  await expect(card(page, '备件采购确认')).toBeVisible()
  const count = await numberOf(page, '全部')
  const purchases = await numberOf(page, '采购')

  await tab(page, '采购').tap()
  await page.getByPlaceholder('请输入申请人搜索').fill('颜书雅')
  await page.keyboard.press('Enter')
  await expect(cards(page, '申请人')).toHaveCount(3)
  // The search text belongs to its tab: this one starts empty, and the first has its text back on
  // return.
  await tab(page, '我处理的').tap()
  await expect(page.getByPlaceholder('请输入申请人搜索')).toHaveValue('')
  await tab(page, '待办审批').tap()
  await expect(page.getByPlaceholder('请输入申请人搜索')).toHaveValue('颜书雅')

  // While he reads the document, a colleague settles it.
  const approval = card(page, '备件采购-请购审批')
  await approval.tap()
  await expect(page).toHaveURL(/admin\/order\/detail\?source=back&id=/)
  // The question to him comes up by itself, and takes the first step back.
  await expect(button(page, '同意')).toBeVisible()
  // The id comes from the address of the open page, so the request settles the very purchase he is
  // looking at.
  await control(page, 'purchases/move', { move: 'agree', id: queryOf(page).get('id')! })
  await page.goBack()
  await expect(button(page, '同意')).toBeHidden()
  await page.goBack()
  await expect(approval).toBeHidden()
  // The applicant's filter still holds, so 3 purchases have become 2, while the tab for everything
  // counts without the filter.
  await expect(tab(page, '采购')).toContainText('(2)')
  await expect(tab(page, '全部')).toContainText(`(${count - 1})`)

  await page.getByPlaceholder('请输入申请人搜索').fill('')
  await page.keyboard.press('Enter')
  await expect(tab(page, '采购')).toContainText(`(${purchases - 1})`)
  await tab(page, '维修').tap()
  await card(page, '维修单挂起确认').tap()
  await button(page, '挂起确认').tap()
  await button(page, '通过').tap()
  await expect(onTop(page)).toContainText('该维修订单已被挂起')
  await back(page)
  // Two matters are gone by now, the purchase settled by the colleague and the repair he agreed to
  // suspend: 9 would have become 7.
  await expect(tab(page, '全部')).toContainText(`(${count - 2})`)
})
