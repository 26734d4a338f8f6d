import type { Backend } from '../backend'

/** A quiet map of nowhere: streets that meet from tile to tile, a park here and there, a river every few rows. */
function drawTile(x: number, y: number) {
  const hash = Math.abs((x * 73856093) ^ (y * 19349663))
  const block = (left: number, top: number, kind: number) =>
    `<rect x="${left}" y="${top}" width="100" height="100" rx="6" fill="${kind % 5 ? '#f7f8fa' : '#dcefd9'}"/>`
  const river = y % 5 ? '' : '<path d="M0 70Q128 110 256 70" stroke="#bcdcf5" stroke-width="26"/>'
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 256" width="256" height="256" fill="none">
<rect width="256" height="256" fill="#e9edf2"/>${block(14, 14, hash)}${block(142, 14, hash >> 3)}
${block(14, 142, hash >> 6)}${block(142, 142, hash >> 9)}${river}
<path d="M0 128H256M128 0V256" stroke="#fff" stroke-width="10"/><path d="M0 0H256M0 0V256" stroke="#ffe9b8" stroke-width="14"/></svg>`
}

/** The tiles of the map, while no provider is configured. */
export function tiles({ app }: Backend) {
  app.get('/tiles/:zoom/:x/:y{.+\\.svg}', context => {
    const [x, y] = [context.req.param('x'), context.req.param('y')].map(text => Number.parseInt(text, 10))
    return context.body(drawTile(x, y), 200, {
      'Content-Type': 'image/svg+xml',
      'Cache-Control': 'max-age=86400',
    })
  })
}
