import { Capacitor } from '@capacitor/core'

/** How long an upload may stand still. */
const timeout = 60_000

export interface FormUpload {
  url: string
  /** Form fields, sent before the file. */
  fields: Record<string, string>
  file: File
  headers?: Record<string, string>
  /** Hears the sent share of the file, from 0 to 1. */
  onProgress?: (share: number) => void
}

/** Reads a file by its path on the phone, or by the `blob:` address that a browser gives a picked file. */
export async function readLocalFile(path: string) {
  return (await fetch(Capacitor.convertFileSrc(path))).blob()
}

/** Posts a multipart form with one file and answers the HTTP status; rejects when no answer comes. */
export function uploadForm({ url, fields, file, headers = {}, onProgress }: FormUpload) {
  return new Promise<number>((resolve, reject) => {
    const form = new FormData()
    for (const [name, value] of Object.entries(fields)) form.append(name, value)
    form.append('file', file)

    // fetch() tells nothing about the progress of an upload.
    const request = new XMLHttpRequest()
    request.open('POST', url)
    request.timeout = timeout
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
    const start = performance.now()
    request.upload.addEventListener('progress', ({ loaded, total }) => {
      request.timeout = performance.now() - start + timeout
      onProgress?.(loaded / total)
    })
    request.addEventListener('load', () => resolve(request.status))
    request.addEventListener('error', () => reject(new Error('The upload got no answer')))
    request.addEventListener('timeout', () => reject(new Error('The upload took too long')))
    request.send(form)
  })
}
