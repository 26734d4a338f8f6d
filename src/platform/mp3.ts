import { createEncoder } from 'wasm-media-encoders'
import program from 'wasm-media-encoders/wasm/mp3?url'
import type { SoundFormat } from './recorder'

const sampleRate = 44_100

/** Enough for speech: a minute takes half a megabyte. */
const bitrate = 64

/** Speech as every phone can play it. */
export async function loadMp3(): Promise<SoundFormat> {
  const encoder = await createEncoder('audio/mpeg', await (await fetch(program)).arrayBuffer())
  return {
    sampleRate,
    async encode(samples) {
      encoder.configure({ sampleRate, channels: 1, bitrate })
      const pieces: BlobPart[] = []
      for (let start = 0; start < samples.length; start += sampleRate) {
        // The encoder uses its memory again for the next piece.
        pieces.push(encoder.encode([samples.subarray(start, start + sampleRate)]).slice())
        // Lets the page respond in between.
        await new Promise(resolve => setTimeout(resolve))
      }
      pieces.push(encoder.finalize().slice())
      return new Blob(pieces, { type: 'audio/mpeg' })
    },
  }
}
