/* Runs beside the page, in the audio context of a recorder: hands it what the microphone hears. */
registerProcessor(
  'sound-collector',
  class extends AudioWorkletProcessor {
    process([[samples]]) {
      if (samples) {
        // The browser uses its own memory again for the next ones.
        const piece = samples.slice()
        this.port.postMessage(piece, [piece.buffer])
      }
      return true
    }
  },
)
