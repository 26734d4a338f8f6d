import { untilIdle } from '@/common/utils'
import { loadPart } from '@/runtime'

type Library = typeof import('pinyin-pro')

let library: Library | undefined

/** The readings of all characters are large: they are fetched when the app has nothing else to do, once. */
export async function loadPinyin(loaded: () => void) {
  if (library) return
  await untilIdle()
  library = await loadPart(() => import('pinyin-pro'))
  loaded()
}

/** Looking them up is slow, and thousands of names are sorted and searched again and again. */
const readings = new Map<string, { pinyin: string; letters: string }>()

const join = (parts: string[]) => parts.join('').trim().toLowerCase()

function read(text: string) {
  if (!library) return { pinyin: join([text]), letters: join([text]) }
  const known = readings.get(text)
  if (known) return known
  const syllables = library.pinyin(text, { toneType: 'none', type: 'array' })
  const reading = { pinyin: join(syllables), letters: join(syllables.map(([first = '']) => first)) }
  readings.set(text, reading)
  return reading
}

/** How a name is read, in letters; until the readings are there, the name itself. */
export const toPinyin = (text: string) => read(text).pinyin
export const toFirstLetters = (text: string) => read(text).letters
