import { Capacitor } from '@capacitor/core'

/** How long an upload may stand still. */
const timeout = 60_000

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
  return (await fetch(Capacitor.convertFileSrc(path))).blob()
}

type RequestMethods = Pick<XMLHttpRequest, 'open' | 'setRequestHeader' | 'send' | 'abort'>

/**
 * The web view's own way to send. What has taken its place inside the phone's app hands a file to the phone as one long
 * text, too much for a video, and tells no progress.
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
  return new Promise<number>((resolve, reject) => {
    if (signal?.aborted) throw signal.reason
    // fetch() tells nothing about the progress of an upload.
    const request = new XMLHttpRequest()
    const { open, setRequestHeader, send, abort } = methods ?? request
    open.call(request, fields ? 'POST' : 'PUT', url, true)
    request.timeout = timeout
    for (const [name, value] of Object.entries(headers)) setRequestHeader.call(request, name, value)
    const start = performance.now()
    request.upload.addEventListener('progress', ({ loaded, total }) => {
      request.timeout = performance.now() - start + timeout
      onProgress?.(loaded / total)
    })
    request.addEventListener('load', () => resolve(request.status))
    request.addEventListener('error', () => reject(new Error('The upload got no answer')))
    request.addEventListener('timeout', () => reject(new Error('The upload took too long')))
    signal?.addEventListener('abort', () => {
      abort.call(request)
      reject(signal.reason as Error)
    })
    send.call(request, fields ? toForm(fields, file) : file)
  })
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
    // The storage may refuse web views, but not the phone itself.
    return post(upload)
  }
}

/** More files at once would only slow each other down, and run out of time while the browser holds them back. */
let freeLines = 3
const waiting: (() => void)[] = []

/** Sends a form as soon as a line is free. */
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
