import { shallowRef } from 'vue'
import { loadPart } from '@/runtime'

type Keywords = Record<string, string[]>

/** Each emoji with its name and what else it is known by. */
const list = shallowRef<Keywords>()
let loading: Promise<void> | undefined

function load() {
  loading ??= loadPart(() => import('emojilib')).then(
    ({ default: loaded }) => void (list.value = loaded),
    error => {
      console.error(error)
      // The next text tries again.
      loading = undefined
    },
  )
}

/** A time of the day has colons, too. */
const codes = /:(?!\d+:)\w+:/g

export function getEmojiObjectByCode(code: string) {
  const word = code.replaceAll(':', '')
  const emojis = Object.entries(list.value ?? {})
  const [emoji] =
    emojis.find(([, [name]]) => name === word) ?? emojis.find(([, words]) => words.includes(word)) ?? []
  return emoji
}

/** A text with its emoji codes, such as `:thumbs_up:`, as characters. The first code of all loads what they mean. */
export function parseEmoji(text: string) {
  if (!list.value && codes.test(text)) load()
  codes.lastIndex = 0
  return list.value ? text.replace(codes, code => getEmojiObjectByCode(code) ?? code) : text
}
