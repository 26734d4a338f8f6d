import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import * as api from '@/common/api'
import * as service from '@/common/service'
import { startRecorder } from '@/platform/recorder'
import SoundRecording from './SoundRecording.vue'
import VoiceButton from './VoiceButton.vue'

vi.mock('@/platform/recorder', () => ({ startRecorder: vi.fn() }))
vi.mock('@/common/api', async original => ({
  ...(await original<typeof api>()),
  getVoiceToken: async () => '',
}))
vi.mock('@/common/service', async original => ({
  ...(await original<typeof service>()),
  recognizeVoiceToText: vi.fn(),
}))

it('writes down the note that is there, and none that has been deleted meanwhile', async () => {
  const recorder = { getLevel: () => 0, stop: async () => new Blob(['sound']), cancel: () => {} }
  vi.mocked(startRecorder).mockResolvedValue(recorder)
  const answers: ((text: string) => void)[] = []
  vi.mocked(service.recognizeVoiceToText).mockImplementation(
    () =>
      new Promise(resolve =>
        answers.push(result => resolve({ statusCode: 200, data: JSON.stringify({ result }) })),
      ),
  )
  const view = mount(VoiceButton)
  const speak = async () => {
    await view.get('.bar').trigger('click')
    await flushPromises()
    view.getComponent(SoundRecording).vm.$emit('confirm')
    await flushPromises()
  }
  await speak()
  await view.get('.remove').trigger('click')
  await speak()
  answers[0]!('主轴异响')
  await flushPromises()
  expect(view.emitted('getVoiceText')).toBeUndefined()
  expect(view.text()).toContain('正在识别文字')
  answers[1]!('油压过低')
  await flushPromises()
  expect(view.emitted('getVoiceText')).toEqual([['油压过低']])
  view.unmount()
})
