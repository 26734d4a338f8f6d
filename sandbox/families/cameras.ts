/*
 * Serves the list of cameras and a player page that shows an animated drawing with a running clock
 * in place of footage. The list is built once at registration, three cameras for each warehouse
 * and one for the gate. A client first fetches the token and a camera code, then opens the player
 * with both, and the page is rendered only if they match.
 */
import { html, raw } from 'hono/html'
import * as api from '@/common/api'
import type { Backend } from '../backend'
import { htmlPage } from '../htmlPage'

const places = ['入口', '货架区', '收发货区']
const accessToken = 'at.sandbox'

/**
 * The forklift spans x 30 to 112 in the scene, so a shift of 230 takes it to 342 at most, inside
 * the 400 wide view box.
 */
const style = `
body { margin: 0; height: 100vh; overflow: hidden; background: #10161f; color: #fff }
svg { width: 100%; height: 100% }
p { position: fixed; top: 0; left: 0; right: 0; display: flex; justify-content: space-between; margin: 12px;
  font-variant-numeric: tabular-nums; text-shadow: 0 0 4px #000 }
.forklift { animation: drive 14s linear infinite alternate }
@keyframes drive { to { transform: translateX(230px) } }`

/**
 * Seven boxes stand 52 units apart from x = 20, so the last ends at 372. `depth` varies height and
 * lightness: at depth 3 the box with index 5 is 26 + 15 % 12 = 29 high.
 */
const shelf = (y: number, depth: number) =>
  Array.from(
    { length: 7 },
    (_, index) =>
      `<rect x="${20 + index * 52}" y="${y}" width="40" height="${26 + ((index * depth) % 12)}" fill="hsl(${210 + index * 9} 22% ${28 + depth * 4}%)"/>`,
  ).join('')

const scene = `<svg viewBox="0 0 400 300" preserveAspectRatio="xMidYMid slice"><rect width="400" height="300" fill="#27313d"/>
<path d="M0 210H400V300H0z" fill="#3b4552"/>${shelf(60, 1)}${shelf(112, 2)}${shelf(164, 3)}
<g class="forklift"><rect x="30" y="214" width="54" height="28" rx="4" fill="#e9a23b"/><path d="M84 190V246H112" stroke="#c9d2dc" stroke-width="4" fill="none"/>
<circle cx="42" cy="246" r="9" fill="#161c24"/><circle cx="74" cy="246" r="9" fill="#161c24"/></g></svg>`

/**
 * Runs in the browser. The first call fills the time at once instead of after a second.
 */
const clock = `const show = () => (document.querySelector('time').textContent = new Date().toLocaleString('sv'))
show()
setInterval(show, 1000)`

/** The cameras of the warehouses and of the gate, and the player of the service that films them. */
export function cameras({ app, world, serve }: Backend) {
  // A code joins the warehouse's id and the place counted from 1, so id 12 gives C121, C122 and
  // C123.
  const known: api.WarehouseCamera[] = [
    ...world.warehouses.flatMap(({ warehouseId, warehouseName }) =>
      places.map((cameraName, place) => ({
        cameraCode: `C${warehouseId}${place + 1}`,
        cameraName,
        warehouseName,
      })),
    ),
    { cameraCode: 'C0', cameraName: '园区大门' },
  ]

  serve(api.getVideoToken, () => ({ accessToken }))
  serve(api.getQueryCamerasAll, () => known)

  app.get('/camera-player/', context => {
    const { deviceSerial, accessToken: token } = context.req.query()
    const camera = known.find(({ cameraCode }) => cameraCode === deviceSerial)
    if (!camera || token !== accessToken) return context.text('无法播放', 403)
    // Scene and clock need `raw` because `html` escapes what is interpolated. The names stay
    // escaped, and the gate has no warehouse name, hence the fallback.
    return context.html(
      htmlPage(
        camera.cameraName,
        style,
        html`${raw(scene)}
          <p><span>${camera.warehouseName ?? ''} ${camera.cameraName}</span><time></time></p>
          <script>
            ${raw(clock)}
          </script>`,
      ),
    )
  })
}
