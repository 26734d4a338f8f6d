import { inject, onScopeDispose, reactive, shallowRef } from 'vue'
import * as api from '@/common/api'
import { pageKey, toast } from '@/runtime'
import { watchUploads } from './settleUploads'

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
}

export interface MediaTile extends PickedMedia {
  id: number
  state: 'done' | 'uploading' | 'reviewing' | 'failed'
  /** The sent share of the file, from 0 to 1. */
  progress: number
  /** Missing while the file lies on the phone only. */
  entry?: UploadEntry
  stopUpload?: () => void
}

interface Options {
  /** Picked files go into object storage at once; otherwise the page sends them with its form. */
  upload: boolean
  /** The backend looks at uploaded pictures before the form gets them. */
  review?: boolean
  /** Hears what the field holds after every change that the person made. */
  onChange: (tiles: MediaTile[]) => void
}

let nextId = 1

const createTile = (tile: PickedMedia & Pick<MediaTile, 'state' | 'entry'>) =>
  reactive<MediaTile>({ ...tile, id: nextId++, progress: 0 })

const addressOf = ({ url, viewPath }: GivenMedia) => url || viewPath || ''

function createGivenTile(given: GivenMedia) {
  const url = addressOf(given)
  const type = Number(given.type) === 1 ? 1 : 0
  const name = given.fileName ?? given.name ?? ''
  // The page holds a file that it has not sent yet, and shows it again.
  if (url.startsWith('blob:')) return createTile({ type, url, name, state: 'done' })
  const entry: UploadEntry = {
    viewPath: url,
    archivePath: url,
    fileName: name,
    ...given,
    url,
    type,
    success: true,
  }
  return createTile({ type, url, name, state: 'done', entry })
}

/** The pictures and videos of one field: picked, on their way, failed or stored. */
export function useMediaTiles({ upload, review = false, onChange }: Options) {
  const tiles = shallowRef<readonly MediaTile[]>([])
  const done = () => tiles.value.filter(({ state }) => state === 'done')
  const track = watchUploads(inject(pageKey, undefined)?.page, () =>
    tiles.value.some(({ state }) => state === 'failed'),
  )

  /** Shows what the form holds; what is still on its way stays. */
  function show(given: readonly GivenMedia[]) {
    const shown = new Map(done().map(tile => [tile.entry?.url ?? tile.url, tile]))
    const addresses = given.map(addressOf)
    if (addresses.join('\n') === [...shown.keys()].join('\n')) return
    tiles.value = [
      ...given.map((media, index) => shown.get(addresses[index]!) ?? createGivenTile(media)),
      ...tiles.value.filter(({ state }) => state !== 'done'),
    ]
  }

  function drop(dropped: readonly MediaTile[]) {
    tiles.value = tiles.value.filter(tile => !dropped.includes(tile))
    // A page still needs the files that it sends by itself.
    if (!upload) return
    for (const { url, stopUpload } of dropped) {
      stopUpload?.()
      URL.revokeObjectURL(url)
    }
  }
  onScopeDispose(() => drop(tiles.value))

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
    await Promise.all(batch.filter(({ entry }) => !entry).map(send))
    // The person may have removed some of them meanwhile, or left the page.
    const present = batch.filter(tile => tiles.value.includes(tile))
    const stored = present.filter(({ entry }) => entry)
    const failures = present.length - stored.length
    if (failures) toast(`${failures}个文件上传失败，点击可重试`)
    if (review) await reviewPictures(stored.filter(({ type }) => type === 0))
    const accepted = stored.filter(({ state }) => state !== 'failed')
    for (const tile of accepted) tile.state = 'done'
    if (accepted.length) onChange(done())
  }

  function add(picked: readonly PickedMedia[]) {
    if (!picked.length) return
    const batch = picked.map(media => createTile({ ...media, state: upload ? 'uploading' : 'done' }))
    tiles.value = [...tiles.value, ...batch]
    if (upload) track(deliver(batch))
    else onChange(done())
  }

  /** Tries again whatever has failed. */
  const retry = () => track(deliver(tiles.value.filter(({ state }) => state === 'failed')))

  function remove(tile: MediaTile) {
    drop([tile])
    if (tile.state === 'done') onChange(done())
  }

  return { tiles, show, add, retry, remove }
}
