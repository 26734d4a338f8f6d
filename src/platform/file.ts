import { readLocalFile } from './uploader'

export const toDataUrl = (file: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.addEventListener('load', () => resolve(reader.result as string))
    reader.addEventListener('error', () => reject(reader.error))
    reader.readAsDataURL(file)
  })

/** Reads a file of the phone as a "data:" address. */
export const fileToDataUrl = async (path: string) => toDataUrl(await readLocalFile(path))
