import { uploadForm } from '@/platform/uploader'
import { ConnectionStatus, ErrorCode } from '../codes'
import type { Batch, CallName, Changes, Given, Reply, Sent } from './wire'

const {
  ConnectionStatusConnected: connected,
  ConnectionStatusConnecting: connecting,
  ConnectionStatusReceiveing: receiving,
  ConnectionStatusTokenIncorrect: tokenIncorrect,
  ConnectionStatusUnconnected: unconnected,
} = ConnectionStatus

/** The server writes at least every 15 seconds: a stream that is silent for so long is dead. */
const silence = 40_000
const answerTime = 20_000
const [firstPause, longestPause] = [300, 5000]

/** Why the server does not do what it was asked for. */
export class Refusal extends Error {
  constructor(readonly code: number) {
    super(`The chat server refuses: ${code}`)
  }
}

/** A busy server may answer later, and a new token may be accepted, but a bad request stays one. */
function checkAnswer(status: number) {
  if (status >= 400 && status < 500 && ![401, 408, 429].includes(status))
    throw new Refusal(ErrorCode.kEcServerInvalidData)
  if (status !== 200) throw new Error(`The chat server answers ${status}`)
}

/** How long a request is repeated that gets no answer. */
interface Patience {
  tries?: number
  /** Asked before each attempt. */
  isWanted?: () => boolean
}

interface Listener {
  /** Where the client stands: what comes after it is to come. */
  position(): { world: string; next: number }
  receive(batch: Batch): void
  /** Browsers open six connections to a server for all tabs: a hidden one leaves them to the others. */
  needsLine(): boolean
  /** What a call has changed. */
  learn(changes: Changes): void
  tell(status: number): void
}

const pause = (time: number) =>
  new Promise<void>(resolve => void setTimeout(resolve, Math.min(time, longestPause)))

export const randomKey = () =>
  Array.from(crypto.getRandomValues(new Uint8Array(16)), byte => byte.toString(16).padStart(2, '0')).join('')

/**
 * The connection to the chat server: a response that never ends streams what happens, and calls are requests of their
 * own. It reconnects by itself, at once when the phone is online again or the app comes up.
 */
export class Connection {
  status: number = unconnected
  readonly #end = new AbortController()
  readonly signal = this.#end.signal
  #heardAt = 0
  #line = new AbortController()
  #pause = firstPause
  #wakeUp = () => {}
  #whenUp: (() => void)[] = []

