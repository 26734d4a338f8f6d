import { enableAutoUnmount, flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { startTestBackend } from '@/common/testBackend'
import { openTestPage } from '@/common/testPage'
import { navigateHelper } from '@/router'
import { goBack, navigateTo, runHooks, topPage } from '@/runtime'
import DutyQuestion from './DutyQuestion.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 2, 4, 10) }))
afterEach(() => void vi.useRealTimers())

const open = () => openTestPage(DutyQuestion, navigateHelper.adminHome)

function comeBack(day: number) {
  vi.setSystemTime(new Date(2026, 2, day, 7))
  runHooks(topPage.value, 'show')
  return flushPromises()
}

it('asks once on each day, also in an app that stays open', async () => {
  const requests = startTestBackend({ '/update/workState': null })
  const { view, tap } = await open()
  const isAsking = () => view.getComponent({ name: 'van-popup' }).props('show')
  expect(view.text()).toContain('请确认你的工作状态')
  await tap('休息中')
  expect(requests.map(({ body }) => body)).toEqual([{ workState: 0 }])
  await comeBack(4)
  expect(isAsking()).toBe(false)

  await comeBack(5)
  expect(isAsking()).toBe(true)
  // What nobody has answered stays, and does for the next day.
  await comeBack(6)
  await tap('工作中')
  await comeBack(6)
  expect(isAsking()).toBe(false)
})

it('waits for whoever writes or has gone on', async () => {
  startTestBackend({})
  document.body.dispatchEvent(new Event('input'))
  const { view } = await open()
  navigateTo(navigateHelper.setting)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(view.text()).not.toContain('工作状态')
  goBack()
  await vi.advanceTimersByTimeAsync(3000)
  expect(view.text()).toContain('工作状态')
})
