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

/** The server says something every 15 seconds; a line that says nothing for so long is dead. */
const silence = 40_000
const answerTime = 20_000
const [firstPause, longestPause] = [300, 5000]

/** Why the server does not do what it was asked for. */
export class Refusal extends Error {
  constructor(readonly code: number) {
    super(`The chat server refuses: ${code}`)
  }
}

/** Asking again helps against a busy server, and a new token against an old one, but not against a bad question. */
function checkAnswer(status: number) {
  if (status >= 400 && status < 500 && ![401, 408, 429].includes(status))
    throw new Refusal(ErrorCode.kEcServerInvalidData)
  if (status !== 200) throw new Error(`The chat server answers ${status}`)
}

interface Listener {
  /** Where the client stands: what comes after it is to come. */
  position(): { world: string; next: number }
  receive(batch: Batch): void
  /** A browser has six lines for all its tabs: one that nobody sees leaves them to the others. */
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
 * The way to the chat server: one long answer brings what happens, and questions go beside it. A broken line is taken up
 * again by itself, at once when the phone has the net back or the app comes up.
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
      // It may be another one, in which the old line leads nowhere.
      this.#line.abort()
      this.look()
    }
    globalThis.addEventListener?.('online', onNet, { signal })
    globalThis.document?.addEventListener('visibilitychange', () => this.look(), { signal })
    queueMicrotask(() => void this.#stayConnected())
  }

  /** The page has come up or gone, or the phone has the net back: whoever waits for the next try waits no longer. */
  look() {
    // A phone that slept may have lost the line without a word.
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

  /** Asks until an answer comes, for the server knows a question by its key. Throws a `Refusal`. */
  async ask<N extends CallName>(name: N, sent: Sent<N>, { key = randomKey(), tries = Infinity } = {}) {
    const reply = await this.#insist(() => this.#post(name, { key, sent }), tries)
    if ('error' in reply) throw new Refusal(reply.error)
    this.listener.learn(reply.changes)
    return reply.given as Given<N>
  }

  /** Brings a file to the server, and answers where it lies. The same key always leads to the same place. */
  async upload(file: Blob, name: string, key: string, onProgress?: (share: number) => void) {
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
    })
    return this.mediaUrl(path)
  }
  mediaUrl = (path: string) => `${this.server}/media/${path.split('/').map(encodeURIComponent).join('/')}`

  /** Tries again until there is an answer; without a line it waits for one. */
  async #insist<T>(attempt: () => Promise<T>, tries = Infinity) {
    for (let count = 1; ; count++) {
      this.signal.throwIfAborted()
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
      // Who calls while a try is under way is heard after it.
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
        // Whatever has cut the line, it is taken up again.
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
          // Between hundreds of messages the screen may draw.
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
