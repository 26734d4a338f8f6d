/** What a recording becomes. */
export interface SoundFormat {
  sampleRate: number
  /** Makes a file of samples between −1 and 1. */
  encode: (samples: Float32Array) => Blob | Promise<Blob>
}

export interface Recorder {
  /** How loud it is at this moment, from 0 to 1. */
  getLevel: () => number
  /** Ends the recording and answers it as a file. */
  stop: () => Promise<Blob>
  cancel: () => void
}

/** What speech recognition is made for. */
const sampleRate = 16_000

/** 16-bit mono. */
function encodeWav(samples: Float32Array) {
  const headerSize = 44
  const view = new DataView(new ArrayBuffer(headerSize + samples.length * 2))
  const writeText = (offset: number, text: string) =>
    [...text].forEach((letter, index) => view.setUint8(offset + index, letter.charCodeAt(0)))
  writeText(0, 'RIFF')
  view.setUint32(4, view.byteLength - 8, true)
  writeText(8, 'WAVEfmt ')
  view.setUint32(16, 16, true)
  view.setUint16(20, 1, true)
  view.setUint16(22, 1, true)
  view.setUint32(24, sampleRate, true)
  view.setUint32(28, sampleRate * 2, true)
  view.setUint16(32, 2, true)
  view.setUint16(34, 16, true)
  writeText(36, 'data')
  view.setUint32(40, samples.length * 2, true)
  samples.forEach((sample, index) =>
    view.setInt16(headerSize + index * 2, Math.max(-1, Math.min(1, sample)) * 0x7fff, true),
  )
  return new Blob([view], { type: 'audio/wav' })
}

const wav: SoundFormat = { sampleRate, encode: encodeWav }

/** Starts to record; rejects with `NotAllowedError` when the person or the phone refuses the microphone. */
export async function startRecorder(format = wav): Promise<Recorder> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true })
  const context = new AudioContext()
  const analyser = context.createAnalyser()
  analyser.fftSize = 512
  context.createMediaStreamSource(stream).connect(analyser)
  const wave = new Float32Array(analyser.fftSize)

  const recorder = new MediaRecorder(stream)
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => pieces.push(data)
  // A phone call may end the recording before the person does.
  const ended = new Promise(resolve => (recorder.onstop = resolve))
  recorder.start()

  function release() {
    if (recorder.state !== 'inactive') recorder.stop()
    for (const track of stream.getTracks()) track.stop()
    void context.close()
  }

  return {
    getLevel() {
      analyser.getFloatTimeDomainData(wave)
      return Math.min(1, Math.sqrt(wave.reduce((sum, value) => sum + value * value, 0) / wave.length) * 4)
    },
    async stop() {
      release()
      await ended
      const recorded = await new Blob(pieces).arrayBuffer()
      // Decoding brings the sound to the sample rate of the context that decodes it.
      const sound = await new OfflineAudioContext(1, 1, format.sampleRate).decodeAudioData(recorded)
      return format.encode(sound.getChannelData(0))
    },
    cancel: release,
  }
}
