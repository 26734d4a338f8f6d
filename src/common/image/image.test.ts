import { existsSync } from 'node:fs'
import { expect, it, vi } from 'vitest'

it.each([
  { width: 500, density: '@2x' },
  { width: 501, density: '@3x' },
])('has every picture for a screen of twice $width pixels', async ({ width, density }) => {
  vi.stubGlobal('screen', { width })
  vi.stubGlobal('devicePixelRatio', 2)
  vi.resetModules()
  const { imageHelper } = await import('.')

  expect(imageHelper.plusIcon).toBe(`/static/image/double/other/plus-circle${density}.png`)
  expect(Object.values(imageHelper).filter(path => !existsSync(`public${path}`))).toEqual([])
})
