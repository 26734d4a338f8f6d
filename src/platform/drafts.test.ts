import { IDBFactory, IDBKeyRange, IDBObjectStore } from 'fake-indexeddb'
import { beforeEach, expect, it, vi } from 'vitest'

vi.mock('./uploader', () => ({
  async readLocalFile(address: string) {
    if (address === 'blob:lost') throw new TypeError('Failed to fetch')
    // The storage refuses it, as a video that is larger than what is left.
    if (address === 'blob:large') return () => {}
    return 'photo'
  },
}))

beforeEach(() => {
  vi.stubGlobal('indexedDB', new IDBFactory())
  vi.stubGlobal('IDBKeyRange', IDBKeyRange)
})

async function startApp() {
  vi.resetModules()
  const { loadStorage, storage } = await import('./storage')
  await loadStorage()
  return { storage, ...(await import('./drafts')) }
}

it('brings back what was entered, without the photos and videos that were lost on the way', async () => {
  vi.spyOn(URL, 'createObjectURL').mockImplementation(file => `blob:new ${file as unknown as string}`)
  const { loadDraft, saveDraft } = await startApp()
  vi.spyOn(console, 'warn').mockReturnValue()
  const entered = (...urls: string[]) => [
    [31, { photos: urls.map(url => ({ url, name: '1.png' })), remark: '异响' }],
  ]
  saveDraft('patrol', [...entered('blob:large', 'blob:kept', 'blob:lost'), [32, { video: 'blob:lost' }]])
  const tellLoss = vi.fn<() => void>()
  expect(await loadDraft('patrol', tellLoss)).toEqual([...entered('blob:new photo'), [32, { video: '' }]])
  expect(tellLoss).toHaveBeenCalledOnce()
})

it('keeps the last letters also where the app is closed over them and opens with a session that has ended', async () => {
  const disk = indexedDB
  // The phone stops the app before anything has been written.
  vi.stubGlobal('indexedDB', { open: () => ({}) })
  const closing = await startApp()
  closing.saveDraft('7:repair', { remark: '异响' })
  closing.saveDraft('7:pages', ['A-7'])
  await Promise.resolve()

  vi.stubGlobal('indexedDB', disk)
  const { storage, loadDraft, saveDraft } = await startApp()
  storage.end('signOut')
  // Another form is opened and filled first.
  await loadDraft('7:feedback')
  saveDraft('7:feedback', { content: '好用' })
  expect(await loadDraft('7:repair')).toEqual({ remark: '异响' })
  expect(await loadDraft('7:pages')).toEqual(['A-7'])
})

it('forgets what was sent before it forgets that: otherwise it could be sent twice, unasked', async () => {
  const { dropDraft, saveDraft, sendings } = await startApp()
  saveDraft('7:repair', { remark: '异响' })
  await sendings.add('7:repair')
  const forget = vi.spyOn(IDBObjectStore.prototype, 'delete')
  dropDraft('7:repair')
  await sendings.remove('7:repair')
  expect(forget.mock.calls.map(([key]) => key)).toEqual(['7:repair', expect.anything(), '7:repair sending'])
})

it('knows also on a full phone what may have arrived: the text comes back there, too', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError')
  })
  const closing = await startApp()
  closing.saveDraft('7:repair', { remark: '异响' })
  await closing.sendings.add('7:repair')

  const { loadDraft, sendings } = await startApp()
  expect(await loadDraft('7:repair')).toEqual({ remark: '异响' })
  expect(await sendings.has('7:repair')).toBe(true)
  await sendings.remove('7:repair')
  expect(await sendings.has('7:repair')).toBe(false)
})
