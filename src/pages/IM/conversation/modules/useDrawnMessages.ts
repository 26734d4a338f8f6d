import { computed, onBeforeUnmount, ref, shallowRef, watch } from 'vue'
import type { ShownMessage } from '@/chat/state'

/** So many messages of one line fill the screen between its bars. */
const screenful = Math.ceil((screen.height - 150) / 54)
/** Who stays at the end has no use for more above. */
const most = 60
/** So many more in each frame leave a slow phone time to scroll. */
const step = 2
/** So many are laid out, or left out, together: a browser can't watch thousands of rows one by one. */
const chunkSize = 16

interface Chunk {
  key: number
  messages: ShownMessage[]
}

const isSame = (one: Chunk, other: Chunk) =>
  one.messages.length === other.messages.length &&
  one.messages.every((message, index) => message === other.messages[index])

/**
 * Draws those messages of a long conversation that the reader is near: after five hundred at once the last twenty are
 * enough. `area` counts from its end, so nothing in view moves when more are drawn above.
 */
export function useDrawnMessages(
  messages: () => ShownMessage[],
  area: () => HTMLElement | null,
  loadOlder: () => void,
) {
  const lastOnes = (length: number) => ({ start: Math.max(0, length - screenful), end: length })
  const range = shallowRef(lastOnes(messages().length))
  /** From here the chunks are counted; it moves with the messages, so that each stays in its chunk. */
  let origin = 0
  const chunks = computed<Chunk[]>(before => {
    const { start, end } = range.value
    const found: Chunk[] = []
    for (const [offset, message] of messages().slice(start, end).entries()) {
      const key = Math.floor((start + offset - origin) / chunkSize)
      if (found.at(-1)?.key !== key) found.push({ key, messages: [] })
      found.at(-1)!.messages.push(message)
    }
    // A chunk that is the same isn't rendered again.
    const known = new Map(before?.map(chunk => [chunk.key, chunk]))
    return found.map(chunk => {
      const old = known.get(chunk.key)
      return old && isSame(old, chunk) ? old : chunk
    })
  })

  /** How far the reader is above the last message that is drawn. */
  const distance = ref(0)
  const isAtEnd = computed(() => distance.value < 40 && range.value.end === messages().length)

  /** The same messages stay, wherever they stand now. */
  function findAgain(now: ShownMessage[], before: ShownMessage[]) {
    const places = new Map(now.map(({ messageId }, index) => [messageId, index]))
    const { start, end } = range.value
    const found = before.slice(start, end).flatMap(({ messageId }) => places.get(messageId) ?? [])
    return found.length ? { start: found[0]!, end: found.at(-1)! + 1 } : lastOnes(now.length)
  }

  watch(messages, (now, before) => {
    const wasAtEnd = distance.value < 40 && range.value.end === before.length
    const { start, end } = findAgain(now, before)
    origin += start - range.value.start
    if (!wasAtEnd) range.value = { start, end }
    else range.value = now.length - start > most ? lastOnes(now.length) : { start, end: now.length }
    drawOn()
  })

  let frame = 0
  onBeforeUnmount(() => cancelAnimationFrame(frame))

  /** Draws more while the reader is less than a screen away from the edge of what is drawn. */
  function draw() {
    frame = 0
    const view = area()
    // A covered page has no height.
    if (!view?.clientHeight) return
    const { start, end } = range.value
    const { scrollHeight, clientHeight } = view
    if (end < messages().length && distance.value < clientHeight)
      range.value = { start, end: Math.min(end + step, messages().length) }
    else if (scrollHeight - distance.value > 2.5 * clientHeight) return
    else if (start) range.value = { start: Math.max(0, start - step), end }
    else return loadOlder()
    drawOn()
  }
  function drawOn() {
    frame ||= requestAnimationFrame(draw)
  }

  return {
    chunks,
    distance,
    isAtEnd,
    drawOn,
    onScroll() {
      distance.value = -area()!.scrollTop
      drawOn()
    },
    scrollToEnd() {
      if (!isAtEnd.value) range.value = lastOnes(messages().length)
      distance.value = 0
      area()?.scrollTo({ top: 0 })
    },
  }
}
