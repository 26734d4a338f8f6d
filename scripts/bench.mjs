// `npm run bench`: what a person with a slow phone waits for, measured in Chromium with a CPU slowed four times.
import { spawn } from 'node:child_process'
import { chromium } from '@playwright/test'
import { runnerImport } from 'vite'
import { requireBrowser } from './browser.mjs'

// Node skips its `exit` handlers when a signal ends it. Going through `process.exit` makes them
// run, so an interrupted bench does not leave the app's servers behind.
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => process.exit(1))

/** Answers where the app is served, as soon as it is. */
async function serve(port, command, settings) {
  // `detached` makes the shell the leader of a process group of its own. That is what lets the
  // handler below end the shell together with whatever it started.
  const app = spawn(command, {
    env: { ...process.env, PORT: port, ...settings },
    stdio: 'ignore',
    shell: true,
    detached: true,
  })
  // The negative pid addresses the whole group. `exitCode` is null while the app runs, so the kill
  // is skipped once it has exited by itself.
  process.on('exit', () => app.exitCode ?? process.kill(-app.pid))
  // The app's own output is ignored, so this message is the one sign that it ended early.
  app.on('exit', () => {
    console.error(`The app has stopped: is port ${port} in use?`)
    process.exit(1)
  })
  const origin = `http://localhost:${port}`
  // 240 waits of 500 ms give the app about two minutes. Any HTTP answer counts, even an error
  // status, as `fetch` rejects only when no answer comes.
  for (let wait = 0; wait < 240; wait++) {
    if (await fetch(origin).catch(() => undefined)) return origin
    await new Promise(resolve => setTimeout(resolve, 500))
  }
  throw new Error('The app did not start')
}

const report = (what, value) => console.log(`${what.padEnd(58)} ${value}`)
/**
 * Sorts a copy and takes the middle: index 2 of five values, 3 of seven. Of an even count it takes
 * the upper middle one, such as index 2 of four.
 */
const median = values => values.toSorted((a, b) => a - b)[values.length >> 1]

const port = Number(process.env.PORT) || 5373
const origin = await serve(port, 'npm start')
const browser = await chromium.launch({ executablePath: requireBrowser() })

/**
 * A new context each time, so that no cache, storage or sign-in from an earlier measurement makes
 * this one faster.
 */
async function openPhone(baseURL = origin) {
  const context = await browser.newContext({
    baseURL,
    viewport: { width: 390, height: 844 },
    isMobile: true,
    hasTouch: true,
  })
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  // The session reports no network events until this is sent.
  await devtools.send('Network.enable')
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  return { page, devtools }
}

/** Bytes over the wire by kind until the sign-in form can be typed into, and the time until then. */
async function firstLoad() {
  const { page, devtools } = await openPhone()
  // The kind of a request arrives with its response, its size only at the end, so the two are
  // joined by request id. Kinds that `bytes` does not name, such as the document itself, are left
  // out.
  const kinds = new Map()
  const bytes = { Script: 0, Stylesheet: 0, Image: 0, Font: 0 }
  devtools.on('Network.responseReceived', ({ requestId, type }) => kinds.set(requestId, type))
  devtools.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    const kind = kinds.get(requestId)
    if (kind in bytes) bytes[kind] += encodedDataLength
  })
  const start = performance.now()
  await page.goto(origin)
  await page.locator('input').first().waitFor()
  // Taken before the wait for a quiet network: late pictures and fonts count in the bytes but not
  // in the time.
  const usable = performance.now() - start
  await page.waitForLoadState('networkidle')
  await page.context().close()
  return { bytes, usable }
}

const loads = []
for (let run = 0; run < 5; run++) loads.push(await firstLoad())
/**
 * The sizes come from the first run alone, while the time is the median of all five.
 */
