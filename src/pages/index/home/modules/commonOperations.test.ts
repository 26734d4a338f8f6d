import { expect, it } from 'vitest'
import { refusal, startTestBackend } from '@/common/testBackend'
import { useAuthStore } from '@/store/modules/authStore'
import { useCommonOperations } from './commonOperations'

const grant = (...items: string[]) =>
  useAuthStore().setHomePermission(
    Object.fromEntries(items.map(boardItemCode => [boardItemCode, { boardItemCode }])),
  )

function open(config: unknown) {
  const requests = startTestBackend({ '/user/ext/config': config })
  const operations = useCommonOperations()
  return { requests, ...operations, names: () => operations.commonList.value.map(({ name }) => name) }
}

it('follows the stored order and what the company may use, whichever comes first', async () => {
  const { getList, names } = open('{"knowledge":1,"toDoTaskRepair":3,"toDoTaskCheck":2,"toDoList":0}')
  await getList()
  expect(names()).toEqual(['知识库'])
  grant('check', 'repair')
  expect(names()).toEqual(['知识库', '待点检', '内部维修'])
})

it.each([null, '', 'not JSON'])('stores the usual operations for a user who has %j', async config => {
  const { getList, names, requests } = open(config)
  grant('check', 'outRepair')
  await getList()
  expect(names()).toEqual(['待审批', '待点检', '外部维修'])
  const { extJson } = requests.at(-1)!.body as { extJson: string }
  expect(Object.keys(JSON.parse(extJson) as object)).toHaveLength(5)
})

it('leaves a user without operations who has removed them all', async () => {
  const { getList, names, requests } = open('{}')
  await getList()
  expect(names()).toEqual([])
  expect(requests).toHaveLength(1)
})

it('keeps what was saved while an older answer was on its way', async () => {
  const { getList, saveOrder, names } = open('{"toDoList":1}')
  const loading = getList()
  await saveOrder({ knowledge: 1 })
  await loading
  expect(names()).toEqual(['知识库'])
})

it('overwrites nothing when the choice could not be read', async () => {
  const { getList, requests } = open(refusal)
  await expect(getList()).rejects.toThrow('不可以')
  expect(requests).toHaveLength(1)
})
