import { readFileSync } from 'node:fs'
import { defineConfig } from '@playwright/test'
import { findBrowser } from './scripts/browser.mjs'

const port = Number(process.env.E2E_PORT) || 5273
// The backend, and the journeys that know its records, tell the time of the phones.
const timezone = 'Asia/Shanghai'
process.env.TZ = timezone

// The production build, in a place of its own, so that the app of a running `npm start` stays as it is.
const build = `node_modules/.cache/e2e-${port}`
const app = `vite build --mode sandbox --bypass-lock --logLevel warn --emptyOutDir --outDir ${build}`
const server = `vite preview --mode sandbox --bypass-lock --outDir ${build}`

// A deployment's own settings in `.env` would lead the journeys to its real servers.
const settings = [...readFileSync('.env.example', 'utf8').matchAll(/^\w+(?==)/gm)].map(([name]) => [name, ''])

/** Journeys on a phone's screen against the sandbox; each one signs in for itself. */
export default defineConfig({
  testDir: 'e2e',
  outputDir: `test-results/${port}`,
  fullyParallel: true,
  workers: '75%',
  // On a busy computer a long journey takes minutes; what is not there fails at its own step.
  timeout: 600_000,
  expect: { timeout: 30_000 },
  forbidOnly: !!process.env.CI,
  retries: process.env.CI ? 1 : 0,
  reporter: process.env.CI ? 'line' : 'list',
  use: {
    actionTimeout: 30_000,
    baseURL: `http://127.0.0.1:${port}`,
    viewport: { width: 390, height: 844 },
    isMobile: true,
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId: timezone,
    geolocation: { longitude: 120.58, latitude: 31.3 },
    permissions: ['geolocation'],
    // A film of every journey would take a quarter of the time.
    trace: { mode: 'retain-on-failure', screenshots: false },
    screenshot: 'only-on-failure',
    launchOptions: {
      executablePath: findBrowser(),
      args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
    },
  },
  webServer: {
    command: `npx ${app} && npx ${server}`,
    env: { PORT: String(port), ...Object.fromEntries(settings) },
    port,
    timeout: 180_000,
  },
})
