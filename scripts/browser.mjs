import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium } from '@playwright/test'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

/** The Chromium to test with: CHROMIUM_PATH, one on the PATH, or Playwright's own; undefined when there is none. */
export function findBrowser() {
  const installed = (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap(folder => names.map(name => join(folder, name)))
  return [process.env.CHROMIUM_PATH, ...installed, chromium.executablePath()].find(
    path => path && existsSync(path),
  )
}

/** Finds a browser or fetches one: Playwright's own, else Debian's package. */
export function requireBrowser() {
  if (findBrowser()) return findBrowser()
  console.log('No Chromium found, fetching one …')
  const run = (command, args) => spawnSync(command, args, { stdio: 'inherit' }).status === 0
  if (!run('npx', ['playwright', 'install', 'chromium'])) {
    const sudo = process.getuid?.() === 0 ? [] : ['sudo']
    for (const step of [
      ['update'],
      ['install', '-y', '--no-install-recommends', 'chromium', 'fonts-noto-cjk'],
    ]) {
      const [command, ...args] = [...sudo, 'apt-get', ...step]
      execFileSync(command, args, {
        stdio: 'inherit',
        env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
      })
    }
  }
  const browser = findBrowser()
  if (!browser) throw new Error('No Chromium could be installed. Set CHROMIUM_PATH to one.')
  return browser
}
