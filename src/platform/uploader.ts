import { toAddress } from './toAddress'

/** How long an upload may stand still. */
const timeout = 60_000

/** Bytes a millisecond that a slow network carries, for uploads that tell no progress. */
const slowest = 32

interface FormUpload {
  url: string
  /** Form fields, sent before the file. Without them the file itself is put there. */
  fields?: Record<string, string>
  file: File
  headers?: Record<string, string>
  /** Hears the sent share of the file, from 0 to 1. */
  onProgress?: (share: number) => void
  /** Stops the upload. */
  signal?: AbortSignal
}

/** Reads a file by its path on the phone, or by the `blob:` address that a browser gives a picked file. */
export async function readLocalFile(path: string) {
  return (await fetch(toAddress(path))).blob()
}

type RequestMethods = Pick<XMLHttpRequest, 'open' | 'setRequestHeader' | 'send' | 'abort'>

/**
 * The web view's own XMLHttpRequest. Capacitor's replacement passes a file to the phone as one Base64 text, too much for
 * a video, and reports no progress.
 */
const { CapacitorWebXMLHttpRequest: webMethods } = globalThis as {
  CapacitorWebXMLHttpRequest?: RequestMethods
}

function toForm(fields: Record<string, string>, file: File) {
  const form = new FormData()
  for (const [name, value] of Object.entries(fields)) form.append(name, value)
  form.append('file', file)
  return form
}

function post({ url, fields, file, headers = {}, onProgress, signal }: FormUpload, methods?: RequestMethods) {
  let timer: ReturnType<typeof setTimeout>
  return new Promise<number>((resolve, reject) => {
    signal?.throwIfAborted()
    // fetch() tells nothing about the progress of an upload.
    const request = new XMLHttpRequest()
    const { open, setRequestHeader, send, abort } = methods ?? request
    function stop(reason: unknown) {
      reject(reason as Error)
      abort.call(request)
    }
    // Capacitor's HTTP client would wait for ever.
    function limit(milliseconds: number) {
      clearTimeout(timer)
      timer = setTimeout(stop, milliseconds, new Error('The upload took too long'))
    }
    open.call(request, fields ? 'POST' : 'PUT', url, true)
    for (const [name, value] of Object.entries(headers)) setRequestHeader.call(request, name, value)
    request.upload.addEventListener('progress', ({ loaded, total }) => {
      limit(timeout)
      onProgress?.(loaded / total)
    })
    request.addEventListener('load', () => resolve(request.status))
    request.addEventListener('error', () => reject(new Error('The upload got no answer')))
    signal?.addEventListener('abort', () => stop(signal.reason))
    const isSilent = webMethods && !methods
    limit(isSilent ? timeout + file.size / slowest : timeout)
    send.call(request, fields ? toForm(fields, file) : file)
  }).finally(() => clearTimeout(timer))
}

/** Sends one file and answers the HTTP status; rejects when no answer comes. */
async function sendForm(upload: FormUpload) {
  if (!webMethods) return post(upload)
  let hasStarted = false
  const onProgress = (share: number) => {
    hasStarted = true
    upload.onProgress?.(share)
  }
  try {
    return await post({ ...upload, onProgress }, webMethods)
  } catch (error) {
    if (hasStarted || upload.signal?.aborted) throw error
    // A storage without CORS headers refuses web views, but not the phone's own HTTP client.
    return post(upload)
  }
}

/** More files at once would only slow each other down, and run out of time while the browser holds them back. */
let freeLines = 3
const waiting: (() => void)[] = []

/** Sends a form as soon as fewer than three others are being sent. */
export async function uploadForm(upload: FormUpload) {
  if (freeLines) freeLines--
  else await new Promise<void>(resolve => waiting.push(resolve))
  try {
    return await sendForm(upload)
  } finally {
    const next = waiting.shift()
    if (next) next()
    else freeLines++
  }
}
