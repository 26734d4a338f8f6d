import { expect, it } from 'vitest'
import { keepLessThan } from './keepLessThan'

const read = (html: string) => new DOMParser().parseFromString(keepLessThan(html), 'text/html').body

it.each([
  ['主轴振动 V<Vmax，请立即停机', '主轴振动 V<Vmax，请立即停机'],
  ['<p>若 i<b，停机；否则 <b>继续</b></p>', '若 i<b，停机；否则 继续'],
  ['a<b<Vmax', 'a<b<Vmax'],
  ['压力 p <b 时 停机', '压力 p <b 时 停机'],
  ['<Vmax<br/>>80°C', '<Vmax>80°C'],
  ['<p class="x">油温<o:p></o:p> < 60</p>', '油温 < 60'],
  ['V<Vmax 且 T>80 时<xml><w:View>停机</w:View></xml>', 'V<Vmax 且 T>80 时停机'],
  ['<oembed url="https://a/b.mp4">录像<my-mark/></oembed>：V<Vmax', '录像：V<Vmax'],
])('reads %s as it was meant', (html, text) => {
  expect(read(html).textContent).toBe(text)
})

it('leaves tags alone', () => {
  const html =
    '<table style="width:50%"><tbody><tr><td>1</td></tr></tbody></table><img src="https://a/b.png">'
  expect(keepLessThan(html)).toBe(html)
})
