import { settings } from '@/settings'

interface StickerSet {
  name: string
  /** Stands for the set. */
  picture: string
  stickers: string[]
}

/** The deployment's stickers: a JSON list of sets, whose addresses may be relative to it. */
async function load(address: string) {
  const answer = await fetch(address)
  if (!answer.ok) throw new Error(`The stickers answered ${answer.status}`)
  const toAddress = (file: string) => new URL(file, answer.url || address).href
  return ((await answer.json()) as StickerSet[]).map(({ name, picture, stickers }) => ({
    name,
    picture: toAddress(picture),
    stickers: stickers.map(toAddress),
  }))
}

let sets: ReturnType<typeof load> | undefined

/** Without an address, or offline, there are only emoji. */
export async function loadStickers(): Promise<StickerSet[]> {
  if (!settings.stickerUrl) return []
  sets ??= load(settings.stickerUrl)
  try {
    return await sets
  } catch (error) {
    console.error(error)
    sets = undefined
    return []
  }
}
