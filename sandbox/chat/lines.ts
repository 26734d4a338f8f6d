import type { Batch, Changes, WireMessage } from '@/vesk/browser/wire'

export type Kind = 'group' | 'members' | 'message' | 'setting' | 'read' | 'delivered' | 'online'

/** Which things have changed, in order. Their present state is sent, not the one at the time of the change. */
export type Log = [kind: Kind, id: string][]

interface Teller {
  /** Identifies this run of the sandbox. */
  world: string
  /** How the named things are now, for this person. */
  collect(userId: string, log: Log): Changes
  everything(userId: string): Changes
  /** Who is online, which clients don't store. */
  present(userId: string): Changes
  /** Somebody's first stream is open, or his last one has been closed for a while. */
  setOnline(userId: string, isOnline: boolean): void
}

/** So few that a slow phone can draw between two batches. */
const batchSize = 30
/** Who is further behind gets everything anew. */
const longestLog = 1500
const breath = 15_000

/** After an edit the sandbox is loaded again beside the former one, whose streams have to end. */
const sandboxes = globalThis as { chatLines?: Set<() => void> }
for (const close of sandboxes.chatLines ?? []) close()
const allLines = (sandboxes.chatLines = new Set())

/** Streams to each person's clients what happens to him. A client that reconnects goes on where it was cut off. */
export function createLines({ world, collect, everything, present, setOnline }: Teller) {
  const logs = new Map<string, Log>()
  /** The open streams by user id. Each function sends what is new, and the signal that it is given. */
  const lines = new Map<string, Set<(signal?: WireMessage) => void>>()
  const closers = new Set<() => void>()

  const logOf = (userId: string) => logs.get(userId) ?? logs.set(userId, []).get(userId)!
  const linesOf = (userId: string) => lines.get(userId) ?? lines.set(userId, new Set()).get(userId)!

  /** `spell` gets each line of the stream before it is sent. */
  function open(userId: string, from: { world: string; next: number }, spell: (line: string) => string) {
    const log = logOf(userId)
    const encoder = new TextEncoder()
    let next = from.world === world && from.next <= log.length ? from.next : -1
    let leave = () => {}

    function start(controller: ReadableStreamDefaultController<Uint8Array>) {
      const write = (line: string) => controller.enqueue(encoder.encode(`${line}\n`))
      const tell = (changes: Changes, isWhole?: boolean) => {
        const more = next < log.length
        const batch: Batch = { world, next, more, time: Date.now(), isWhole, ...changes }
        write(spell(JSON.stringify(batch)))
      }
      function tellNext(known?: Changes) {
        const entries = log.slice(next, next + batchSize)
        next += entries.length
        tell({ ...collect(userId, entries), ...known })
      }
      function send(signal?: WireMessage) {
        if (next < 0 || log.length - next > longestLog) {
          next = log.length
          tell(everything(userId), true)
        }
        while (next < log.length) tellNext()
        if (signal) tell({ signals: [signal] })
      }
      const timer = setInterval(() => write(''), breath)
      const close = () => {
        leave()
        controller.close()
      }
      leave = () => {
        clearInterval(timer)
        linesOf(userId).delete(send)
        for (const set of [closers, allLines]) set.delete(close)
        // Whoever reconnects within three seconds hasn't been offline for others.
        if (!linesOf(userId).size) setTimeout(() => linesOf(userId).size || setOnline(userId, false), 3000)
      }
      for (const set of [closers, allLines]) set.add(close)
      // Also without news: the first batch says that there are none.
      if (next >= 0) tellNext(present(userId))
      send()
      linesOf(userId).add(send)
      setOnline(userId, true)
    }
    return new ReadableStream<Uint8Array>({ start, cancel: () => leave() })
  }

  return {
    open,
    logOf,
    /** Everybody who has been there: who comes for the first time hears who is online. */
    people: () => [...lines.keys()],
    note(userIds: Iterable<string>, kind: Kind, id: string) {
      for (const userId of userIds) logOf(userId).push([kind, id])
    },
    /** Hands on what has been noted. */
    flush() {
      for (const set of lines.values()) for (const send of set) send()
    },
    signal(userId: string, message: WireMessage) {
      for (const send of linesOf(userId)) send(message)
    },
    closeAll() {
      for (const close of closers) close()
    },
  }
}
