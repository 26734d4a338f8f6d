/*
 * Composes SVG pictures as strings from small shapes, and hands them out by group and name through
 * `drawing`. Machines and inspection schematics are kept as bare fragments on a canvas of 400 by
 * 300 and get their frame, backdrop and shadow only on request; that lets the banners place the
 * same machines inside frames of their own. Portraits, certificates and brand emblems are computed
 * from the name instead of looked up. SVG paints in document order, so in each concatenation the
 * later shapes cover the earlier ones.
 */
import { spareDrawing } from './spareDrawings'
import { accent, box, disc, signal } from './svgShapes'

/* Pictures of the seeded records, drawn in the colours of the app. */

const light = '#eef3fd'
/**
 * The palette of the fragments: `body` fills large faces and `shade` mostly their bases and
 * recesses, which gives the flat shapes some depth.
 */
const body = '#d3dff5'
const shade = '#a9bde4'
const dark = '#3d5384'
const glass = '#7fa4f8'
/**
 * Together with `red` it marks readings and lamps, such as the good and the bad range on the gauge
 * of the `measuring` schematic.
 */
const green = '#37c489'
const red = '#f2545b'

/**
 * A closed, filled outline. The string follows a move command, so further pairs of numbers are
 * straight lines, and path commands such as `a` or `q` may be mixed in for curves.
 */
const shape = (points: string, fill: string) => `<path d="M${points}z" fill="${fill}"/>`
/**
 * An open stroke without a fill. The round caps reach half the width beyond both ends: the
 * forklift's mast from y 74 to 214 at width 10 covers 69 to 219.
 */
const line = (points: string, color: string, width: number) =>
  `<path d="M${points}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`

/** The control panel that most machines have. */
const panel = (x: number, y: number) =>
  box(x, y, 34, 62, dark, 5) +
  box(x + 5, y + 6, 24, 18, glass, 2) +
  disc(x + 11, y + 36, 4, signal) +
  disc(x + 23, y + 36, 4, light)

/**
 * Fragments without an `<svg>` around them, since both `device` and the banners wrap them. The
 * machines stand on a common floor at y 226, for instance 196 + 30 for the base of the lathe and
 * 204 + 22 for that of the robot; a new one should end there too, or it floats above its shadow or
 * sinks through it.
 */
