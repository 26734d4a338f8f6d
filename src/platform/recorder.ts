import collector from './soundCollector.js?url&no-inline'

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

/**
 * Takes away the tones that are too high for a sample rate: they would come back as lower ones in the middle of the
 * voice.
 */
function createFilters(context: AudioContext, sampleRate: number) {
  const frequency = sampleRate * 0.44
  // Together, and measured in decibels, these two let everything below pass evenly.
  return [-5.33, 2.32].map(Q => new BiquadFilterNode(context, { type: 'lowpass', frequency, Q }))
}

/** Brings a sound to another sample rate. */
async function resample(samples: Float32Array<ArrayBuffer>, from: number, to: number) {
  const context = new OfflineAudioContext(1, Math.ceil((samples.length * to) / from), to)
  const sound = context.createBuffer(1, samples.length, from)
  sound.copyToChannel(samples, 0)
  const source = new AudioBufferSourceNode(context, { buffer: sound })
  source.connect(context.destination)
  source.start()
  return (await context.startRendering()).getChannelData(0)
}

function join(pieces: readonly Float32Array[]) {
  const whole = new Float32Array(pieces.reduce((length, piece) => length + piece.length, 0))
  let start = 0
  for (const piece of pieces) {
    whole.set(piece, start)
    start += piece.length
  }
  return whole
}

/**
 * Starts to record; rejects with `NotAllowedError` when the person or the phone refuses the microphone. The samples are
 * collected as they come: an iPhone can't always decode what its own `MediaRecorder` makes.
 */
export async function startRecorder(format = wav): Promise<Recorder> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true })
  const context = new AudioContext()
  const pieces: Float32Array[] = []
  /** How many of them the level has been told of. */
  let shown = 0

  /** An iPhone may hold sound back at first, and again during a call. */
  function goOn() {
    if (context.state !== 'closed') context.resume().catch(() => {})
  }

  function release() {
    for (const track of stream.getTracks()) track.stop()
    void context.close()
  }

  try {
    await context.audioWorklet.addModule(collector)
    const node = new AudioWorkletNode(context, 'sound-collector', {
      channelCount: 1,
      channelCountMode: 'explicit',
    })
    node.port.addEventListener('message', ({ data }: MessageEvent<Float32Array>) => pieces.push(data))
    node.port.start()
    // Only what leads to the speaker is sure to run; the collector itself stays silent.
    const line = [...createFilters(context, format.sampleRate), node, context.destination]
    line.reduce<AudioNode>((from, to) => from.connect(to), context.createMediaStreamSource(stream))
    context.addEventListener('statechange', goOn)
    goOn()
  } catch (error) {
    release()
    throw error
  }

  return {
    getLevel() {
      const latest = join(pieces.slice(Math.max(shown, pieces.length - 4)))
      shown = pieces.length
      const power = latest.reduce((sum, value) => sum + value * value, 0) / (latest.length || 1)
      return Math.min(1, Math.sqrt(power) * 4)
    },
    async stop() {
      release()
      return format.encode(await resample(join(pieces), context.sampleRate, format.sampleRate))
    },
    cancel: release,
  }
}
