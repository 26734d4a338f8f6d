import { Config } from '@/vesk/config'
import { type Conversation, ConversationType } from '@/vesk/conversation'
import { VeskManager } from '@/vesk/VeskManager'
import { getMemberIds } from './groupMembers'

/** The width of a group's picture, in which its members' pictures are laid out. */
const width = 64
/** Screens have several dots where the layout has one. */
const sharpness = 3
const mostMembers = 9
/** A picture that was made so short a time ago still shows the members. */
const freshFor = 10_000

const groupPortraitCache = new Map<string, { timestamp: number; uri?: string }>()

/** The width of a cell by the number of pictures. */
const cellWidth = (count: number) => (count > 4 ? 20 : count > 1 ? 30.5 : width)

/** The rows of a layout, by the number of pictures in each. */
const rowsOf: Record<number, number[]> = {
  1: [1],
  2: [2],
  3: [1, 2],
  4: [2, 2],
  5: [2, 3],
  6: [3, 3],
  7: [1, 3, 3],
  8: [2, 3, 3],
  9: [3, 3, 3],
}

/** Where so many cells begin that stand in a row, or so many rows; a dot lies between two. */
function startOf(cells: number, cell: number) {
  const start = (width - cells * cell - (cells - 1)) / 2
  return cells === 1 ? Math.floor(start) : start
}

/** The left and upper edge of each of so many cells. */
export function layCells(count: number, cell: number) {
  const rows = rowsOf[count] ?? []
  return rows.flatMap((cells, row) =>
    Array.from({ length: cells }, (_, column) => [
      startOf(cells, cell) + column * (cell + 1),
      startOf(rows.length, cell) + row * (cell + 1),
    ]),
  )
}

/** Fetched, since the phone's own client needs no leave to read it; an image also takes drawings. */
async function loadPicture(url: string) {
  const picture = new Image()
  picture.src = URL.createObjectURL(await (await fetch(url)).blob())
  await picture.decode().finally(() => URL.revokeObjectURL(picture.src))
  return picture
}

/** One picture of up to nine, as a "data:" address; nothing where none of them can be read. */
export async function mergeImages(urls: string[], { format = 'image/png', quality = 0.92 } = {}) {
  const sources = urls.filter(Boolean).slice(0, mostMembers)
  const loaded = await Promise.allSettled(sources.map(loadPicture))
  const pictures = loaded.flatMap(result => (result.status === 'fulfilled' ? result.value : []))
  const canvas = document.createElement('canvas')
  const context = canvas.getContext('2d')
  if (!pictures.length || !context) return
  canvas.width = canvas.height = width * sharpness
  context.scale(sharpness, sharpness)
  context.fillStyle = '#CCCCCC'
  context.fillRect(0, 0, width, width)
  const cell = cellWidth(sources.length)
  for (const [index, [x, y]] of layCells(pictures.length, cell).entries()) {
    const picture = pictures[index]!
    const scale = cell / Math.min(picture.width, picture.height)
    const [wide, high] = [picture.width * scale, picture.height * scale]
    context.save()
    context.beginPath()
    context.rect(x!, y!, cell, cell)
    context.clip()
    // Whole: what a part of a drawing shows depends on the canvas.
    context.drawImage(picture, x! + (cell - wide) / 2, y! + (cell - high) / 2, wide, high)
    context.restore()
  }
  return canvas.toDataURL(format, quality)
}

async function getGroupPortrait(groupId: string) {
  const { portrait } = VeskManager.getGroupInfo(groupId)
  if (portrait) return portrait
  const timestamp = Date.now()
  const known = groupPortraitCache.get(groupId)
  if (known && timestamp - known.timestamp <= freshFor) return known.uri
  const members = getMemberIds(groupId)
  if (!members.length) return Config.DEFAULT_PORTRAIT_URL
  const people = VeskManager.getUserInfos(members.slice(0, mostMembers))
  const uri = await mergeImages(people.map(person => person.portrait))
  groupPortraitCache.set(groupId, { timestamp, uri })
  return uri
}

/** The picture of a conversation; nothing for a channel, a room, or a group whose members' pictures can't be read. */
export async function getConversationPortrait({ type, target }: Conversation) {
  if (type === ConversationType.Single) return VeskManager.getUserInfo(target).portrait
  return type === ConversationType.Group ? getGroupPortrait(target) : undefined
}

/** What was made last, to show until the next one is ready. */
export const lastGroupPortrait = (groupId: string) => groupPortraitCache.get(groupId)?.uri ?? ''

export const forgetPortraits = () => groupPortraitCache.clear()
