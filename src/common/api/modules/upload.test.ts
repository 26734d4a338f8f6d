import { beforeEach, expect, test, vi } from 'vitest'
import { feedback } from '@/runtime/feedback'
import { TransportError } from '../http'
import { uploadFile, uploadVoiceFile } from './upload'

const host = 'https://files.example.com'
const signature = { host, dir: 'photos/7', policy: 'p', accessId: 'a', signature: 's' }

/** What `fetch` finds under each local address. */
const localFiles: Record<string, Blob> = {}
let storageStatus: number
let forms: FormData[]
/** Forms that have got no answer yet, and the most there have been. */
let open: number
let mostOpen: number

/** Object storage: answers each form on the next turn, the first one last. */
class StorageRequest extends EventTarget {
  status = storageStatus
  upload = new EventTarget()
  open() {}
  setRequestHeader() {}
  send(form: FormData) {
    const delay = forms.push(form) === 1 ? 5 : 0
    mostOpen = Math.max(mostOpen, ++open)
    setTimeout(() => {
      open--
      this.upload.dispatchEvent(new ProgressEvent('progress', { loaded: 1, total: 2 }))
      this.dispatchEvent(new Event('load'))
    }, delay)
  }
}

beforeEach(() => {
  forms = []
  open = mostOpen = 0
  storageStatus = 200
  vi.spyOn(Date, 'now').mockReturnValue(4_000_000_000_000)
  vi.stubGlobal('XMLHttpRequest', StorageRequest)
  vi.stubGlobal('fetch', async (url: string) =>
    url.includes('getToken')
      ? Response.json({ code: '000000', data: signature })
      : { blob: async () => localFiles[url] ?? new Blob(['content']) },
  )
})

const addresses = async (upload: ReturnType<typeof uploadFile>) => (await upload).map(file => file.viewPath)

test('files started in the same millisecond, also by another batch, never share a key', async () => {
  const fileList = [{ url: '/a.jpg' }, { url: '' }, { url: '/b.c.png' }]
  const [first, second] = await Promise.all([1, 2].map(() => addresses(uploadFile({ fileList }))))

  expect(first.map(address => address.split('.').at(-1))).toEqual(['jpg', 'png'])
  const all = new Set([...first, ...second])
  expect(all.size).toBe(4)
  expect(new Set(forms.map(form => `${host}/${form.get('Key')}`))).toEqual(all)
  expect(feedback.loadings).toEqual([])
})

test.each([
  ['the path on a phone', { url: 'file:///data/video.1.mp4', name: 'holiday' }, '', 'mp4'],
  ['the name of a picked file', { url: 'blob:https://app.example.com/0b-1', name: 'IMG.1.HEIC' }, '', 'HEIC'],
  ['the type of a recording', { url: 'blob:https://app.example.com/0b-2' }, 'audio/webm;codecs=opus', 'webm'],
])('the extension comes from %s', async (_, file, type, extension) => {
  localFiles[file.url] = new Blob(['content'], { type })
  const [address] = await addresses(uploadFile({ fileList: [file] }))
  expect(address).toMatch(new RegExp(`^${host}/photos/7/\\d+\\.${extension}$`))
})

test('a caller that draws the progress hears which file moved and gets no spinner', async () => {
  const heard: number[][] = []
  const upload = uploadFile({ fileList: [{ url: '' }, { url: '/a.jpg' }] }, {}, (...progress) => {
    heard.push(progress)
    expect(feedback.loadings).toEqual([])
  })
  await upload
  expect(heard).toEqual([[0.5, 1]])
})

test('many files go a few at a time, so that none runs out of time while it waits for the browser', async () => {
  const fileList = Array.from({ length: 9 }, (_, index) => ({ url: `/${index}.jpg` }))
  expect(await uploadFile({ fileList })).toHaveLength(9)
  expect(mostOpen).toBe(3)
})

test('a file that storage refuses fails the batch with a message', async () => {
  storageStatus = 403
  vi.spyOn(console, 'error').mockReturnValue()
  await expect(uploadFile({ fileList: [{ url: '/a.jpg' }] })).rejects.toThrow(TransportError)
  expect(feedback.toast?.text).toBe('上传失败')
  expect(feedback.loadings).toEqual([])
})

test('a recording is uploaded once', async () => {
  const stored = `${host}/voice.wav`
  expect(await uploadVoiceFile('')).toEqual([])
  expect(await uploadVoiceFile(stored)).toEqual([{ viewPath: stored, archivePath: stored }])
  expect(forms).toHaveLength(0)

  await uploadVoiceFile('/recording.wav')
  expect((forms[0].get('file') as File).type).toBe('audio/wav')
})
