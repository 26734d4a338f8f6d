import { readLocalFile } from '@/platform/uploader'
import type { Answer, ClientEvent, Failure } from '../client/ChatClient'
import type { OpenedClient } from '../client/client'
import { ConnectionStatus, ErrorCode, MessageStatus, PersistFlag, UserSettingScope } from '../codes'
import type { MessagePayload } from '../contents/MessageContent'
import { MessageConfig } from '../registry'
import { Connection, randomKey, Refusal } from './Connection'
import { type KeptMessage, Mirror, noUid } from './mirror'
import { openStore, unsentKey, unsetKey, type Store } from './store'
import { placeKey, type Batch, type CallName, type Changes, type Given, type Place, type Sent } from './wire'

/** Messages come in bursts, and each burst is written once. */
const savePause = 200

/** An own message that waits, as it outlives a reload. */
interface UnsentRow {
  message: KeptMessage
  file?: Blob
}

interface SendCallbacks {
  prepared: Answer<[number, number]>
  progress: Answer<[number, number]>
  success: Answer<[string, number]>
  fail: Failure
}

const isTransient = (flag: number) => flag === PersistFlag.No_Persist || flag === PersistFlag.Transparent

function flagOf({ type, messageContentType }: MessagePayload) {
  const flag = MessageConfig.getMessageContentPersitFlag((type ?? messageContentType)!)
  return flag < 0 ? PersistFlag.Persist : flag
}

