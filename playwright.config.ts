import { defineConfig } from '@playwright/test'
import { findBrowser } from './scripts/browser.mjs'

const port = Number(process.env.E2E_PORT) || 5273

// A build of its own, so that the app of a running `npm start` stays as it is.
const build = `node_modules/.cache/e2e-${port}`
const app = `vite build --mode sandbox --bypass-lock --logLevel warn --emptyOutDir --outDir ${build}`
const server = `vite preview --mode sandbox --bypass-lock --outDir ${build}`

/** Journeys on a phone's screen against the sandbox; each worker signs in for itself. */
export default defineConfig({
  testDir: 'e2e',
  // They share the sandbox's one company, whose counts they compare.
  workers: 1,
  timeout: 60_000,
  expect: { timeout: 10_000 },
  forbidOnly: !!process.env.CI,
  retries: process.env.CI ? 1 : 0,
  reporter: process.env.CI ? 'line' : 'list',
  use: {
    baseURL: `http://localhost:${port}`,
    viewport: { width: 390, height: 844 },
    isMobile: true,
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    geolocation: { longitude: 120.58, latitude: 31.3 },
    permissions: ['geolocation'],
    trace: 'retain-on-failure',
    launchOptions: {
      executablePath: findBrowser(),
      args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
    },
  },
  webServer: { command: `npx ${app} && npx ${server}`, env: { PORT: String(port) }, port, timeout: 180_000 },
})
