import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { feedback } from '@/runtime/feedback'
import ScanDialog, { type ScanVerdict } from './ScanDialog.vue'

/** What lies before the camera. */
let inView: string | undefined

vi.mock('@/platform/scanner', async original => ({
  ...(await original<object>()),
  createCodeReader: async () => async () => inView,
}))

enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.useFakeTimers()
  inView = undefined
  const stream = Object.assign(new MediaStream(), { active: true, getVideoTracks: () => [] })
  stream.getTracks = () => [
    { stop: () => Object.assign(stream, { active: false }) } as unknown as MediaStreamTrack,
  ]
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia: async () => stream } })
  vi.stubGlobal('createImageBitmap', async () => ({ close() {} }))
  vi.spyOn(HTMLVideoElement.prototype, 'play').mockResolvedValue()
})
afterEach(() => void vi.useRealTimers())

async function open(check: (code: string) => ScanVerdict | Promise<ScanVerdict>) {
  const view = mount(ScanDialog, {
    props: { kind: 'bar', check },
    global: { stubs: { teleport: true, 'van-popup': { template: '<div><slot /></div>' } } },
  })
  await flushPromises()
  const hold = async (code: string | undefined, seconds: number) => {
    inView = code
    await vi.advanceTimersByTimeAsync(seconds * 1000)
  }
  return { view, hold }
}

test('a code counts once while it is held before the camera, and again when it comes back', async () => {
  const taken: string[] = []
  const { view, hold } = await open(code => {
    taken.push(code)
    return { accepted: taken.length < 3, text: `第${taken.length}件` }
  })
  await hold('A', 5)
  // A blurred moment is not a second piece.
  await hold(undefined, 0.4)
  await hold('A', 2)
  expect(taken).toEqual(['A'])
  await hold('B', 0.3)
  await hold(undefined, 2)
  await hold('A', 1)
  expect(taken).toEqual(['A', 'B', 'A'])
  expect(view.get('.refused').text()).toBe('第3件')
})

test('a check that takes long or fails neither counts the code twice nor ends the scanning', async () => {
  let refuse!: () => void
  const check = vi
    .fn<(code: string) => Promise<ScanVerdict>>()
    .mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)))
    .mockResolvedValue({ accepted: true, text: '轴承', isLast: true })
  const { view, hold } = await open(check)
  await hold('A', 20)
  refuse()
  await hold('A', 2)
  expect(check).toHaveBeenCalledOnce()
  expect(view.find('.refused').exists()).toBe(true)

  // The label that is typed in still lies before the camera.
  await view
    .findAll('button')
    .find(button => button.text() === '输入编码')!
    .trigger('click')
  feedback.modals[0]!.answer({ confirm: true, value: ' B ' })
  await hold('B', 1)
  expect(check.mock.calls).toEqual([['A'], ['B']])
  expect(view.emitted('done')).toBeUndefined()
  await hold('B', 1)
  expect(view.emitted('done')).toEqual([[]])
})
