/*
 * Registers routes on the backend's app and answers them from two sources in this module.
 * Announcements live in a map made anew by each call of chatAppServer, so they last as long as
 * that backend and are keyed by group ID. Stickers come from a fixed table: the index route turns
 * its keys into file names, and the file route turns such a name back into a key and has draw
 * build the SVG on the spot.
 */
import type { Backend } from '../backend'

/** What the chat's own server can't do: the announcements of groups, favourites, and stickers. */
export function chatAppServer({ app }: Backend) {
  const announcements = new Map<string, string>()

  app.post('/get_group_announcement', async context => {
    const { groupId } = await context.req.json<{ groupId: string }>()
    const text = announcements.get(groupId)
    // An empty text is answered like a missing one: result is undefined, and JSON leaves it out.
    return context.json({ code: 0, result: text ? { text } : undefined })
  })
  app.post('/put_group_announcement', async context => {
    const { groupId, text } = await context.req.json<{ groupId: string; text: string }>()
    announcements.set(groupId, text)
    return context.json({ code: 0 })
  })

  // No screen shows them.
  app.post('/fav/add', context => context.json({ code: 0 }))

  app.get('/stickers/index.json', context => {
    const files = Object.keys(stickers).map(name => `${name}.svg`)
    return context.json([{ name: '车间', picture: files[0], stickers: files }])
  })
  app.get('/stickers/:file', context => {
    // A request for wait.svg looks up the key wait; a key without an entry ends in a 404.
    const sticker = stickers[context.req.param('file').replace('.svg', '')]
    if (!sticker) return context.notFound()
    return context.body(draw(...sticker), 200, { 'Content-Type': 'image/svg+xml;charset=UTF-8' })
  })
}

type Sticker = [text: string, color: string, mark: string]

const smile = 'M78 66v6M122 66v6M76 88q24 26 48 0'
const stickers: Record<string, Sticker> = {
  received: ['收到', '#3a6efc', smile],
  coming: ['马上到', '#f08a24', 'M62 92l22-26 18 14 34-30M116 50h20v20'],
  wait: ['稍等', '#8f6ae0', 'M100 46v32l20 12'],
  repaired: ['修好了', '#23a26d', 'M68 78l22 22 42-46'],
  thanks: ['辛苦了', '#e0527a', 'M100 104c-62-38-26-70 0-44 26-26 62 6 0 44z'],
  stop: ['先停机', '#d6302f', 'M100 46v38M100 100v2'],
  question: ['啥情况', '#2a8a9c', 'M82 62q0-18 18-18t18 17q0 12-18 20v6M100 102v2'],
  good: ['没问题', '#5b7a1f', smile],
}

const draw = (...[text, color, mark]: Sticker) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 200"><circle cx="100" cy="76" r="62" fill="${color}"/><path d="${mark}" fill="none" stroke="#fff" stroke-width="9" stroke-linecap="round" stroke-linejoin="round"/><text x="100" y="182" text-anchor="middle" font-family="sans-serif" font-size="44" font-weight="800" fill="${color}" stroke="#fff" stroke-width="8" paint-order="stroke">${text}</text></svg>`
