import { enableAutoUnmount, flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import * as api from '@/common/api'
import { getVideoDuration, pickMedia } from '@/platform/camera'
import { storage } from '@/platform/storage'
import { feedback, toast } from '@/runtime/feedback'
import ImageUploader from './ImageUploader.vue'
import OssUploader from './OssUploader.vue'
import { awaitUploads } from './awaitUploads'
import { unsentFilesKey, type PickedMedia } from './useMediaTiles'
import VideoUploader from './VideoUploader.vue'

vi.mock('@/platform/camera', async original => ({
  ...(await original<object>()),
  pickMedia: vi.fn(),
  compressPicture: async (file: File) => file,
  getVideoDuration: vi.fn(async () => 5),
}))
vi.mock('@/common/api', async original => ({
  ...(await original<typeof api>()),
  uploadFile: vi.fn(),
  postVerifyImage: vi.fn(),
}))

const upload = vi.mocked(api.uploadFile)
const review = vi.mocked(api.postVerifyImage)
const stored = (name: string) => ({
  viewPath: `https://files.test/${name}`,
  archivePath: `https://files.test/${name}`,
})
const nameIn = (params?: { fileList?: api.LocalFile[] }) => params!.fileList![0]!.name!

enableAutoUnmount(afterEach)
beforeEach(() => {
  upload.mockReset().mockImplementation(async params => [stored(nameIn(params))])
  review.mockReset().mockResolvedValue({})
})

/** Taps the last tile, chooses from the sheets that open, and picks these files. */
async function pick(view: VueWrapper, choices: number[], ...names: string[]) {
  vi.mocked(pickMedia).mockResolvedValue(
    names.map(name => new File(['x'], name, { type: name.endsWith('mp4') ? 'video/mp4' : 'image/jpeg' })),
  )
  await view.get('.add').trigger('click')
  for (const choice of choices) {
    feedback.sheets[0]!.answer(choice)
    await flushPromises()
  }
}

async function remove(view: VueWrapper, index: number) {
  await view.findAll('.remove')[index]!.trigger('click')
  feedback.modals[0]!.answer({ confirm: true, value: '' })
  await flushPromises()
}

const album = 1
const names = (view: VueWrapper, event = 'finished') =>
  view
    .emitted<[{ fileName?: string; name?: string }[]]>(event)
    ?.map(([files]) => files.map(file => file.fileName ?? file.name))

test('a failed upload and a refused picture leave the rest of their batch alone; a tap tries the failed one again', async () => {
  const view = mount(OssUploader, { props: { max: 5, chooseNum: 5, mediaType: 'image' } })
  upload.mockImplementation(async params => {
    if (nameIn(params) === 'b.jpg') throw new Error()
    return [stored(nameIn(params))]
  })
  review.mockResolvedValue({ fails: { 1: '' } })
  await pick(view, [album], 'a.jpg', 'b.jpg', 'c.jpg')

  expect(review.mock.lastCall![0].resources).toEqual([stored('a.jpg').viewPath, stored('c.jpg').viewPath])
  expect(names(view)).toEqual([['a.jpg']])
  expect(view.findAll('.tile')).toHaveLength(2)
  expect(await awaitUploads()).toBe(false)

  upload.mockResolvedValue([stored('b.jpg')])
  review.mockResolvedValue({})
  await view.get('.failed').trigger('click')
  await flushPromises()
  expect(review.mock.lastCall![0].resources).toEqual([stored('b.jpg').viewPath])
  expect(names(view)!.at(-1)).toEqual(['a.jpg', 'b.jpg'])
  expect(await awaitUploads()).toBe(true)
})

test('pictures whose review fails stay out of the form until it succeeds, and are not uploaded again', async () => {
  const view = mount(OssUploader, { props: { mediaType: 'image' } })
  review.mockRejectedValueOnce(new Error())
  await pick(view, [album], 'a.jpg')
  expect(view.emitted('finished')).toBeUndefined()

  await view.get('.failed').trigger('click')
  await flushPromises()
  expect(names(view)).toEqual([['a.jpg']])
  expect(upload).toHaveBeenCalledOnce()
})

test('a form waits for its uploads; a picture removed on its way never reaches it', async () => {
  const view = mount(OssUploader, { props: { max: 5, chooseNum: 5, mediaType: 'image' } })
  const waiting: (() => void)[] = []
  upload.mockImplementation(async params => {
    await new Promise<void>(resolve => waiting.push(resolve))
    return [stored(nameIn(params))]
  })
  await pick(view, [album], 'a.jpg')
  const settled = vi.fn()
  void awaitUploads().then(settled)
  await remove(view, 0)
  expect(settled).not.toHaveBeenCalled()

  waiting[0]!()
  await flushPromises()
  expect(settled).toHaveBeenCalledWith(true)
  expect(view.emitted('finished')).toBeUndefined()
})

test('removing a picture and leaving the page stop the uploads without a word', async () => {
  const view = mount(OssUploader, { props: { max: 5, chooseNum: 5, mediaType: 'image' } })
  const signals: AbortSignal[] = []
  upload.mockImplementation(
    (_params, _header, _onProgress, signal) =>
      new Promise((_, reject) => {
        signals.push(signal!)
        signal!.addEventListener('abort', reject)
      }),
  )
  await pick(view, [album], 'a.jpg', 'b.jpg')
  const toast = feedback.toast
  await remove(view, 0)
  expect(signals.map(({ aborted }) => aborted)).toEqual([true, false])

  view.unmount()
  await flushPromises()
  expect(signals[1]!.aborted).toBe(true)
  expect(feedback.toast).toEqual(toast)
})

test('a picture that could not be uploaded goes on its way again after a restart', async () => {
  const unsent = ref<readonly PickedMedia[]>()
  const global = { provide: { [unsentFilesKey as symbol]: unsent } }
  const before = mount(OssUploader, { props: { mediaType: 'image' }, global })
  upload.mockRejectedValueOnce(new Error())
  await pick(before, [album], 'a.jpg')
  const kept = unsent.value
  expect(kept).toEqual([{ type: 0, url: expect.stringMatching(/^blob:/), name: 'a.jpg' }])
  before.unmount()

  const after = mount(OssUploader, { props: { mediaType: 'image' }, global })
  // The draft is back a little later than the page.
  unsent.value = kept
  await flushPromises()
  expect(names(after)).toEqual([['a.jpg']])
  expect(unsent.value).toBeUndefined()
})

const picture = { type: 0, ...stored('old.jpg') }
const video = { type: 1, ...stored('old.mp4') }

test.each([
  ['a second video', [video], [1], '最多上传1段视频'],
  [
    'a fourth picture',
    [picture, picture, picture].map((file, id) => ({ ...file, url: `${id}` })),
    [0],
    '最多上传3张图片',
  ],
])('%s is refused', async (_, defaultFiles, choices, message) => {
  const view = mount(OssUploader, { props: { defaultFiles, max: 5, imageMax: 3, videoMax: 1, chooseNum: 3 } })
  vi.mocked(pickMedia).mockClear()
  await pick(view, choices, 'new.jpg')
  expect(feedback.toast?.text).toBe(message)
  expect(pickMedia).not.toHaveBeenCalled()
})

test('no more pictures are taken than there is room for, and a full list can only shrink', async () => {
  const view = mount(OssUploader, {
    props: { defaultFiles: [picture], max: 3, chooseNum: 9, mediaType: 'image' },
  })
  await pick(view, [album], 'a.jpg', 'b.jpg', 'c.jpg')
  expect(view.find('.add').exists()).toBe(false)

  await remove(view, 1)
  expect(view.emitted<[api.UploadedFile[]]>('finished')!.at(-1)![0]).toEqual([
    expect.objectContaining(picture),
    expect.objectContaining(stored('b.jpg')),
  ])
  expect(view.find('.add').exists()).toBe(true)

  await view.setProps({ disabled: true })
  expect(view.find('.add, .remove').exists()).toBe(false)
})

test('a picture field reports what the person changes, not what it is given', async () => {
  const view = mount(ImageUploader, { props: { defaultImage: [{ viewPath: '/old.jpg' }] } })
  await view.setProps({ defaultImage: [{ url: '/old.jpg' }, { url: '/other.jpg', name: 'other' }] })
  expect(view.emitted('chooseImage')).toBeUndefined()

  await pick(view, [album], 'new.jpg')
  await remove(view, 0)
  expect(names(view, 'chooseImage')).toEqual([
    ['', 'other', 'new.jpg'],
    ['other', 'new.jpg'],
  ])
  expect(upload).not.toHaveBeenCalled()
})

test('a picture that was picked stays when the page hands over the same preset anew', async () => {
  const preset = () => [{ url: '/old.jpg' }]
  const view = mount(ImageUploader, { props: { defaultImage: preset() } })
  await pick(view, [album], 'new.jpg')
  await view.setProps({ defaultImage: preset() })
  expect(view.findAll('.tile')).toHaveLength(2)
  await view.setProps({ defaultImage: [] })
  expect(view.findAll('.tile')).toHaveLength(0)
})

test('a picture field uploads where somebody listens for it', async () => {
  const onOnUploaded = vi.fn()
  const view = mount(ImageUploader, { props: { defaultImage: [{ url: '/old.jpg' }], onOnUploaded } })
  await pick(view, [album], 'new.jpg')
  expect(onOnUploaded).toHaveBeenLastCalledWith([
    expect.objectContaining({ viewPath: '/old.jpg' }),
    expect.objectContaining({ ...stored('new.jpg'), fileName: 'new.jpg' }),
  ])
})

test('a removed video leaves an empty path and room for another', async () => {
  const view = mount(VideoUploader)
  await pick(view, [], 'a.mp4')
  await flushPromises()
  expect(view.find('.add').exists()).toBe(false)

  await remove(view, 0)
  expect(view.emitted('chooseVideo')).toEqual([[expect.stringMatching(/^blob:/)], ['']])
  expect(view.find('.add').exists()).toBe(true)
})

test('a form waits for a video that is still being read, and stops where it turns out too long', async () => {
  const view = mount(VideoUploader)
  let answer!: (seconds: number) => void
  vi.mocked(getVideoDuration).mockReturnValueOnce(new Promise(resolve => (answer = resolve)))
  await pick(view, [], 'a.mp4')
  await flushPromises()
  const [path] = view.emitted<[string]>('chooseVideo')![0]!
  expect(view.text()).toContain('读取中')

  // The page shows another item, and comes back to this one.
  await view.setProps({ defaultSrc: path })
  await view.setProps({ defaultSrc: '' })
  expect(view.find('.tile').exists()).toBe(false)
  await view.setProps({ defaultSrc: path })

  const settled = awaitUploads()
  answer(60)
  expect(await settled).toBe(false)
  expect(feedback.toast?.text).toBe('视频最长10秒，请重新选择')
  expect(view.emitted('chooseVideo')!.at(-1)).toEqual([''])
  expect(view.find('.add').exists()).toBe(true)
})

test.each([
  { accessToken: 'x', said: '1个文件上传失败，点击可重试' },
  { accessToken: undefined, said: '登录已过期' },
])('speaks of a failed upload only while the session lasts: $accessToken', async ({ accessToken, said }) => {
  storage.set('accessToken', accessToken)
  const view = mount(OssUploader, { props: { mediaType: 'image' } })
  upload.mockRejectedValue(new Error())
  toast('登录已过期')
  await pick(view, [album], 'a.jpg')
  expect(feedback.toast?.text).toBe(said)
})

test('refuses an empty file, as a phone without room leaves it', async () => {
  const view = mount(OssUploader, { props: { max: 5, chooseNum: 5, mediaType: 'image' } })
  await pick(view, [], 'a.jpg')
  vi.mocked(pickMedia).mockResolvedValue([new File([], 'a.jpg', { type: 'image/jpeg' })])
  feedback.sheets[0]!.answer(album)
  await flushPromises()
  expect(view.find('.tile').exists()).toBe(false)
  expect(feedback.toast?.text).toContain('文件没有内容')
})
