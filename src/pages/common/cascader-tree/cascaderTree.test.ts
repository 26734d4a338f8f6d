import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { feedback } from '@/runtime'
import { usePubValueTable } from '@/store/modules/pubValueTable'
import { openTestPage } from '@/common/testPage'
import cascaderTree from './index.vue'

enableAutoUnmount(afterEach)

const tree = [
  {
    id: 20,
    name: '机床',
    children: [
      { id: 21, name: '车床', children: [{ id: 211, name: '数控车床' }] },
      { id: 3, name: '磨床' },
    ],
  },
  { id: 'A', name: '检测设备' },
  { id: 40, name: '外协', user: 1, children: [{ id: 41, name: '外协车床' }] },
]

beforeEach(() => void startTestBackend({}))

async function open(query: string) {
  usePubValueTable().setTree('faultType', structuredClone(tree))
  const setCascaderData = vi.fn()
  const address = `/pages/common/cascader-tree/index?type=faultType&${query}`
  const picker = await openTestPage(cascaderTree, address, { cascaderTree: setCascaderData })
  return {
    ...picker,
    columns: () =>
      picker.view.findAll('.columns ul').map(column => column.findAll('li').map(row => row.text())),
    /** Taps the name of a node, not its mark. */
    enter: (name: string) =>
      picker.view
        .findAll('.node')
        .find(node => node.text() === name)!
        .trigger('click'),
    async answer() {
      await picker.tap('确认')
      return setCascaderData.mock.lastCall![0] as { ids: string; list: object[] }
    },
  }
}

it('opens the first branch and marks what has nothing below it', async () => {
  const { columns, enter, answer } = await open('')
  expect(columns()).toEqual([['机床', '检测设备', '外协'], ['车床', '磨床'], ['数控车床']])
  await enter('磨床')
  expect(columns()[2]).toEqual([])
  await enter('检测设备')
  expect(columns().slice(1)).toEqual([[], []])
  expect(await answer()).toMatchObject({ type: 'faultType', ids: 'A', list: [{ totalName: '检测设备' }] })
})

it('marks several nodes up to the limit and answers them by their ids', async () => {
  const { tap, answer } = await open('multiple=true&maxCheckNum=3&ids=21,A')
  await tap('磨床')
  await tap('机床')
  expect(feedback.toast!.text).toBe('最多可以选中3个')
  await tap('车床')
  await tap('机床')
  expect((await answer()).ids).toBe('3,20,A')
})

it('leaves the page below what it has, until the person takes it away', async () => {
  vi.useFakeTimers()
  const { tap, isOpen, answer } = await open('multiple=true&ids=99')
  await tap('确认')
  expect(feedback.toast!.text).toBe('请选择')
  expect(isOpen()).toBe(true)
  await tap('磨床')
  await tap('磨床')
  expect((await answer()).ids).toBe('')
  vi.useRealTimers()
})

it('fetches the kinds of fault again after a reload, and says so where it can not', async () => {
  startTestBackend({ '/refs/7': tree })
  const address = '/pages/common/cascader-tree/index?type=faultType'
  const lost = await openTestPage(cascaderTree, address)
  expect(lost.view.text()).toContain('暂无可选内容')
  expect(lost.view.text()).not.toContain('确认')
  lost.view.unmount()
  const { view } = await openTestPage(cascaderTree, `${address}&deviceTypeId=7`)
  expect(view.text()).toContain('磨床')
})

it('offers only the ends of the branches when asked to', async () => {
  const { view } = await open('isLeaf=true')
  expect(view.findAll('.mark').map(mark => mark.attributes('aria-label'))).toEqual([
    '检测设备',
    '磨床',
    '数控车床',
  ])
})

it('finds nodes of every level, but none below a user', async () => {
  const { view, tap, answer } = await open('')
  await view.get('input').setValue('车床')
  expect(view.findAll('.results li').map(row => row.text())).toEqual(['车床 机床', '数控车床 机床-车床'])
  await tap('数控车床')
  expect((await answer()).ids).toBe('211')
})
