// `npm test`: types and lint, unit tests, then the journeys in a browser.
import { spawnSync } from 'node:child_process'
import { requireBrowser } from './browser.mjs'

const run = (command, ...args) => {
  const { status } = spawnSync(command, args, { stdio: 'inherit' })
  if (status !== 0) process.exit(status ?? 1)
}

run('npm', 'run', '--silent', 'check')
run('npx', 'vitest', 'run')
process.env.CHROMIUM_PATH = requireBrowser()
run('npx', 'playwright', 'test')
