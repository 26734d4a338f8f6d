import { expect, it, onTestFinished, vi } from 'vitest'

it('leaves nothing of the sandbox in an app with a backend of its own', async () => {
  const read = async () => {
    vi.resetModules()
    return JSON.stringify((await import('./settings')).settings)
  }
  const fromSandbox = /:"[^"]*(sandbox|沙箱)/
  expect(await read()).toMatch(fromSandbox)
  onTestFinished(() => void vi.unstubAllEnvs())
  vi.stubEnv('VITE_BASE_URL', 'https://backend.example')
  expect(await read()).not.toMatch(fromSandbox)
})
