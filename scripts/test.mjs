// `npm test`: types, lint and unit tests at once, then the journeys in a browser, on the production build.
import { spawn } from 'node:child_process'
import { requireBrowser } from './browser.mjs'

async function run(...commands) {
  const codes = await Promise.all(
    commands.map(([command, ...args]) => {
      const child = spawn(command, args, { stdio: 'inherit' })
      return new Promise(resolve => child.on('close', resolve))
    }),
  )
  if (codes.some(code => code !== 0)) process.exit(1)
}

await run(['npm', 'run', '--silent', 'check'], ['npx', 'vitest', 'run'])
process.env.CHROMIUM_PATH = requireBrowser()
await run(['npx', 'playwright', 'test'])
