import { isNative } from './device'
import { toDataUrl } from './file'

/** What crosses to the phone at once. */
const pieceSize = 512 * 1024

let count = 0

const toBase64 = async (piece: Blob) => (await toDataUrl(piece)).replace(/^.*,/, '')

/**
 * Where native plugins find a file of the web view: a copy among those that the phone may clear away. In a browser it is
 * the file's own address, with a name at its end.
 */
export async function toLocalPath(file: Blob, extension: string) {
  const path = `${Date.now()}-${++count}${extension}`
  if (!isNative) return `${URL.createObjectURL(file)}#${path}`
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const place = { path, directory: Directory.Cache }
  await Filesystem.writeFile({ ...place, data: '' })
  for (let start = 0; start < file.size; start += pieceSize)
    await Filesystem.appendFile({ ...place, data: await toBase64(file.slice(start, start + pieceSize)) })
  const { uri } = await Filesystem.getUri(place)
  return uri.replace(/^file:\/\//, '')
}
