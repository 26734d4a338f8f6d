import { IDBFactory, IDBKeyRange } from 'fake-indexeddb'
import { expect, it, vi } from 'vitest'

vi.mock('./uploader', () => ({
  async readLocalFile(address: string) {
    if (address === 'blob:lost') throw new TypeError('Failed to fetch')
    // The storage refuses it, as a video that is larger than what is left.
    if (address === 'blob:large') return () => {}
    return 'photo'
  },
}))

it('brings back what was entered, without the photos and videos that were lost on the way', async () => {
  vi.stubGlobal('indexedDB', new IDBFactory())
  vi.stubGlobal('IDBKeyRange', IDBKeyRange)
  vi.spyOn(URL, 'createObjectURL').mockImplementation(file => `blob:new ${file as unknown as string}`)
  const { loadDraft, saveDraft } = await import('./drafts')
  vi.spyOn(console, 'warn').mockReturnValue()
  const entered = (...urls: string[]) => [
    [31, { photos: urls.map(url => ({ url, name: '1.png' })), remark: '异响' }],
  ]
  saveDraft('patrol', [...entered('blob:large', 'blob:kept', 'blob:lost'), [32, { video: 'blob:lost' }]])
  expect(await loadDraft('patrol')).toEqual([...entered('blob:new photo'), [32, { video: '' }]])
})
