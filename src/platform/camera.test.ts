/*
 * Checks which file `compressPicture` returns when the JPEG is the larger one; image decoding and
 * canvas are replaced.
 */
import { expect, test, vi } from 'vitest'
import { compressPicture } from './camera'

test.each([
  ['is recoded when many screens can’t show it', 'image/heic', 'a.jpg'],
  ['is kept when every screen can show it', 'image/png', 'a.pic'],
])('a picture that gets no smaller as JPEG %s', async (_, type, name) => {
  // 18 bytes against the 5 of "small", so only the type decides: HEIC still becomes "a.jpg", PNG
  // keeps its file.
  const jpeg = new Blob(['larger than before'], { type: 'image/jpeg' })
  vi.stubGlobal('createImageBitmap', async () => ({ width: 4, height: 3, close() {} }))
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue({
    fillRect() {},
    drawImage() {},
  } as never)
  vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementation(done => done(jpeg))

  expect((await compressPicture(new File(['small'], 'a.pic', { type }), 80)).name).toBe(name)
})