const { bytes } = loads[0]
report(
  'Sign-in page, JavaScript and CSS, compressed (goal 100 KB)',
  `${((bytes.Script + bytes.Stylesheet) / 1024).toFixed(1)} KB`,
)
report('Sign-in page, pictures and fonts', `${((bytes.Image + bytes.Font) / 1024).toFixed(1)} KB`)
report('Time until the sign-in form can be used', `${median(loads.map(load => load.usable)).toFixed(0)} ms`)

// Only now: the import turns this process, and what it starts, to Vue's slower and larger development build.
const { module: journey } = await runnerImport('./e2e/journey.ts', { configFile: false })
const { page } = await openPhone()
await journey.signIn(page, '13800000001')
await page.goto(origin)

/** Time from a navigation to the frame that shows the next page. */
const opening = await page.evaluate(async () => {
  const times = []
  for (let run = 0; run < 7; run++) {
    const start = performance.now()
    location.hash = `#/pages/user/feedback/index?run=${run}`
    // `offsetParent` is null inside an element that is not displayed, so a title bar in a hidden
    // page does not count.
    const title = () =>
      [...document.querySelectorAll('.title-bar')].some(
        bar => bar.offsetParent && bar.textContent.includes('意见反馈'),
      )
    while (!title()) await new Promise(requestAnimationFrame)
    // Frame callbacks run before their frame is painted. Once the next one runs, the frame with
    // the title has had its turn.
    await new Promise(requestAnimationFrame)
    times.push(performance.now() - start)
    // The page must be gone before the next run, or its old title would end that run at once.
    history.back()
    await new Promise(resolve => setTimeout(resolve, 400))
  }
  return times
})
report('From a tap to the frame of the next page', `${median(opening).toFixed(0)} ms`)

/** Frames while a list of 1,000 people is scrolled from top to end. */
const people = Array.from({ length: 1000 }, (_, index) => ({
  userId: index,
  nickname: `员工${index}`,
  phone: `138${String(index).padStart(8, '0')}`,
  organName: '机加工一车间',
}))
// Must be in place before the list opens. It answers with all the people as a single page, so the
// scrolling never waits for more.
await page.route('**/user/api/user/query/page**', route =>
  route.fulfill({
    json: { code: '000000', data: { records: people, current: 1, pages: 1, total: people.length } },
  }),
)
await page.evaluate(() => (location.hash = '#/pages/common/employee/employee?type=13'))
await page.getByText('员工0').first().waitFor()
const frames = await page.evaluate(async () => {
  const scroller = [...document.querySelectorAll('.content')].findLast(element => element.offsetParent)
  const times = []
  let last = await new Promise(requestAnimationFrame)
  // Stops 10 pixels short of the end, or after 1,200 frames if the list does not get there.
  while (scroller.scrollTop + scroller.clientHeight < scroller.scrollHeight - 10 && times.length < 1200) {
    scroller.scrollTop += 120
    const now = await new Promise(requestAnimationFrame)
    times.push(now - last)
    last = now
  }
  return times
})
/**
 * Frames over their total time: 300 frames in 5,000 ms make 60 a second.
 */
const rate = (1000 * frames.length) / frames.reduce((sum, time) => sum + time, 0)
report(
  'Scrolling a list of 1,000 records',
  `${rate.toFixed(0)} frames a second, longest ${Math.max(...frames).toFixed(0)} ms`,
)

/** A conversation until the frame with its newest message, for the first time and again. */
const { page: chat } = await openPhone()
await journey.signIn(chat, '13800000001')
await chat.goto('/#/pages/IM/conversationList/ConversationListView')
const talk = chat.locator('.page:not([aria-hidden]) .row', { hasText: '戈向阳' })
await talk.waitFor()
const talks = []
for (let run = 0; run < 5; run++) {
  if (run) await chat.goBack()
  // Lets the list, and whatever loads behind it, come to rest before the click.
  await chat.waitForTimeout(2000)
  const opened = talk.evaluate(async row => {
    const newest = () => [...document.querySelectorAll('.page:not([aria-hidden]) .message-row')].at(-1)
    const start = performance.now()
    row.click()
    while (!newest()?.offsetHeight) await new Promise(requestAnimationFrame)
    // A timer set in a frame callback runs as a later task, normally after that frame has been
    // painted.
    await new Promise(resolve => setTimeout(resolve))
    return performance.now() - start
  })
  talks.push(await opened)
}
/**
 * The first opening stands alone; the other four are repeats and share a median.
 */