/** A picked file's address in this page's memory may end in its name: `blob:…#photo.jpg`. */
const fileName = ({ localMediaPath = '', searchableContent }: MessagePayload) =>
  searchableContent || localMediaPath.split(/[#/]/).at(-1) || 'file'

/**
 * The chats of whoever is signed in in this browser. Each tab has a mirror and a connection of its own; the one that holds
 * the lock stores the mirror. Unsent messages are shared: the server takes each once, whichever tab sends it.
 */
export class BrowserChat {
  mirror: Mirror
  connection?: Connection
  /** The server's clock minus this one. */
  delta = 0
  #status: number = ConnectionStatus.ConnectionStatusUnconnected
  readonly #listeners: Parameters<OpenedClient['listen']>[0][] = []
  readonly #callbacks = new Map<string, SendCallbacks>()
  /** What waits, by key, as soon as it is stored. */
  readonly #rows = new Map<string, Promise<UnsentRow & { isStored: boolean }>>()
  /** Conversations whose messages are being sent, one after the other. */
  readonly #busy = new Set<string>()
  #isKeeper = false
  #isSaving = false

  /** `stored`: what was there when the page opened. */
  private constructor(
    readonly phoneId: string,
    readonly store: Store,
    private stored: Map<string, unknown>,
  ) {
    this.mirror = new Mirror('', phoneId)
    const keep = () => {
      this.#isKeeper = true
      this.mirror.touchAll()
      this.#save()
      this.connection?.look()
      return new Promise(() => {})
    }
    // Without locks all tabs store their mirrors, which are alike.
    if (globalThis.navigator?.locks) void navigator.locks.request('chat', keep)
    else void keep()
  }

  static async open(phoneId: string) {
    const store = openStore()
    return new BrowserChat(phoneId, store, await store.load())
  }

  listen(listener: Parameters<OpenedClient['listen']>[0]) {
    this.#listeners.push(listener)
  }

  /** A listener that throws must not end the connection. */
  raise(...args: ClientEvent) {
    for (const listener of this.#listeners) {
      try {
        listener({ args })
      } catch (error) {
        console.error(error)
      }
    }
  }

  get status() {
    return this.connection?.status ?? this.#status
  }

  // Who is signed in

  connect(server: string, userId: string, token: string) {
    const { connection, mirror } = this
    const isSame = mirror.userId === userId && connection?.token === token && connection.server === server
    if (isSame && connection.status !== ConnectionStatus.ConnectionStatusTokenIncorrect) return
    connection?.end()
    this.#busy.clear()
    if (mirror.userId !== userId) this.#begin(userId)
    this.connection = new Connection(server, token, {
      position: () => this.mirror,
      needsLine: () => this.#isKeeper || !globalThis.document?.hidden,
      receive: batch => this.#receive(batch),
      learn: changes => this.#learn(changes),
      tell: status => this.#tell(status),
    })
  }

  #begin(userId: string) {
    this.#forget()
    this.mirror = new Mirror(userId, this.phoneId)
    if (this.stored.get('owner') === userId) {
      this.mirror.load(this.stored)
      this.#adopt(this.stored)
    }
    this.stored = new Map()
    void this.store.own(userId)
  }

  disconnect() {
    const userId = this.mirror.userId || this.stored.get('owner')
    if (!userId) return
    this.connection?.end()
    this.connection = undefined
    this.#forget()
    this.mirror = new Mirror('', this.phoneId)
    this.stored = new Map()
    void this.store.leave(userId as string)
    this.#status = ConnectionStatus.ConnectionStatusLogout
    queueMicrotask(() => this.raise('onConnectionStatusChange', this.#status))
  }

  #forget() {
    for (const map of [this.#callbacks, this.#rows, this.#busy]) map.clear()
  }

  #tell(status: number) {
    this.raise('onConnectionStatusChange', status)
    if (status === ConnectionStatus.ConnectionStatusConnected) void this.#resume()
  }

  /** Connected again: sends what waits, also what was written in a tab that has been closed meanwhile. */
  async #resume() {
    const { mirror } = this
    const stored = await this.store.load({ onlyWaiting: true })
    if (mirror !== this.mirror) return
    if (stored.get('owner') === mirror.userId) this.#adopt(stored)
    this.#sendAll()
  }

  #sendAll() {
    for (const key of new Set(this.mirror.waiting().map(({ conversation }) => placeKey(conversation))))
      void this.#sendWaiting(key)
    void this.#pushSettings()
  }

  // What the server tells

  #receive(batch: Batch) {
    const { mirror } = this
    this.delta = batch.time - Date.now()
    const { events, sent } = batch.isWhole ? mirror.replaceBy(batch) : mirror.apply(batch, batch.more)
    Object.assign(mirror, { world: batch.world, next: batch.next })
    this.#announce(events, sent)
  }

  #learn(changes: Changes) {
    const { events, sent } = this.mirror.apply(changes)
    this.#announce(events, sent)
  }

  #announce(events: ClientEvent[], sent: KeptMessage[]) {
    this.#save()
    for (const message of sent) {
      const key = message.key!
      void this.store.put(this.mirror.userId, [[unsentKey + key, undefined]])
      this.#rows.delete(key)
      this.#callbacks.get(key)?.success([message.uid, message.time])
      this.#callbacks.delete(key)
      this.raise('onSendSuccess', JSON.stringify(this.mirror.record(message)))
    }
    for (const event of events) this.raise(...event)
  }

  #save() {
    if (!this.#isKeeper || this.#isSaving) return
    this.#isSaving = true
    setTimeout(async () => {
      this.#isSaving = false
      const { mirror } = this
      if (!mirror.userId) return
      const touched = [...mirror.touched]
      const isWritten = await this.store.put(mirror.userId, mirror.save())
      // What the disk had no room for comes with the next write.
      if (!isWritten) for (const key of touched) mirror.touched.add(key)
    }, savePause)
  }

  // Sending

  now = () => Date.now() + this.delta

  /** After a reload the stamps tell the order of what waits, and each batch sets the server's clock anew. */
  #stamp = () => Math.max(this.now(), ...this.mirror.waiting().map(({ time }) => time + 1))

  send(conversation: Place, content: MessagePayload, to: string[], callbacks: SendCallbacks) {
    const { mirror } = this
    const flag = flagOf(content)
    const message: KeptMessage = {
      id: 0,
      uid: noUid,
      time: this.#stamp(),
      sender: mirror.userId,
      conversation,
      content,
      flag,
      edition: 0,
      key: randomKey(),
      status: MessageStatus.Sending,
      to,
    }
    // A passing signal, as of somebody who types, is neither stored nor sent later.
    if (isTransient(flag)) {
      queueMicrotask(() => callbacks.prepared([0, message.time]))
      const success = () => callbacks.success([noUid, message.time])
      this.ask('send', { conversation, content, flag, to }, success, callbacks.fail, 1)
      return
    }
    mirror.add(Object.assign(message, { id: mirror.nextId() }))
    this.#callbacks.set(message.key!, callbacks)
    this.#rows.set(message.key!, this.#keep(message, mirror))
    queueMicrotask(() => {
      callbacks.prepared([message.id, message.time])
      void this.#sendWaiting(placeKey(conversation))
    })
  }

  async #keep(message: KeptMessage, mirror: Mirror) {
    const { localMediaPath, remoteMediaUrl } = message.content
    const row: UnsentRow = { message }
    if (localMediaPath && !remoteMediaUrl)
      row.file = await readLocalFile(localMediaPath).catch(() => undefined)
    // While the file was read, the message may have been deleted, or somebody else have signed in.
    const isThere = mirror.sentAs(message.key!) === message
    const isStored = isThere && (await this.store.put(message.sender, [[unsentKey + message.key, row]]))
    return { ...row, isStored }
  }

  /** Takes over what waits in the store. */
  #adopt(stored: Map<string, unknown>) {
    const { mirror } = this
    for (const [key, setting] of stored)
      if (key.startsWith(unsetKey) && !mirror.unset.has(key.slice(unsetKey.length)))
        mirror.unset.set(key.slice(unsetKey.length), setting as Sent<'set'>)
    const rows = [...stored].filter(([key]) => key.startsWith(unsentKey)).map(([, row]) => row as UnsentRow)
    for (const { message, file } of rows.toSorted(
      ({ message: one }, { message: other }) => one.time - other.time || one.id - other.id,
    )) {
      if (mirror.isHidden(message)) continue
      const known = mirror.sentAs(message.key!)
      if (known) {
        if (known.uid !== noUid) void this.store.put(mirror.userId, [[unsentKey + message.key, undefined]])
        continue
      }
      const content = { ...message.content }
      if (file) content.localMediaPath = `${URL.createObjectURL(file)}#${fileName(content)}`
      mirror.add({ ...message, content, id: mirror.nextId() })
      this.#rows.set(message.key!, Promise.resolve({ message, file, isStored: true }))
    }
  }

  async #sendWaiting(place: string) {
    const { connection, mirror } = this
    if (!connection || this.#busy.has(place)) return
    this.#busy.add(place)
    try {
      const sentElsewhere = new Set<KeptMessage>()
      const next = () =>
        mirror
          .list(place)
          .find(message => message.status === MessageStatus.Sending && !sentElsewhere.has(message))
      for (let message = next(); message; message = next())
        if (!(await this.#deliver(connection, message))) sentElsewhere.add(message)
    } catch (error) {
      // The person has signed out, or another connection goes on.
      if (!connection.signal.aborted) console.error(error)
    } finally {
      if (connection === this.connection) this.#busy.delete(place)
    }
  }

  /** Answers false for a message that another tab has sent or deleted: the server tells which. */
  async #deliver(connection: Connection, message: KeptMessage) {
    const key = message.key!
    const { file, isStored } = await this.#rows.get(key)!
    if (isStored && !(await this.store.has(unsentKey + key))) return false
    connection.signal.throwIfAborted()
    const isWanted = () => this.mirror.sentAs(key) === message
    const { conversation, flag, to = [] } = message
    try {
      const { localMediaPath, remoteMediaUrl } = message.content
      if (localMediaPath && !remoteMediaUrl) {
        if (!file) throw new Refusal(ErrorCode.kEcServerInvalidData)
        const { progress } = this.#callbacks.get(key) ?? {}
        const onProgress = (share: number) => progress?.([Math.round(share * file.size), file.size])
        const url = await connection.upload(file, fileName(message.content), key, onProgress, { isWanted })
        if (!isWanted()) return true
        message.content = { ...message.content, remoteMediaUrl: url }
        this.raise('onMediaUpload', JSON.stringify(this.mirror.record(message)), url)
      }
      await connection.ask('send', { conversation, content: message.content, flag, to }, { key, isWanted })
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      this.#fail(message, error.code, file)
    }
    return true
  }

  #fail(message: KeptMessage, code: number, file?: Blob) {
    const key = message.key!
    // It may have been deleted while it was on its way.
    if (this.mirror.sentAs(key) !== message) return
    this.mirror.move(message, { status: MessageStatus.SendFailure })
    void this.store.put(this.mirror.userId, [[unsentKey + key, { message, file } satisfies UnsentRow]])
    this.#callbacks.get(key)?.fail(code)
    this.#callbacks.delete(key)
    this.raise('onSendFail', JSON.stringify(this.mirror.record(message)), code)
  }

  delete(message: KeptMessage) {
    const { mirror } = this
    const { uid, key = '' } = message
    if (uid === noUid) {
      mirror.drop(message)
      this.#rows.delete(key)
      this.#callbacks.delete(key)
      void this.store.put(mirror.userId, [[unsentKey + key, undefined]])
    }
    // One that was on its way may have reached the server, and is known by its key.
    this.set(...mirror.phoneSetting('deleted', uid === noUid ? key : uid), '1')
  }

  // Settings

  /** Takes effect at once, and reaches the server as soon as there is a connection. */
  set(scope: number, key: string, value: string) {
    const { mirror } = this
    if (mirror.setting(scope, key) === value) return
    const [name, setting] = [`${scope} ${key}`, { scope, key, value }]
    mirror.unset.set(name, setting)
    if (scope === UserSettingScope.Conversation_Sync) mirror.hide()
    this.store.putAtOnce(mirror.userId, unsetKey + name, setting)
    void this.#pushSettings()
  }

  async #pushSettings() {
    const { connection, mirror } = this
    if (!connection || this.#busy.has(unsetKey)) return
    this.#busy.add(unsetKey)
    try {
      for (let [next] = mirror.unset; next; [next] = mirror.unset) {
        const [name, setting] = next
        await connection.ask('set', setting).catch((error: unknown) => {
          if (!(error instanceof Refusal)) throw error
        })
        // It may have been changed meanwhile.
        if (mirror.unset.get(name) !== setting) continue
        mirror.unset.delete(name)
        void this.store.put(mirror.userId, [[unsetKey + name, undefined]])
      }
    } catch (error) {
      if (!connection.signal.aborted) console.error(error)
    } finally {
      if (connection === this.connection) this.#busy.delete(unsetKey)
    }
  }

  // Questions

  /** Fails after some tries: somebody is waiting for the answer. */
  ask<N extends CallName>(name: N, sent: Sent<N>, success: Answer<Given<N>>, fail: Failure, tries = 3) {
    this.request(connection => connection.ask(name, sent, { tries }), success, fail)
  }

  request<T>(run: (connection: Connection) => Promise<T>, success: Answer<T>, fail: Failure) {
    if (!this.connection) return queueMicrotask(() => fail(ErrorCode.kEcServerTimeout))
    run(this.connection).then(success, (error: unknown) =>
      // A new connection aborts what was asked by the old one.
      fail(error instanceof Refusal ? error.code : ErrorCode.kEcServerTimeout),
    )
  }
}
