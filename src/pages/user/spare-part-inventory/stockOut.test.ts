/*
 * Runs the stock-out page against a fake backend that searches and pages an array of spares.
 * `open` puts one spare into the cart. The tests then change that array, its spares or the
 * answers, as if others had taken stock meanwhile, and check the cart line, the toast and what was
 * sent.
 */
import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { refusal, startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { typeKeys } from '@/common/testTyping'
import { navigateHelper } from '@/router'
import { feedback } from '@/runtime'
import stockOut from './stock-out.vue'

enableAutoUnmount(afterEach)

/** A store with these spares, and one of them in the cart. */
async function open(spares: object[], name: string) {
  const answers: Record<string, unknown> = {
    '/tree/houses': [{ warehouseId: 5, warehouseName: '中心库' }],
    // A getter, so each reading sees the spares as they are now. It takes its query from the
    // latest request, which must therefore be recorded before the answer is read.
    get '/company/page'() {
      const query = new URLSearchParams(requests.at(-1)!.line.split('?')[1])
      // Looks for the keyword anywhere in the spare's JSON, so name, code and model all match.
      const found = spares.filter(spare => JSON.stringify(spare).includes(query.get('appParams')!))
      const [current, size] = [Number(query.get('current')), Number(query.get('size'))]
      // Pages count from 1: with a size of 100, page 3 of 252 spares is `slice(200, 300)` and
      // holds 52.
      const records = found.slice((current - 1) * size, current * size)
      return { records, current, pages: Math.ceil(found.length / size) }
    },
  }
  const requests = startTestBackend(answers)
  const { view, tap } = await openTestPage(stockOut, navigateHelper.spareStockOut)
  await vi.waitFor(() => expect(view.text()).toContain(name))
  await tap('增加')
  const line = () => view.get('.bottom-sheet .goods-line')
  return {
    requests,
    answers,
    view,
    tap,
    line,
    count: () => line().get<HTMLInputElement>('[role=spinbutton]'),
    isChosen: () => line().get<HTMLInputElement>('[type=checkbox]').element.checked,
  }
}

const bearing = (fields?: object) => ({
  productId: 1,
  productCode: 'BJ1',
  productName: '轴承',
  productModel: '6205',
  stockNum: 14,
  ...fields,
})

it('leaves it to the person what goes out when others have taken some of it', async () => {
  const spare = bearing()
  const { view, tap, line, count, isChosen } = await open([spare], '轴承')
  // Deletes the 1 that `open` has put there and types 8.
  await typeKeys(view.get('[role=spinbutton]'), '⌫8')
  await tap('去领用')
  await tap('删除')
  // Refusing the deletion must keep the line. The click on its name then takes the tick away.
  await tap('取消')
  await line().get('.name').trigger('click')

  spare.stockNum = 3
  await tap('已选')
  await vi.waitFor(() => expect(line().text()).toContain('库存：3'))
  expect([isChosen(), count().element.value]).toEqual([false, '8'])
  // One step down leads from 8 to the 3 in stock, not to 7, and doesn't tick the line again.
  await line().get('[aria-label=减少]').trigger('click')
  expect([isChosen(), count().element.value]).toEqual([false, '3'])
})

it('keeps a line whose number is deleted to type another one', async () => {
  const { tap, count, view, requests } = await open([bearing()], '轴承')
  await tap('去领用')
  // An empty field must not count as 0, for which `setNum` would drop the line.
  await typeKeys(count(), '⌫')
  expect(count().element.value).toBe('')
  await typeKeys(count(), '12')
  await view.get('textarea').setValue('磨床')
  await tap('提交')
  expect(requests.find(({ line }) => line.includes('/save'))!.body).toMatchObject({
    recordFromList: [{ productId: 1, num: 12 }],
  })
})

it('shows what is left once a request has been refused, and sends no more than that', async () => {
  const spare = bearing({ stockNum: 2 })
  const spares = [spare]
  const { tap, line, answers, view, requests } = await open(spares, '轴承')
  // The second piece makes the cart ask for all the stock there is.
  await tap('增加')
  await tap('去领用')
  await view.get('textarea').setValue('磨床')
  answers['/stockOut/save'] = refusal
  spare.stockNum = 1
  const count = () => requests.filter(({ line: sent }) => sent.includes('/save')).length
  await tap('提交')
  await vi.waitFor(() => expect(line().text()).toContain('库存：1'))
  // The refused request has brought the new stock of 1, so this attempt for 2 ends in a toast and
  // the count stays at 1.
  await tap('提交')
  expect(feedback.toast?.text).toBe('轴承 6205 只剩1件')
  expect(count()).toBe(1)

  // The store gives it up altogether.
  spares.length = 0
  // Going from 2 to 1 fits the last known stock, so the next attempt is sent, refused again, and
  // reveals that nothing is left.
  await line().get('[aria-label=减少]').trigger('click')
  await tap('提交')
  await vi.waitFor(() => expect(line().text()).toContain('库存：0'))
  await tap('提交')
  expect(feedback.toast?.text).toBe('轴承 6205 已无库存')
  expect(count()).toBe(2)
})

it('finds the stock of a spare that the list no longer shows, among hundreds with the same name', async () => {
  // These share the name and code of the first bearing, and their models all contain its "6205",
  // so no keyword of its own singles it out.
  const namesakes = Array.from({ length: 250 }, (_, index) =>
    bearing({ productId: 1000 + index, productModel: `6205-${index}` }),
  )
  const spares = [bearing(), ...namesakes, { productId: 2, productName: '滤芯', stockNum: 1 }]
  const { view, tap, line, requests } = await open(spares, '轴承')
  await view.get('[type=search]').setValue('滤芯')
  await view.get('[type=search]').trigger('keypress', { keyCode: 13 })
  await vi.waitFor(() => expect(view.text()).toContain('滤芯'))
  // Today it comes last.
  spares.push({ ...spares.shift()!, stockNum: 7 })
  // Forgets the requests of the search, so that only those for the stock are counted below.
  requests.length = 0
  await tap('去领用')
  await vi.waitFor(() => expect(line().text()).toContain('库存：7'))
  expect(requests.length).toBeLessThan(5)
})
