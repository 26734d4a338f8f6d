import type { Page } from '@playwright/test'
import { asCustomer, colleague, demoPhones, expect, test } from './journey'
import { back, button, card, onTop, openAddress, pause } from './screen'

/* Two people have the same record open. Whoever saves later leaves alone what the first one has done. */

async function open(page: Page, address: string) {
  await page.goto('/')
  await openAddress(page, address)
}

const fill = (page: Page, hint: string, words: string) => page.getByPlaceholder(hint).fill(words)

asCustomer('a device keeps what each of two phones has corrected', async ({ page, browser }) => {
  const other = await colleague(browser, demoPhones.lightweight)
  const device = '/pages/quickly-index/devices/new-device/index?id=9701'
  for (const phone of [page, other]) await open(phone, device)
  await fill(page, '请填写使用部门', '二车间')
  await fill(other, '在此填写备注', '主轴已换')
  for (const phone of [page, other]) {
    await button(phone, '提交').tap()
    await expect(phone.getByText('操作成功')).toBeVisible()
    await expect(phone).not.toHaveURL(/new-device/)
  }
  await open(page, device)
  await expect(page.getByPlaceholder('请填写使用部门')).toHaveValue('二车间')
  await expect(page.getByPlaceholder('在此填写备注')).toHaveValue('主轴已换')
})

asCustomer(
  'a begun request has what another phone has corrected in the device that was chosen for it',
  async ({ page, browser }) => {
    const request = '/pages/quickly-index/repair/new-repair/index'
    await open(page, request)
    await button(page, /从已有设备选择/).tap()
    await card(page, '二手数控车床').tap()
    await fill(page, '请输入型号(选填)', 'CK6140 加长')
    await pause(page)
    await back(page)

    const other = await colleague(browser, demoPhones.lightweight)
    await open(other, '/pages/quickly-index/devices/new-device/index?id=9701')
    await fill(other, '请填写设备名称', '数控车床（大）')
    await button(other, '提交').tap()
    await expect(other.getByText('操作成功')).toBeVisible()

    await openAddress(page, request)
    await expect(card(page, '维修设备')).toContainText('数控车床（大）')
    await expect(page.getByPlaceholder('请输入型号(选填)')).toHaveValue('CK6140 加长')
  },
)

test('an order has one application for an invoice, with the corrections of both', async ({
  page,
  browser,
}) => {
  const other = await colleague(browser, demoPhones.company)
  const phones = [page, other]
  for (const phone of phones) {
    await open(phone, '/pages/index/outrepair/detail/index?id=8018')
    await button(phone, '更多操作').tap()
    await phone.getByRole('menuitem', { name: '申请开票' }).tap()
    await fill(phone, '请输入税号', '91320412MA1XK3T58X')
  }
  await fill(page, '请输入发票抬头', '砺岚机械')
  await fill(other, '请输入发票抬头', '澄湖机械')
  await button(page, '申请开票').tap()
  await expect(onTop(page)).toContainText('平台正在处理开票信息')
  // The second one learns that it isn't his.
  await button(other, '申请开票').tap()
  await expect(other.getByText('该单据已处理，请核对')).toBeVisible()
  await expect(onTop(other)).toContainText('砺岚机械')

  for (const phone of phones) await button(phone, '修改申请').tap()
  await fill(page, '请输入发票抬头', '砺岚机械制造有限公司')
  await fill(other, '请输入税号', '91320412MA1XK3T58Y')
  for (const phone of phones) {
    await button(phone, '申请开票').tap()
    await expect(onTop(phone)).toContainText('平台正在处理开票信息')
  }
  await expect(card(other, '发票抬头')).toContainText('砺岚机械制造有限公司')
  await expect(card(other, '发票抬头')).toContainText('91320412MA1XK3T58Y')
})

test('what somebody has found stays with him when a colleague was quicker', async ({ page, browser }) => {
  const other = await colleague(browser, demoPhones.company)
  for (const phone of [page, other]) {
    await open(phone, '/pages/index/pending/index?typeId=4')
    await card(phone, '立式加工中心 1号周巡检').getByRole('button', { name: '开始执行' }).tap()
    await expect(phone.getByText('主轴电机')).toBeVisible()
  }
  await other.getByRole('radio', { name: '异常' }).tap()
  await fill(other, '请输入异常原因', '轴承异响')
  for (const phone of [page, other]) {
    await button(phone, '提交').tap()
    await expect(onTop(phone).locator('.progress-bar')).toContainText('1/3')
  }
  await button(other, '申请内部维修').tap()
  await expect(other.getByPlaceholder('请简要描述设备故障内容')).toHaveValue('主轴电机：轴承异响')
  await back(other)
  await button(other, '不再保留').tap()
  await expect(other.getByText('传动机构')).toBeVisible()
})

test('nobody is asked any more about an order that a colleague has cancelled', async ({ page, browser }) => {
  const other = await colleague(browser, demoPhones.company)
  for (const phone of [other, page]) {
    await open(phone, '/pages/index/outrepair/detail/index?id=8004')
    await button(phone, '申请取消').tap()
    await phone.getByRole('checkbox', { name: '维修响应速度太慢' }).tap()
  }
  for (const phone of [other, page]) {
    await button(phone, '确定').tap()
    await expect(onTop(phone)).toContainText('已取消')
    await expect(phone.getByText('请选择您取消订单的原因')).toBeHidden()
  }
})
