import { readLocalFile } from './uploader'

/** Reads a file of the phone as a "data:" address. */
export async function fileToDataUrl(path: string) {
  const file = await readLocalFile(path)
  return new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.addEventListener('load', () => resolve(reader.result as string))
    reader.addEventListener('error', () => reject(reader.error))
    reader.readAsDataURL(file)
  })
}
