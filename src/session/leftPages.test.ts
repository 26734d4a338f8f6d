/*
 * Follows unfinished pages through the end of a session: `expireSession` stores them as a draft of
 * their user, and `bringLeftPages` offers them again once he is back. One long test plays two
 * users in turn, because each step relies on what the one before has stored.
 */
import 'fake-indexeddb/auto'
import { flushPromises } from '@vue/test-utils'
import { createStore, get } from 'idb-keyval'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { loadDraft } from '@/platform/drafts'
import { storage } from '@/platform/storage'
import { navigateHelper, pageTable } from '@/router'
import { navigateTo, reLaunch, startPages, topPage } from '@/runtime'
import { keep } from '@/runtime/pageStack'
import { useLoginStore } from '@/store/modules/loginStore'
import { expireSession } from './end'
import { bringLeftPages } from './leftPages'

const scan = '/pages/admin/spare/stock-in/scan?stockId=7'

const store = createStore('drafts', 'drafts')
/**
 * Reads the entry directly, since its time of saving shows whether it has been written again.
 */
const readAge = async () => (await get<{ savedAt: number }>('1:pages', store))?.savedAt

/** Signs in, opens the page at `url`, and answers what it finds there. */
async function come(userId: number, url = scan) {
  reLaunch(navigateHelper.login)
  useLoginStore().setLoginInfo({ userInfo: { userId }, accessToken: String(userId) })
  // The watcher on the user id runs first, and only then is there an import to wait for.
  await nextTick()
  await vi.dynamicImportSettled()
  // What he had left is loaded before this.
  await loadDraft(`${userId}:pages`)
  navigateTo(url)
  return topPage.value!.kept
}

it('what was begun when a session ended waits for the same person, on the same page, once', async () => {
  setActivePinia(createPinia())
  startPages({ pages: pageTable, tabPages: [], guard: () => undefined })
  bringLeftPages()
  await come(1)
  keep(topPage.value!, 'findings', ['older'])
  // The same record is open twice, so two entries are stored, the later one first.
  navigateTo(scan)
  keep(topPage.value!, 'findings', ['A-7'])
  expireSession(40001)
  // The phone may close the app in this very moment.
  expect(storage.get('latestDrafts')).toHaveProperty('1:pages')
  await vi.waitFor(async () => expect(await loadDraft('1:pages')).toHaveLength(2))
  const age = await readAge()
  await expect.poll(() => topPage.value!.path).toBe(navigateHelper.login)

  expect(await come(2)).toBeUndefined()
  useLoginStore().clearLoginInfo()
  expect(await come(1, scan.replace('7', '8'))).toBeUndefined()
  await loadDraft('1:pages')
  // Loading alone must not save again, or the draft would never grow old.
  expect(await readAge()).toBe(age)
  navigateTo(scan)
  // Of the two entries the latest wins, `A-7` rather than `older`.
  expect(topPage.value!.kept).toEqual({ findings: ['A-7'] })
  await flushPromises()
  // Opening the record once uses up both entries, and the empty list drops the draft.
  await vi.waitFor(async () => expect(await loadDraft('1:pages')).toBeUndefined())
  navigateTo(scan)
  expect(topPage.value!.kept).toBeUndefined()
})
