import { inject, onScopeDispose, reactive, shallowRef, watch, type InjectionKey, type Ref } from 'vue'
import * as api from '@/common/api'
import { toMedia, type Media } from '@/common/help'
import { storage } from '@/platform/storage'
import { pageKey, toast } from '@/runtime'
import { freeFile, isLocalFile, usePageFiles } from './pageFiles'
import { watchUploads } from './awaitUploads'

/** A picture or video that a form already holds; records of different features name its address differently. */
export interface GivenMedia {
  /** 0 picture, 1 video. */
  type?: number | string
  url?: string
  viewPath?: string
  archivePath?: string
  fileName?: string
  name?: string
}

/** A picture or video in object storage. */
export interface UploadEntry extends api.UploadedFile {
  /** 0 picture, 1 video. */
  type: 0 | 1
  url: string
  fileName: string
  success: true
}

/** A file that the person has just picked. */
export interface PickedMedia {
  type: 0 | 1
  /** Local address. */
  url: string
  name: string
  /** Why a video that is still being read can't be taken; nothing when it can. */
  fault?: Promise<string | undefined>
}

export interface MediaTile extends Omit<PickedMedia, 'fault'> {
  id: number
  state: 'done' | 'uploading' | 'reviewing' | 'failed'
  /** Whether the video can be taken is not known yet. */
  isReading: boolean
  /** The sent share of the file, from 0 to 1. */
  progress: number
  /** Missing while the file lies on the phone only. */
  entry?: UploadEntry
  stopUpload?: () => void
}

/** Where a form's draft keeps the files of a field that are not stored yet. */
export const unsentFilesKey: InjectionKey<Ref<readonly PickedMedia[] | undefined>> = Symbol('unsentFiles')

interface Options {
  /** Picked files go into object storage at once; otherwise the page sends them with its form. */
  upload: boolean
  /** The backend looks at uploaded pictures before the form gets them. */
  review?: boolean
  /** Hears what the field holds after every change that the person made. */
  onChange: (tiles: MediaTile[]) => void
}

let nextId = 1

/** The videos that are still being read, by address: a page may leave one and come back to it before that ends. */
const readings = new Map<string, Promise<string | undefined>>()

const createTile = (tile: Omit<PickedMedia, 'fault'> & Pick<MediaTile, 'state' | 'entry'>) =>
  reactive<MediaTile>({ ...tile, id: nextId++, progress: 0, isReading: readings.has(tile.url) })

function createGivenTile({ isVideo, ...given }: Media) {
  const { url, fileName, name = '' } = given as GivenMedia & { url: string }
  const type = isVideo ? 1 : 0
  // The page holds a file that it has not sent yet, and shows it again.
  if (isLocalFile(url)) return createTile({ type, url, name: fileName ?? name, state: 'done' })
  const entry: UploadEntry = {
    viewPath: url,
    archivePath: url,
    fileName: name,
    ...given,
    type,
    success: true,
  }
  return createTile({ type, url, name: entry.fileName, state: 'done', entry })
}