const devices: Record<string, string> = {
  lathe:
    box(70, 110, 230, 110, body, 10) +
    box(70, 196, 230, 30, shade) +
    box(100, 126, 120, 62, dark, 6) +
    box(112, 142, 26, 30, shade) +
    disc(146, 157, 15, accent) +
    box(146, 152, 48, 10, light, 2) +
    shape('194 150 212 144 212 170 194 164', signal) +
    panel(250, 124),
  'machining-centre':
    box(90, 76, 200, 148, body, 10) +
    box(90, 202, 200, 24, shade) +
    box(108, 96, 116, 94, dark, 6) +
    box(148, 96, 36, 34, shade) +
    box(159, 130, 14, 16, accent, 2) +
    shape('162 146 170 146 166 160', light) +
    box(126, 170, 80, 12, glass, 2) +
    box(146, 160, 40, 10, signal, 2) +
    panel(240, 104),
  gantry:
    box(80, 204, 240, 22, shade) +
    box(104, 90, 26, 116, body) +
    box(270, 90, 26, 116, body) +
    box(92, 74, 216, 34, accent, 6) +
    box(180, 66, 44, 76, dark, 5) +
    box(194, 142, 16, 18, light, 2) +
    box(136, 184, 128, 20, glass) +
    box(168, 166, 68, 18, signal, 2),
  grinder:
    box(72, 160, 256, 62, body, 8) +
    box(72, 204, 256, 22, shade) +
    box(92, 146, 216, 16, glass, 3) +
    box(196, 74, 72, 74, dark, 8) +
    disc(186, 118, 30, light) +
    disc(186, 118, 20, shade) +
    disc(186, 118, 6, accent) +
    box(106, 130, 74, 16, signal, 2) +
    panel(280, 84),
  'laser-cutter':
    box(66, 150, 268, 74, body, 8) +
    box(82, 138, 236, 16, dark, 3) +
    box(66, 206, 268, 20, shade) +
    box(176, 76, 44, 66, accent, 6) +
    box(70, 92, 260, 14, shade) +
    line('198 142 198 150', signal, 4) +
    line('120 138 160 138', glass, 5) +
    disc(198, 152, 6, signal),
  press:
    box(96, 70, 210, 40, accent, 8) +
    box(96, 104, 30, 104, body) +
    box(276, 104, 30, 104, body) +
    box(186, 106, 30, 34, shade) +
    box(138, 138, 126, 20, dark, 3) +
    box(138, 184, 126, 12, glass, 2) +
    box(84, 200, 234, 26, shade, 6) +
    disc(291, 128, 5, signal),
  drill:
    box(110, 204, 190, 22, shade, 6) +
    box(130, 60, 30, 146, body, 6) +
    box(122, 84, 170, 30, accent, 8) +
    box(222, 70, 48, 74, dark, 6) +
    box(239, 144, 14, 26, light, 2) +
    shape('242 170 250 170 246 186', shade) +
    box(200, 188, 90, 18, glass, 3),
  robot:
    box(96, 204, 92, 22, dark, 6) +
    box(118, 172, 48, 36, shade, 6) +
    line('142 168 164 104', accent, 26) +
    line('164 104 248 92', accent, 20) +
    disc(142, 170, 19, light) +
    disc(164, 104, 16, light) +
    line('248 92 266 128', dark, 12) +
    shape('260 126 274 122 274 150', signal) +
    box(226, 172, 96, 14, glass, 3) +
    box(238, 186, 10, 40, shade, 2) +
    box(300, 186, 10, 40, shade, 2),
  crane:
    box(56, 66, 288, 28, signal, 4) +
    box(56, 94, 14, 132, shade, 2) +
    box(330, 94, 14, 132, shade, 2) +
    box(168, 56, 72, 30, dark, 6) +
    line('192 94 192 146', dark, 4) +
    line('216 94 216 146', dark, 4) +
    box(184, 144, 40, 20, accent, 5) +
    line('204 164 204 174 196 182', dark, 6) +
    box(152, 192, 104, 34, body, 4),
  forklift:
    line('284 74 284 214', dark, 10) +
    line('284 208 338 208', dark, 8) +
    box(296, 160, 44, 44, signal, 3) +
    box(124, 140, 152, 62, accent, 12) +
    line('150 140 162 84 236 84 252 140', dark, 8) +
    box(176, 122, 36, 20, shade, 5) +
    disc(158, 204, 22, dark) +
    disc(158, 204, 9, light) +
    disc(250, 206, 18, dark) +
    disc(250, 206, 7, light),
  compressor:
    box(78, 92, 134, 130, accent, 10) +
    [0, 1, 2, 3].map(row => box(94, 152 + row * 14, 102, 6, glass, 3)).join('') +
    box(94, 108, 50, 28, dark, 4) +
    disc(172, 122, 14, light) +
    line('172 122 180 114', signal, 4) +
    box(236, 86, 84, 132, body, 36) +
    box(250, 214, 12, 12, shade, 2) +
    box(294, 214, 12, 12, shade, 2) +
    line('212 116 236 116', shade, 8),
  cabinet:
    box(112, 62, 90, 164, body, 6) +
    box(206, 62, 90, 164, body, 6) +
    [112, 206]
      .map(
        x =>
          box(x + 14, 78, 62, 34, dark, 3) +
          disc(x + 24, 130, 5, signal) +
          disc(x + 42, 130, 5, accent) +
          disc(x + 60, 130, 5, green) +
          line(`${x + 20} 196 ${x + 70} 196`, shade, 5) +
          line(`${x + 20} 208 ${x + 70} 208`, shade, 5),
      )
      .join('') +
    shape('157 144 147 168 156 168 151 186 169 160 159 160 165 144', accent),
  'cooling-tower':
    shape('104 210 124 104 276 104 296 210', body) +
    box(92, 206, 216, 20, shade, 5) +
    box(140, 78, 120, 28, accent, 5) +
    line('164 70 236 70', dark, 8) +
    [128, 150, 172].map(y => line(`128 ${y} 272 ${y}`, glass, 6)).join('') +
    line('296 196 330 196 330 222', dark, 9),
  'measuring-machine':
    box(86, 184, 230, 42, shade, 5) +
    box(96, 170, 210, 16, dark, 3) +
    box(116, 84, 20, 88, body) +
    box(266, 84, 20, 88, body) +
    box(106, 70, 190, 24, light, 6) +
    box(188, 54, 28, 76, accent, 5) +
    line('202 130 202 146', dark, 4) +
    disc(202, 149, 5, red) +
    box(176, 156, 52, 14, signal, 2),
}

