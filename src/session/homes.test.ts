/*
 * Checks when `checkPassword` may replace the open page, with fake timers and a focused field that
 * stands for somebody writing. The page on top tells whether it has acted yet.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { navigateHelper, pageTable, tabPages } from '@/router'
import { navigateTo, reLaunch, startPages, topPage } from '@/runtime'
import { useLoginStore } from '@/store/modules/loginStore'
import { checkPassword } from './homes'

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  useLoginStore().setLoginInfo({ userInfo: {}, accessToken: 'first' })
  startPages({ pages: pageTable, tabPages, guard: () => undefined })
  reLaunch(navigateHelper.home)
  navigateTo(navigateHelper.feedback)
  const field = document.body.appendChild(document.createElement('input'))
  field.focus()
  // Vitest runs a function returned from `beforeEach` after the test.
  return () => {
    field.remove()
    vi.useRealTimers()
  }
})

it('asks for a new password once the person writes no more', async () => {
  void checkPassword({ resetFlag: true })
  // The move has to fall between 1.5 and 2.5 seconds: not while the person may still be writing,
  // but soon after.
  await vi.advanceTimersByTimeAsync(1500)
  expect(topPage.value!.path).toBe(navigateHelper.feedback)
  await vi.advanceTimersByTimeAsync(1000)
  expect(topPage.value!.path).toBe(navigateHelper.changePassword)
})

it('leaves alone whoever has signed in meanwhile', async () => {
  void checkPassword({ resetFlag: true })
  // `checkPassword` has already read the token `first` and is waiting; afterwards it finds another
  // one and gives up.
  useLoginStore().setLoginInfo({ userInfo: {}, accessToken: 'second' })
  await vi.advanceTimersByTimeAsync(5000)
  expect(topPage.value!.path).toBe(navigateHelper.feedback)
})