/** The pictures and videos of one field: picked, on their way, failed or stored. */
export function useMediaTiles({ upload, review = false, onChange }: Options) {
  const tiles = shallowRef<readonly MediaTile[]>([])
  const done = () => tiles.value.filter(({ state }) => state === 'done')
  const track = watchUploads(inject(pageKey, undefined)?.page, () =>
    tiles.value.some(({ state }) => state === 'failed'),
  )

  const keepWithPage = usePageFiles()
  let preset = ''

  /**
   * Shows what the form holds, in any form that `toMedia` reads; what is still on its way stays. A page may hand over the
   * same again and again: only what really differs comes in place of what the person has picked.
   */
  function show(given: unknown) {
    const media = toMedia(given)
    const addresses = media.map(({ url }) => url).join('\n')
    if (addresses === preset) return
    preset = addresses
    const shown = new Map(done().map(tile => [tile.entry?.url ?? tile.url, tile]))
    if (addresses === [...shown.keys()].join('\n')) return
    tiles.value = [
      ...media.map(one => shown.get(one.url) ?? createGivenTile(one)),
      ...tiles.value.filter(({ state }) => state !== 'done'),
    ]
    done().forEach(hold)
  }

  function hold(tile: MediaTile) {
    keepWithPage(tile.url)
    if (tile.isReading) track(read(tile))
  }

  function drop(dropped: readonly MediaTile[]) {
    tiles.value = tiles.value.filter(tile => !dropped.includes(tile))
    for (const { url, stopUpload } of dropped) {
      stopUpload?.()
      readings.delete(url)
      freeFile(url)
    }
  }
  const unsent = inject(unsentFilesKey, undefined)
  onScopeDispose(() => {
    // A page still needs the files that it sends by itself.
    if (!upload) return
    drop(tiles.value)
    // Nobody is to meet them again in a field that has gone. One that goes with its form has been kept by now.
    if (unsent) unsent.value = undefined
  })

  /** Takes a video out again that turns out to be of no use; false when it has done so. */
  async function read(tile: MediaTile) {
    const fault = await readings.get(tile.url)
    // The page may show another item meanwhile; this one hears of it when it is shown again.
    if (fault && !tiles.value.includes(tile)) return true
    readings.delete(tile.url)
    tile.isReading = false
    if (!fault) return true
    toast(fault)
    remove(tile)
    return false
  }

  async function send(tile: MediaTile) {
    const { type, url, name } = tile
    const controller = new AbortController()
    tile.stopUpload = () => controller.abort()
    tile.progress = 0
    try {
      const [stored] = await api.uploadFile(
        { fileList: [{ url, name }] },
        {},
        share => (tile.progress = share),
        controller.signal,
      )
      tile.entry = { ...stored!, type, url: stored!.viewPath, fileName: name, success: true }
    } catch {
      tile.state = 'failed'
    }
  }

  async function reviewPictures(pictures: MediaTile[]) {
    if (!pictures.length) return
    for (const tile of pictures) tile.state = 'reviewing'
    const resources = pictures.map(({ entry }) => entry!.url)
    try {
      const answer = await api.postVerifyImage(
        { serviceType: 2, endpoint: 2, directCall: 1, resources },
        api.quiet,
      )
      const refused = pictures.filter((_, index) => index in (answer?.fails ?? {}))
      if (refused.length) toast('图片审核未通过')
      drop(refused)
    } catch {
      for (const tile of pictures) tile.state = 'failed'
    }
  }

  /** Uploads and reviews together what was picked together; a failure leaves the rest of the batch alone. */
  async function deliver(batch: MediaTile[]) {
    for (const tile of batch) tile.state = 'uploading'
    const isComplete = !(await Promise.all(batch.map(read))).includes(false)
    await Promise.all(batch.filter(tile => !tile.entry && tiles.value.includes(tile)).map(send))
    // The person may have removed some of them meanwhile, or left the page.
    const present = batch.filter(tile => tiles.value.includes(tile))
    const stored = present.filter(({ entry }) => entry)
    const failures = present.length - stored.length
    // Where the session has ended, its own message stands: the sign-in page comes up, and the files wait in the draft.
    if (failures && storage.get('accessToken')) toast(`${failures}个文件上传失败，点击可重试`)
    if (review) await reviewPictures(stored.filter(({ type }) => type === 0))
    const accepted = stored.filter(({ state }) => state !== 'failed')
    for (const tile of accepted) tile.state = 'done'
    if (accepted.length) onChange(done())
    return isComplete
  }

  function add(picked: readonly PickedMedia[]) {
    if (!picked.length) return
    for (const { url, fault } of picked) if (fault) readings.set(url, fault)
    const batch = picked.map(({ type, url, name }) =>
      createTile({ type, url, name, state: upload ? 'uploading' : 'done' }),
    )
    tiles.value = [...tiles.value, ...batch]
    if (upload) return track(deliver(batch))
    batch.forEach(hold)
    onChange(done())
  }

  /** Tries again whatever has failed. */
  const retry = () => track(deliver(tiles.value.filter(({ state }) => state === 'failed')))

  function remove(tile: MediaTile) {
    drop([tile])
    if (tile.state === 'done') onChange(done())
  }

  if (upload && unsent) {
    // What a restart of the app has interrupted goes on its way again.
    watch(
      unsent,
      (files = []) => add(files.filter(({ url }) => !tiles.value.some(tile => tile.url === url))),
      { immediate: true },
    )
    watch(
      () => tiles.value.filter(({ state }) => state !== 'done'),
      files =>
        (unsent.value = files.length ? files.map(({ type, url, name }) => ({ type, url, name })) : undefined),
    )
  }

  return { tiles, show, add, retry, remove }
}