  constructor(
    readonly server: string,
    readonly token: string,
    readonly listener: Listener,
  ) {
    const { signal } = this
    const onNet = () => {
      // It may be another network, in which the old connection is dead.
      this.#line.abort()
      this.look()
    }
    globalThis.addEventListener?.('online', onNet, { signal })
    globalThis.document?.addEventListener('visibilitychange', () => this.look(), { signal })
    queueMicrotask(() => void this.#stayConnected())
  }

  /** The page has come up or gone, or the phone is online again: the next attempt begins at once. */
  look() {
    // A phone that slept may have lost the connection without an event.
    if (!this.listener.needsLine() || Date.now() - this.#heardAt > silence / 2) this.#line.abort()
    this.#pause = firstPause
    this.#wakeUp()
  }

  end() {
    this.#end.abort()
    this.#line.abort()
    this.#wakeUp()
    for (const resolve of this.#whenUp.splice(0)) resolve()
  }

  /** Repeats the request until an answer comes: the server knows it by its key. Throws a `Refusal`. */
  async ask<N extends CallName>(
    name: N,
    sent: Sent<N>,
    { key = randomKey(), ...patience }: Patience & { key?: string } = {},
  ) {
    const reply = await this.#insist(() => this.#post(name, { key, sent }), patience)
    if ('error' in reply) throw new Refusal(reply.error)
    this.listener.learn(reply.changes)
    return reply.given as Given<N>
  }

  /** Brings a file to the server, and answers where it lies. The same key always leads to the same place. */
  async upload(
    file: Blob,
    name: string,
    key: string,
    onProgress?: (share: number) => void,
    patience?: Patience,
  ) {
    const path = `${key}/${name}`
    await this.#insist(async () => {
      const status = await uploadForm({
        url: `${this.server}/media`,
        fields: { key: path },
        file: new File([file], name, { type: file.type }),
        headers: this.#headers(),
        onProgress,
        signal: this.signal,
      })
      checkAnswer(status)
    }, patience)
    return this.mediaUrl(path)
  }
  mediaUrl = (path: string) => `${this.server}/media/${path.split('/').map(encodeURIComponent).join('/')}`

  /** Tries again until there is an answer; offline it waits for the connection. */
  async #insist<T>(attempt: () => Promise<T>, { tries = Infinity, isWanted = () => true }: Patience = {}) {
    for (let count = 1; ; count++) {
      this.signal.throwIfAborted()
      if (!isWanted()) throw new Refusal(ErrorCode.kEcServerNotExist)
      try {
        const answer = await attempt()
        this.signal.throwIfAborted()
        return answer
      } catch (error) {
        this.signal.throwIfAborted()
        if (error instanceof Refusal) throw error
      }
      if (count >= tries) throw new Refusal(ErrorCode.kEcServerTimeout)
      await pause(firstPause * count)
      if (tries === Infinity && this.status !== connected)
        await new Promise<void>(resolve => this.#whenUp.push(resolve))
    }
  }

  async #post(name: CallName, body: object) {
    const response = await fetch(`${this.server}/${name}`, {
      method: 'POST',
      headers: { ...this.#headers(), 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
      signal: AbortSignal.timeout(answerTime),
    })
    checkAnswer(response.status)
    return (await response.json()) as Reply
  }

  #headers = () => ({ Authorization: `Bearer ${this.token}` })

  #tell(status: number) {
    if (this.signal.aborted || status === this.status) return
    this.status = status
    this.listener.tell(status)
    if (status === connected) for (const resolve of this.#whenUp.splice(0)) resolve()
  }

  async #stayConnected() {
    while (!this.signal.aborted) {
      // A `look()` during an attempt takes effect after it.
      const woken = new Promise<void>(resolve => (this.#wakeUp = resolve))
      if (!this.listener.needsLine()) {
        await woken
        continue
      }
      this.#tell(connecting)
      try {
        const isAccepted = await this.#listen()
        if (!isAccepted) return this.#tell(tokenIncorrect)
      } catch {
        // Whatever has ended the stream, the next attempt follows.
      }
      if (this.status === connected) this.#pause = firstPause
      this.#tell(unconnected)
      await Promise.race([pause(this.#pause), woken])
      this.#pause *= 2
    }
  }

  /** Answers false where the server doesn't know the token. */
  async #listen() {
    this.#line = new AbortController()
    const { world, next } = this.listener.position()
    const query = new URLSearchParams({ world, after: String(next) })
    let timer = setTimeout(() => this.#line.abort(), answerTime)
    try {
      const response = await fetch(`${this.server}/changes?${query}`, {
        headers: this.#headers(),
        signal: this.#line.signal,
        cache: 'no-store',
      })
      if (response.status === 401) return false
      if (!response.ok) return true
      const reader = response.body!.getReader()
      const decoder = new TextDecoder()
      let text = ''
      for (;;) {
        const { done, value } = await reader.read()
        if (done || this.#line.signal.aborted) return true
        this.#heardAt = Date.now()
        clearTimeout(timer)
        timer = setTimeout(() => this.#line.abort(), silence)
        const lines = (text + decoder.decode(value, { stream: true })).split('\n')
        text = lines.pop()!
        for (const line of lines.filter(Boolean)) {
          const batch = JSON.parse(line) as Batch
          this.#take(batch)
          // Lets the browser render between two of many batches.
          if (batch.more && globalThis.document?.visibilityState === 'visible') await pause(0)
          if (this.#line.signal.aborted) return true
        }
      }
    } finally {
      clearTimeout(timer)
      this.#line.abort()
    }
  }

  #take(batch: Batch) {
    if (this.signal.aborted) return
    const isCatchingUp = this.status !== connected || Boolean(batch.isWhole)
    if (isCatchingUp && (batch.more || batch.isWhole)) this.#tell(receiving)
    this.listener.receive(batch)
    if (!batch.more) this.#tell(connected)
  }
}