/** How an item is inspected. */
const schematics: Record<string, string> = {
  measuring:
    box(150, 196, 100, 34, shade, 6) +
    box(184, 176, 32, 30, dark, 4) +
    disc(200, 122, 74, dark) +
    disc(200, 122, 62, '#fff') +
    line('164 158a51 51 0 0 1 8-78', shade, 9) +
    line('176 77a51 51 0 0 1 48 0', green, 9) +
    line('228 80a51 51 0 0 1 8 78', red, 9) +
    line('200 122 213 84', dark, 6) +
    disc(200, 122, 9, accent),
  oiling:
    box(66, 206, 268, 22, shade, 4) +
    box(66, 196, 268, 10, glass, 2) +
    box(206, 94, 92, 72, accent, 12) +
    shape('216 96 232 70 272 70 288 96', dark) +
    line('298 112 318 118 316 148 298 154', dark, 9) +
    line('208 140 156 100 128 104', dark, 9) +
    shape('118 126q-15 22 0 30q15-8 0-30', signal) +
    shape('118 164q-12 17 0 24q12-7 0-24', signal) +
    line('86 192 150 192', signal, 6),
  cleaning:
    box(76, 150, 248, 78, body, 8) +
    [0, 1, 2, 3, 4].map(row => line(`96 ${164 + row * 12} 304 ${164 + row * 12}`, shade, 4)).join('') +
    line('262 66 214 128', dark, 16) +
    shape('188 112 236 148 214 176 160 138', accent) +
    line('170 146 160 160', signal, 7) +
    line('184 156 174 171', signal, 7) +
    line('198 166 188 181', signal, 7) +
    line('104 118 104 138', glass, 5) +
    line('94 128 114 128', glass, 5) +
    line('132 84 132 100', glass, 5) +
    line('124 92 140 92', glass, 5),
  operating:
    box(92, 74, 156, 152, body, 12) +
    disc(170, 150, 52, signal) +
    disc(170, 150, 36, red) +
    disc(170, 146, 27, '#f7838a') +
    box(118, 86, 104, 8, shade, 4) +
    line('184 156 250 184', '#f8d8bd', 24) +
    shape('238 166 300 182 306 222 246 214', '#f8d8bd') +
    shape('292 176 340 186 340 230 296 226', accent),
}

/**
 * Frames a fragment of `devices` or `schematics`. The shadow, an ellipse around y 230 that spans
 * 214 to 246, comes before the content, so the machine hides its upper part.
 */
