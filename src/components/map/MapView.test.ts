import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import MapView, { type MapMarker, type Position } from './MapView.vue'

enableAutoUnmount(afterEach)

const center: Position = [119.94, 31.7]
const person = (key: string, more: Partial<MapMarker> = {}): MapMarker => ({
  key,
  position: center,
  label: key,
  tone: 'blue',
  ...more,
})

test('people who move stay the same markers; a tap tells where they are now', async () => {
  const view = mount(MapView, {
    props: { center, markers: [person('a'), person('<b>b</b>')] },
    attachTo: document.body,
  })
  const elements = () => view.findAll('.map-marker').map(({ element }) => element)
  const [first, second] = elements()
  expect(second!.textContent).toBe('<b>b</b>')

  const moved = person('<b>b</b>', { position: [119.95, 31.71], state: '忙' })
  const before = (second as HTMLElement).style.left
  await view.setProps({ markers: [moved, person('c')], chosen: 'c' })
  expect(elements()).toEqual([second, expect.anything()])
  expect(first!.isConnected).toBe(false)
  expect((second as HTMLElement).style.left).not.toBe(before)
  expect(view.get('.chosen').text()).toBe('c')

  await view.get('.map-marker span').trigger('click')
  expect(view.emitted('tapMarker')).toEqual([[moved]])
  expect(view.emitted('tap')).toBeUndefined()
})

test('who has looked closer stays there while somebody is on his way', async () => {
  const goal: Position = [119.945, 31.703]
  const on = (position: Position) => ({
    center: position,
    markers: [person('a', { position }), person('b', { position: goal })],
    line: [position, goal],
  })
  vi.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(390)
  vi.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(700)
  const view = mount(MapView, { props: on(center), attachTo: document.body })
  /** Of the two markers on the screen. */
  const distance = () => {
    const [one, other] = view.findAll<HTMLElement>('.map-marker').map(({ element }) => element.style)
    return parseFloat(other!.left) - parseFloat(one!.left)
  }
  const before = distance()
  await view.get('.map').trigger('dblclick')
  const closer = distance()
  expect(closer).toBeGreaterThan(1.5 * before)
  await view.setProps(on([119.9402, 31.7001]))
  expect(distance()).toBeGreaterThan(0.9 * closer)
})
