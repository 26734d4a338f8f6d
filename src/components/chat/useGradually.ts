import { onScopeDispose, shallowRef, watch } from 'vue'

/** So many rows a slow phone draws in one frame without a stutter. */
const portion = 20

/** A list for the screen: of hundreds of new rows, which may come at once, it shows some more in each frame. */
export function useGradually<Row>(list: () => Row[], keyOf: (row: Row) => unknown) {
  const drawn = shallowRef(list())
  let frame = 0

  function draw() {
    cancelAnimationFrame(frame)
    const known = new Set(drawn.value.map(keyOf))
    let room = known.size ? portion : Infinity
    drawn.value = list().filter(row => known.has(keyOf(row)) || room-- > 0)
    if (room < 0) frame = requestAnimationFrame(draw)
  }
  watch(list, draw)
  onScopeDispose(() => cancelAnimationFrame(frame))
  return drawn
}