const device = (content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 300"><rect width="400" height="300" fill="#f4f7fe"/><ellipse cx="200" cy="230" rx="160" ry="16" fill="#dfe7f7"/>${content}</svg>`

/** A portrait: one of a few faces, told apart by hair and work clothes. */
function person(index: number) {
  // Expects a whole number from 0 up. Clothes repeat after six and the headgear after two, and as
  // six is even, the two together give six different people: 7 looks like 1, in green with a
  // helmet.
  const clothes = [accent, green, signal, dark, '#5b8def', '#f07f5a'][index % 6]
  // Odd numbers wear a helmet, a dome from x 62 to 138 over a wider brim; even ones have hair,
  // whose outer arc runs back along a flatter curve to leave the face free. Both are wider than
  // the head, which spans 66 to 134.
  const helmet =
    index % 2
      ? `${shape('62 78a38 36 0 0 1 76 0', signal)}${box(54, 74, 92, 9, signal)}`
      : shape('64 84a36 40 0 0 1 72 0q-36-22-72 0', '#39414f')
  // From back to front: clothes, neck, head, and what is worn on it. In another order the head
  // would cover the hair, or the neck the chin.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 200"><rect width="200" height="200" fill="#e6eefd"/>${shape('36 200q4-62 64-62t64 62', clothes)}${box(88, 118, 24, 30, '#f2c9a8', 10)}${disc(100, 92, 34, '#f8d8bd')}${helmet}</svg>`
}

/**
 * `y` is the baseline, not the top. The content enters the markup as it stands, so callers must
 * pass characters without a meaning in XML; here they are fixed words or names reduced to Chinese
 * characters. Font names are in single quotes because the attribute uses double ones.
 */
const text = (x: number, y: number, size: number, content: string, weight = 400) =>
  `<text x="${x}" y="${y}" font-size="${size}" font-weight="${weight}" fill="#fff" font-family="'PingFang SC','Microsoft YaHei','Noto Sans CJK SC',sans-serif">${content}</text>`

/**
 * The picture is a bare fragment of 400 by 300. Scaled by .82 and moved by 360 and -8, it ends at
 * x 688 and y 238, just inside the 690 by 240 of the banner. The two discs are white with a low
 * opacity in the last two hex digits, so the gradient shines through. The words come last and stay
 * on top.
 */
const banner = (title: string, subtitle: string, from: string, to: string, picture: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 690 240"><defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient></defs><rect width="690" height="240" fill="url(#g)"/>${disc(600, 40, 150, '#ffffff1c')}${disc(470, 250, 110, '#ffffff14')}<g transform="translate(360 -8) scale(.82)">${picture}</g>${text(40, 108, 40, title, 600)}${text(40, 154, 22, subtitle)}</svg>`

/**
 * Built once when the module loads, so `devices` has to be defined above. `notice` is upright, 560
 * by 742, and therefore doesn't use `banner`; its machine keeps its full size and is moved by 80,
 * which centres the 400 wide canvas.
 */
const banners: Record<string, string> = {
  repair: banner('故障报修 快人一步', '认证工程师平均25分钟响应', '#3a6efc', '#6f9bff', devices.robot),
  inspection: banner(
    '点检巡检 一机掌握',
    '扫码即检，异常随手报修',
    '#1fa27a',
    '#57cfa6',
    devices['machining-centre'],
  ),
  spares: banner('备件采购 价格保护', '轴承、滤芯、密封件现货', '#f08a24', '#ffc165', devices.compressor),
  notice: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 560 742"><defs><linearGradient id="g" y2="1" x2="0"><stop stop-color="#3a6efc"/><stop offset="1" stop-color="#86a9ff"/></linearGradient></defs><rect width="560" height="742" fill="url(#g)"/>${disc(460, 90, 170, '#ffffff1c')}<g transform="translate(80 300)">${devices.gantry}</g>${text(64, 150, 60, '平台公告', 600)}${text(64, 210, 30, '点击查看详情')}</svg>`,
}

/** A certificate in the name of a trade. */
const certificate = (trade: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 400 300"><rect width="400" height="300" fill="#fdfaf2"/><rect x="14" y="14" width="372" height="272" rx="6" fill="none" stroke="#d9b36c" stroke-width="4"/><g fill="#5b4a2b" text-anchor="middle" font-family="'PingFang SC','Microsoft YaHei','Noto Sans CJK SC',sans-serif"><text x="200" y="92" font-size="38" font-weight="600">资格证书</text><text x="200" y="150" font-size="26">${trade}</text></g>${line('90 186 250 186', '#e3d3b0', 6)}${line('90 210 210 210', '#e3d3b0', 6)}${disc(314, 214, 32, '#e2574c')}${disc(314, 214, 22, '#f08a80')}</svg>`

/** An emblem with the first characters of a brand's name. */
function brand(name: string) {
  // The first character picks the colour, so a brand looks the same each time, and brands that
  // begin alike share a colour. For 中, code 20013, the remainder is 3, which gives '#7a5af8'.
  const color = [accent, '#1fa27a', '#f08a24', '#7a5af8', dark][name.charCodeAt(0) % 5]
  // Two characters at size 36 take about 72 units; starting at 24 they end near 96 and sit in the
  // middle of the 120.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 120"><rect width="120" height="120" fill="${color}"/>${text(24, 73, 36, name.slice(0, 2), 600)}</svg>`
}

/** The SVG text of a picture, if there is one of that name. */
export function drawing(group: string, name: string) {
  // Where the table has no such picture, the `&&` passes on undefined instead of an empty frame.
  if (group === 'devices') return devices[name] && device(devices[name])
  if (group === 'schematics') return schematics[name] && device(schematics[name])
  // Portraits have no table: the name is the number from which the face is worked out.
  if (group === 'people') return person(Number(name))
  if (group === 'spares') return spareDrawing(name)
  // Keeps the Chinese characters alone, so "电工证-2" becomes "电工证". This also drops characters such
  // as `<` and `&`, which would break the markup into which the name is put. The groups above have
  // returned by now, as their names are keys or numbers that this would empty.
  const characters = name.replace(/[^\p{Script=Han}]/gu, '')
  if (group === 'certificates') return certificate(characters)
  if (group === 'brands') return brand(characters)
  // An unknown group ends here with undefined, just like a banner that doesn't exist, so a caller
  // has one case to handle for a missing picture.
  return group === 'banners' ? banners[name] : undefined
}
