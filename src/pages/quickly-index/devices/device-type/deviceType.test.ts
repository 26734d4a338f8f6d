import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { navigateHelper } from '@/router'
import { getPages, navigateTo, reLaunch } from '@/runtime'
import deviceType from './index.vue'

enableAutoUnmount(afterEach)

const numericLathe = { id: 4, dicName: '数控车床', drawPath: 'lathe.png', children: [] }
const heavyLathes = { id: 5, dicName: '重型车床', children: [{ id: 6, dicName: '轧辊车床' }] }
const tree = [
  { id: 1, dicName: '未设置', children: [{ id: 10, dicName: '未知' }] },
  {
    id: 2,
    dicName: '车床',
    children: [
      { id: 3, dicName: '卧式车床', children: [numericLathe, heavyLathes] },
      { id: 7, dicName: '仪表车床' },
    ],
  },
  { id: 8, dicName: '工业机器人', children: [{ id: 9, dicName: '焊接机器人' }] },
]

async function open(query = '', methods = {}) {
  const found: object[] = []
  const requests = startTestBackend({
    '/query/all': tree,
    get '/query/page'() {
      return found.shift()
    },
  })
  const picker = await openTestPage(deviceType, navigateHelper.quicklyDeviceType + query, methods)
  return {
    ...picker,
    activeTab: () => picker.view.get('[aria-selected=true]').text(),
    entries: () =>
      picker.view
        .findAll('.entries > *')
        .map(entry => entry.text())
        .join(' '),
    /** Searches; the backend answers with these pages. */
    async search(keyword: string, ...pages: object[][]) {
      found.push(...pages.map((records, index) => ({ records, current: index + 1, pages: pages.length })))
      requests.length = 0
      await picker.view.get('input').setValue(keyword)
      await picker.view.get('input').trigger('keypress', { keyCode: 13 })
      await vi.waitFor(() => expect(requests).toHaveLength(pages.length))
      await flushPromises()
      return requests.map(({ line }) => decodeURIComponent(line.split('?')[1]!))
    },
  }
}

it('shows the groups of a tab one after the other, each with its end', async () => {
  const { view, entries, tap } = await open()
  expect(view.findAll('[role=tab]').map(tab => tab.text())).toEqual(['车床', '工业机器人'])
  expect(entries()).toBe('卧式车床 数控车床 重型车床 轧辊车床 分类结束 分类结束 仪表车床 没有了')
  await tap('工业机器人')
  expect(entries()).toBe('焊接机器人 没有了')
})

it.each([
  ['工业机器人', '工业机器人'],
  ['起重机', '车床'],
])('opens for %s on the tab %s', async (typeName, tab) => {
  const { activeTab } = await open(`?typeName=${typeName}`)
  expect(activeTab()).toBe(tab)
})

it('finds only what can be chosen, also behind a page of groups', async () => {
  const { view, search, activeTab } = await open('?typeName=工业机器人')
  const results = () => view.findAll('.found button').map(result => result.text())
  expect(await search(' 车床 ', [tree[1]!, heavyLathes], [numericLathe, heavyLathes])).toEqual([
    'dicName=车床&size=20&current=1',
    'dicName=车床&size=20&current=2',
  ])
  expect(results()).toEqual(['数控车床'])

  await search('重型', [heavyLathes])
  expect(results()).toEqual([])
  expect(view.text()).toContain('没有找到相关设备类型')

  await view.get('input').setValue('')
  expect(activeTab()).toBe('车床')
})

it('hands the choice and its own query to the page that asked', async () => {
  const chooseDeviceType = vi.fn()
  const asked = await open('?deviceQuickAdd=1', { quicklyDeviceType: chooseDeviceType })
  await asked.tap('数控车床')
  const type = { id: 4, dicName: '数控车床', drawPath: 'lathe.png', deviceQuickAdd: '1' }
  expect(chooseDeviceType.mock.calls).toEqual([[type]])
  expect(asked.isOpen()).toBe(false)
})

it('gives way to a repair request when the lightweight home has opened it', async () => {
  const { tap } = await open()
  reLaunch(navigateHelper.quicklyHome)
  navigateTo(navigateHelper.quicklyDeviceType)
  await flushPromises()
  await tap('数控车床')
  expect(getPages().map(page => page.path)).toEqual([
    navigateHelper.quicklyHome,
    navigateHelper.quicklyNewRepair,
  ])
  expect(getPages()[1]!.query).toMatchObject({ id: '4', dicName: '数控车床', isDevice: 'true' })
})
