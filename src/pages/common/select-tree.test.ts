import { enableAutoUnmount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import selectTree from './select-tree.vue'

enableAutoUnmount(afterEach)

const types = [
  { id: 1, parentId: 0, dicName: '机床' },
  { id: 12, parentId: 1, dicName: '车床' },
]

it('answers a node of a flat list', async () => {
  startTestBackend({ '/sysBack/query/deviceType': types })
  const heard = vi.fn()
  const address = '/pages/common/select-tree?label=dicName&serverName=getAdminDeviceType'
  const { view, tap, isOpen } = await openTestPage(selectTree, address, { selectTree: heard })
  await view.get('.node').trigger('click')
  await tap('车床')
  await tap('确定')
  expect(heard.mock.lastCall![0]).toMatchObject({ id: 12, dicName: '车床' })
  expect(isOpen()).toBe(false)
})

it.each(['logout', 'constructor'])('asks the backend nothing for the name %s', async name => {
  const requests = startTestBackend({})
  const { view } = await openTestPage(selectTree, `/pages/common/select-tree?serverName=${name}`)
  expect(requests).toEqual([])
  expect(view.text()).toContain('暂无数据')
})