const [first, ...later] = talks
report('Opening a conversation, and again', `${first.toFixed(0)} ms, ${median(later).toFixed(0)} ms`)

/** Frames while five hundred messages arrive, and while older ones are pulled down. */
const arriving = chat.evaluate(async () => {
  const times = []
  let last = await new Promise(requestAnimationFrame)
  for (const start = last; last - start < 4000;) {
    const now = await new Promise(requestAnimationFrame)
    times.push(now - last)
    last = now
  }
  return Math.max(...times)
})
await chat.request.get('/sandbox/control/chat/act?as=7806-4&place=0-0-1001-1&deed=burst&text=x')
report('500 messages at once, longest frame', `${(await arriving).toFixed(0)} ms`)
const pulling = await chat.evaluate(async () => {
  const area = [...document.querySelectorAll('.area')].findLast(element => element.offsetParent)
  const start = await new Promise(requestAnimationFrame)
  let now = start
  for (let frame = 0; frame < 150; frame++) {
    area.scrollBy(0, -160)
    now = await new Promise(requestAnimationFrame)
  }
  // 150 steps of 160 pixels upwards; if they take 2,500 ms, that is 60 frames a second.
  return (150 * 1000) / (now - start)
})
report('Pulling older messages down', `${pulling.toFixed(0)} frames a second`)

/** How long the app stands still with the data of a large company: what comes whole is long there. */
const large = await serve(port + 1, 'npx vite preview --mode sandbox --bypass-lock', { COMPANY: 'large' })
const { page: desk } = await openPhone(large)
await journey.signIn(desk, '13800000001')
const shown = '.page:not([aria-hidden])'

/**
 * Reports the longest task that held up the page between `act` and the appearance of `result`. The
 * first wait keeps earlier work out of the figure.
 */
async function reportBlock(what, act, result) {
  await desk.waitForTimeout(3000)
  await desk.evaluate(() => {
    // Kept on `window` because the two `evaluate` calls share nothing else, so `act` must not
    // reload the page. The 0 is the answer when there was no long task, as `Math.max` of nothing
    // is -Infinity.
    window.blocks = [0]
    window.observer = new PerformanceObserver(list =>
      window.blocks.push(...list.getEntries().map(({ duration }) => duration)),
    )
    // The browser reports a task as long from 50 ms on; shorter ones show as 0.
    window.observer.observe({ type: 'longtask' })
  })
  await act()
  await desk.locator(shown).getByText(result).first().waitFor()
  // Entries reach the observer some time after their task, so it listens a little longer.
  await desk.waitForTimeout(1000)
  const longest = await desk.evaluate(() => {
    window.observer.disconnect()
    return Math.max(...window.blocks)
  })
  report(`${what}, longest block`, `${longest.toFixed(0)} ms`)
}
const open = address => desk.evaluate(hash => void (location.hash = hash), address)

await desk.goto('/')
const conversations = () => open('#/pages/IM/conversationList/ConversationListView')
// The first time they are still on their way.
await conversations()
await desk.locator(shown).getByText('全厂通知').first().waitFor()
await desk.goBack()
await reportBlock('Opening 2,000 conversations', conversations, '全厂通知')
await reportBlock('Opening 500 warnings', () => open('#/pages/index/early-warning/index'), '忽略')
// Opened outside the measurement, which covers only the typing and the search.
await open('#/pages/common/cascader-tree/index?type=deviceType')
await reportBlock(
  'A letter in the search of 2,000 device types',
  () => desk.locator(`${shown} input`).fill('专'),
  '专用设备1-1',
)

await browser.close()
// The running servers would keep Node alive; exiting also sets off the handlers that stop them.
process.exit(0)
