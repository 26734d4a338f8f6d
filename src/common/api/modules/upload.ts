import { readLocalFile, uploadForm } from '@/platform/uploader'
import { showLoading, toast } from '@/runtime/feedback'
import { TransportError } from '../http'
import { background, get } from '../operation'
import type { UploadedFile } from '../types'

/** What object storage wants to see before it takes a file. */
export interface UploadSignature {
  host: string
  /** Folder of the files uploaded under this signature. */
  dir: string
  policy: string
  accessId: string
  signature: string
}

export interface LocalFile {
  /** Path on the phone, or a `blob:` address. */
  url?: string
  name?: string
}

type UploadHeader = Record<string, string>

export const getSignature = get<UploadSignature>('/minio/minio/oss/getToken')

let lastNumber = 0

/** The time in milliseconds, moved on where needed: no two files get the same number. */
const nextFileNumber = () => (lastNumber = Math.max(Date.now(), lastNumber + 1))

const extensionOf = (text = '') => /\.(\w+)$/.exec(text.split(/[?#]/)[0])?.[1]

/** What has arrived, by its `blob:` address, which no other file ever gets: who sends once more needn't wait for it again. */
const arrived = new Map<string, UploadedFile>()

async function uploadOne(
  { host, dir, policy, accessId, signature }: UploadSignature,
  { url = '', name }: LocalFile,
  { 'Content-Type': knownType, ...headers }: UploadHeader,
  onProgress: (share: number) => void,
  signal?: AbortSignal,
): Promise<UploadedFile> {
  const known = arrived.get(url)
  if (known) return known
  const number = nextFileNumber()
  const content = await readLocalFile(url)
  const type = content.type || knownType || ''
  const extension = extensionOf(url) ?? extensionOf(name) ?? /\/(?:x-)?(\w+)/.exec(type)?.[1] ?? 'bin'
  const key = `${dir}/${number}.${extension}`
  const status = await uploadForm({
    url: host,
    fields: {
      Key: key,
      Policy: policy,
      OSSAccessKeyId: accessId,
      Success_Action_Status: '200',
      Signature: signature,
    },
    file: new File([content], name ?? `${number}.${extension}`, { type }),
    headers,
    onProgress,
    signal,
  })
  if (status !== 200) throw new Error(`Object storage refused the file: ${status}`)
  const address = `${host}/${key}`
  const stored = { viewPath: address, archivePath: address }
  if (url.startsWith('blob:')) arrived.set(url, stored)
  return stored
}

/**
 * Puts files into object storage, all at once, and answers where they lie, in the order of `fileList`; entries
 * without `url` are left out. A caller that draws the progress itself (the sent share and the file's place in
 * `fileList`) gets neither a spinner nor a message.
 */
export async function uploadFile(
  { fileList }: { fileList?: LocalFile[] } = {},
  header: UploadHeader = {},
  onProgress?: (share: number, index: number) => void,
  signal?: AbortSignal,
): Promise<UploadedFile[]> {
  if (!fileList) return Promise.reject()
  const signature = await getSignature({}, onProgress && background)
  const hideLoading = onProgress ? undefined : showLoading('正在上传...')
  try {
    return await Promise.all(
      fileList.flatMap((file, index) =>
        file.url ? [uploadOne(signature, file, header, share => onProgress?.(share, index), signal)] : [],
      ),
    )
  } catch (error) {
    if (!signal?.aborted) console.error(error)
    const failure = new TransportError('upload')
    if (!onProgress) toast(failure.message)
    throw failure
  } finally {
    hideLoading?.()
  }
}

/** Uploads a recording; an address that begins with "http" is one that is stored already. */
export async function uploadVoiceFile(path: string): Promise<UploadedFile[]> {
  if (!path) return []
  if (path.startsWith('http')) return [{ viewPath: path, archivePath: path }]
  return uploadFile({ fileList: [{ url: path }] }, { 'Content-Type': 'audio/wav' })
}
