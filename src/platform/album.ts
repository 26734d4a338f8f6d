import { isNative, platform } from './device'

const albumName = 'Tamsel'

/** Android keeps the pictures of an app in albums of its own. */
async function openAndroidAlbum() {
  const { Media } = await import('@capacitor-community/media')
  const { path } = await Media.getAlbumsPath()
  // Refused when the album exists.
  await Media.createAlbum({ name: albumName }).catch(() => {})
  return `${path}/${albumName}`
}

/** Saves a picture, given as a "data:" address, into the phone's album; a browser downloads it. */
export async function savePicture(picture: string, fileName: string) {
  if (isNative) {
    const { Media } = await import('@capacitor-community/media')
    const albumIdentifier = platform === 'android' ? await openAndroidAlbum() : undefined
    await Media.savePhoto({ path: picture, albumIdentifier, fileName })
    return
  }
  const link = document.createElement('a')
  link.href = picture
  link.download = `${fileName}.png`
  link.click()
}
