/*
 * Runs whole chat pages against the sandbox server within one process, to check that messages
 * survive broken lines, reloads, closed tabs and full disks. Each test gets a fresh Hono app with
 * a new world, and the stubbed global fetch leads straight into that app. openPage stands for a
 * browser page on a fake IndexedDB, and cut breaks or restores the line for all pages at once. The
 * tests drive pages through the same calls and JSON strings that the client interface takes, play
 * other people through the control routes, and poll with vi.waitFor because delivery is
 * asynchronous.
 */
import { Hono } from 'hono'
import { IDBFactory, IDBKeyRange, IDBObjectStore } from 'fake-indexeddb'
import { beforeEach, expect, test, vi } from 'vitest'
import { BrowserChat } from '@/vesk/browser/BrowserChat'
import { createCalls } from '@/vesk/browser/calls'
import type { ChatClient, ClientEvent, MessageRecord } from '@/vesk/client/ChatClient'
import { MessageContentType, PersistFlag } from '@/vesk/codes'
import { Conversation } from '@/vesk/conversation'
import { fromJson, toJson } from '@/vesk/json'
import { MessageConfig } from '@/vesk/registry'
import { createBackend } from '../backend'
import { mountPath } from '../paths'
import { createWorld } from '../world'
import { chat } from '.'

const pause = (time: number) => new Promise(resolve => void setTimeout(resolve, time))

/**
 * Replaced before each test; request reads it at call time, so the one stub serves them all.
 */
let app: Hono
/** Breaks whatever is under way. */
let breakLines: (() => void)[]
/**
 * While true, request fails before it reaches the server; requests already running are broken
 * through breakLines instead.
 */
let isCut: boolean

/** A line that may break at any moment: the server has acted, and nobody hears its answer. */
async function request(url: string, init: RequestInit) {
  // Each request leaves its own breaker in the list, and the promise stays pending until a cut
  // calls it.
  const broken = new Promise<never>((_, reject) =>
    breakLines.push(() => reject(new TypeError('Failed to fetch'))),
  )
  // A request may have finished long before the next cut rejects this promise. Without a handler
  // that would count as an unhandled rejection and fail the run.
  broken.catch(() => {})
  if (isCut) throw new TypeError('Failed to fetch')
  // The app answers in full before the race starts, so a cut in the 0 to 20 ms after it loses the
  // answer but not the deed.
  const response = await app.request(url, init)
  await Promise.race([broken, pause(Math.random() * 20)])
  // A POST is over once its response is here. Other requests may stream, so their body is wrapped
  // below and each read can still be broken.
  if (init.method === 'POST') return response
  const reader = response.body!.getReader()
  // Cancelling the reader tells the server's stream that its listener has gone, as a closed
  // connection would.
  broken.catch(() => reader.cancel())
  return {
    ok: response.ok,
    status: response.status,
    body: { getReader: () => ({ read: () => Promise.race([broken, reader.read()]) }) },
  }
}

function cut(value: boolean) {
  isCut = value
  // splice(0) empties the list while handing over its breakers, so each one fires once, and
  // requests made after this wait for the next cut.
  if (value) for (const breakLine of breakLines.splice(0)) breakLine()
}

// Both kinds must be registered before a page sends or receives them. The text kind is stored and
// counted as unread, while the transparent one leaves no trace in the history, which a later test
// checks by counting messages.
MessageConfig.registerMessageContent('text', PersistFlag.Persist_And_Count, MessageContentType.Text)
MessageConfig.registerMessageContent('typing', PersistFlag.Transparent, MessageContentType.Typing)

beforeEach(() => {
  app = new Hono().basePath(mountPath)
  chat(createBackend(app, createWorld()))
  breakLines = []
  isCut = false
  vi.stubGlobal('fetch', request)
  vi.stubGlobal('IDBKeyRange', IDBKeyRange)
})

/** A page of the app in a browser; `disk` is what outlives it. */
async function openPage(userId: string, disk = new IDBFactory()) {
  // The global is swapped right before opening, so each page gets its own disk even when a test
  // has several pages. Two pages that are given the same factory behave as two tabs of one
  // browser.
  vi.stubGlobal('indexedDB', disk)
  const chat = await BrowserChat.open('phone')
  const calls = createCalls(chat, 'http://localhost/sandbox/chat') as ChatClient
  const events: ClientEvent[] = []
  chat.listen(({ args }) => events.push(args))
  // The token is made from the part of the user ID before the hyphen: 1001-1 signs in with
  // im.1001. Another ID can be passed to let somebody else use the same page.
  const signIn = (id = userId) => calls.connect('', id, `im.${id.split('-')[0]}`)
  signIn()
  return {
    chat,
    calls,
    events,
    signIn,
    /** The phone closes the page, and opens it again. */
    reload() {
      // The old connection ends first; otherwise the abandoned page would go on sending and
      // receiving beside the new one.
      chat.connection!.end()
      return openPage(userId, disk)
    },
    // Starting at 0 reads from the newest message; the history test passes a message ID there
    // instead to get what lies before it.
    messages: (other: string, count = 1000) =>
      fromJson(calls.getMessages(place(other), [], 0, true, count, '')) as MessageRecord[],
  }
}
type Page = Awaited<ReturnType<typeof openPage>>

const place = (target: string, type = 0) => toJson(new Conversation(type, target))
const isUp = ({ calls }: Page) => vi.waitFor(() => expect(calls.getConnectionStatus()).toBe(1))
const textOf = ({ content }: MessageRecord) => content.searchableContent

/**
 * The returned array is live: the four callbacks go on adding name and value pairs to it after
 * this function has returned, so a test can wait for an outcome such as fail.
 */
function say({ calls }: Page, other: string, text: string) {
  const told: unknown[] = []
  const tell = (name: string) => (value: unknown) => void told.push([name, value])
  calls.sendMessage(
    place(other),
    toJson({ type: 1, searchableContent: text }),
    [],
    0,
    tell('prepared'),
    tell('progress'),
    tell('success'),
    tell('fail'),
  )
  return told
}

test('what two people write arrives once and in order, though the line breaks and a page reloads', async () => {
  const [me, other] = ['1001-1', '1004-1']
  const theirs = await openPage(other)
  let mine = await openPage(me)
  await Promise.all([isUp(mine), isUp(theirs)])

  const write = async (count: number, speak: (index: number) => void) => {
    for (let index = 1; index <= count; index++) {
      speak(index)
      await pause(Math.random() * 80)
    }
  }
  // Ten rounds of 150 to 350 ms with a line and up to 200 ms without one, so the cuts fall at
  // different moments of the writing in each run.
  const breakOften = async () => {
    for (let count = 0; count < 10; count++) {
      await pause(150 + Math.random() * 200)
      cut(true)
      await pause(Math.random() * 200)
      cut(false)
    }
  }
  await Promise.all([
    write(50, index => void say(theirs, me, `theirs ${index}`)),
    write(25, index => void say(mine, other, `mine ${index}`)).then(async () => {
      // Reassigning mine lets the callbacks use the new page. The index starts at 1 again there,
      // so 25 is added and the texts run on from "mine 26" to "mine 50".
      mine = await mine.reload()
      await write(25, index => void say(mine, other, `mine ${25 + index}`))
    }),
    breakOften(),
  ])

  const written = (page: Page, partner: string) =>
    page.messages(partner).filter(message => /^(mine|theirs) /.test(textOf(message)!))
  // A message without its server ID yet has the UID -1. Both sides must hold 50 + 50 = 100
  // messages with a real one before the lists are compared.
  await vi.waitFor(() => {
    for (const list of [written(mine, other), written(theirs, me)])
      expect(list.filter(({ messageUid }) => messageUid !== '-1')).toHaveLength(100)
  })
  const summary = (list: MessageRecord[]) => list.map(message => [message.messageUid, textOf(message)])
  const list = summary(written(mine, other))
  // UIDs and texts must agree position by position, so a duplicate or a different order on one
  // side fails here.
  expect(list).toEqual(summary(written(theirs, me)))
  // The interleaving of the two writers depends on timing, so the expected order is checked for
  // each of them separately.
  for (const whose of ['mine', 'theirs'])
    expect(list.map(([, text]) => text).filter(text => text!.startsWith(whose))).toEqual(
      Array.from({ length: 50 }, (_, index) => `${whose} ${index + 1}`),
    )
  // Nor does the next page know another truth.
  mine = await mine.reload()
  await isUp(mine)
  expect(summary(written(mine, other))).toEqual(list)
}, 60_000)

/** What is written in a browser, as a person would find it who looks. */
async function stored(disk: IDBFactory) {
  // This opens a second connection beside the page's own and lists the keys of the store. It is
  // closed at the end so that it can't block the page's database later.
  const request = disk.open('chat')
  await vi.waitFor(() => expect(request.readyState).toBe('done'))
  const rows = request.result.transaction('chat').objectStore('chat').getAllKeys()
  await vi.waitFor(() => expect(rows.readyState).toBe('done'))
  request.result.close()
  return rows.result as string[]
}

test('an unsent message waits for its writer alone, and nothing else stays of him', async () => {
  const disk = new IDBFactory()
  const [me, other] = ['1001-1', '1004-1']
  const page = await openPage(me, disk)
  await isUp(page)
  // The check for removal further down means something only once this key has really been written.
  await vi.waitFor(async () => expect(await stored(disk)).toContain('known'))
  cut(true)
  say(page, other, 'written without a line')
  page.calls.setConversationDraft(place(other), 'half a sentence')
  // Cleared so that the list compared below holds just what signing out causes.
  page.events.length = 0
  page.calls.disconnect(0)
  cut(false)
  // Leaves time for a late event or an unwanted reconnection to show itself, now that the line is
  // back.
  await pause(400)
  expect(page.events).toEqual([['onConnectionStatusChange', -2]])
  expect(page.calls.getUserId()).toBe('')
  expect(page.calls.getConversationInfos([], [])).toBe('[]')
  // After signing out, the disk may keep the owner and exactly one unsent message; the key known
  // has to be gone.
  await vi.waitFor(async () =>
    expect(await stored(disk)).toEqual(['owner', expect.stringMatching(/^unsent /)]),
  )

  page.signIn()
  await isUp(page)
  const theirs = await openPage(other)
  await vi.waitFor(() => expect(theirs.messages(me).map(textOf)).toContain('written without a line'))

  // Somebody else takes the phone while another message waits.
  cut(true)
  // This message is left on the disk by one user, and then another one signs in on the same page.
  // It must be dropped, neither sent nor shown to the new user.
  say(page, other, 'never sent')
  page.calls.disconnect(0)
  page.signIn('1002-1')
  cut(false)
  await isUp(page)
  await vi.waitFor(async () => expect((await stored(disk)).join()).not.toContain('unsent'))
  expect(JSON.stringify(page.calls.getConversationInfos([], []))).not.toContain(other)
  expect(theirs.messages(me).map(textOf)).not.toContain('never sent')
})

test('what a closed tab has left unsent goes out from another one, once', async () => {
  const disk = new IDBFactory()
  const [me, other] = ['1001-1', '1004-1']
  const first = await openPage(me, disk)
  const second = await openPage(me, disk)
  await Promise.all([isUp(first), isUp(second)])
  cut(true)
  for (const index of [1, 2, 3]) say(first, other, `tab ${index}`)
  // One key for each message shows that all three are on the shared disk before their tab ends.
  await vi.waitFor(async () =>
    expect((await stored(disk)).filter(key => key.startsWith('unsent'))).toHaveLength(3),
  )
  // The first tab ends while the line is still cut, so only the second one is there to send when
  // it returns.
  first.chat.connection!.end()
  cut(false)
  const written = () => second.messages(other).filter(message => textOf(message)?.startsWith('tab'))
  // Exactly three entries with status 1 are expected, so a message sent twice would fail as well
  // as one not sent.
  await vi.waitFor(() => expect(written().map(({ status }) => status)).toEqual([1, 1, 1]))
  expect(written().map(textOf)).toEqual(['tab 1', 'tab 2', 'tab 3'])
  await vi.waitFor(async () => expect((await stored(disk)).join()).not.toContain('unsent'))
})

test('a phone that has the net back is up to date at once, though its last question was never answered', async () => {
  const page = await openPage('1001-1')
  await isUp(page)
  // A fetch that settles only when its caller aborts it, like a request on a network that has
  // silently gone.
  const hang = vi.fn(
    (_: string, { signal }: RequestInit) =>
      new Promise((_, reject) => signal!.addEventListener('abort', () => reject(signal!.reason))),
  )
  vi.stubGlobal('fetch', hang)
  // Breaking the running request makes the page ask again, and that new question lands in the
  // hanging fetch.
  cut(true)
  await vi.waitFor(() => expect(hang).toHaveBeenCalled())
  vi.stubGlobal('fetch', request)
  cut(false)
  // The wait below allows ten seconds, less than those twenty, so it passes only if this event
  // makes the page ask anew.
  dispatchEvent(new Event('online'))
  // By itself it would give up that question after twenty seconds.
  await vi.waitFor(() => expect(page.calls.getConnectionStatus()).toBe(1), 10_000)
})

test('a refused message stays as failed, also over a reload, until it is deleted', async () => {
  let page = await openPage('1001-1')
  await isUp(page)
  // The control route refuses the next message, so the one sent after it goes through.
  await app.request('/sandbox/control/chat/refuse')
  const told = say(page, '1004-1', 'refused')
  await vi.waitFor(() => expect(told).toContainEqual(['fail', 247]))
  say(page, '1004-1', 'accepted')
  page = await page.reload()
  await isUp(page)
  // It reads the variable page at each call, so after a reload it looks at the new page.
  const failed = () => page.messages('1004-1').filter(({ status }) => status === 2)
  expect(failed().map(textOf)).toEqual(['refused'])
  page.calls.deleteMessage(Number(failed()[0]!.messageId))
  // A second reload shows that the deletion reached the disk and not just the page's memory.
  page = await page.reload()
  expect(failed()).toEqual([])
})

test('history has no gap, whatever came while nobody was there', async () => {
  let page = await openPage('1001-1')
  await isUp(page)
  // The page goes offline before the bursts, but its conversations can still be read from memory
  // to find a group.
  page.chat.connection!.end()
  const group = (
    fromJson(page.calls.getConversationInfos([1], [])) as { conversation: { target: string } }[]
  )[0]!
  const { target } = group.conversation
  const play = (deed: string, text = 'x') =>
    app.request(
      `/sandbox/control/chat/act?${new URLSearchParams({ as: '1004-1', place: `1-0-${target}`, deed, text })}`,
    )
  // Four bursts of 500 make 2000 messages that the page has to catch up with after its reload.
  for (const _ of [1, 2, 3, 4]) await play('burst')
  page = await page.reload()
  await isUp(page)

  const asked = () => place(target, 1)
  let shown = fromJson(page.calls.getMessages(asked(), [], 0, true, 20, '')) as MessageRecord[]
  // Goes back from the oldest message shown: 20 at a time from what the page holds, then up to 100
  // from the server once nothing local is left. An empty answer from the server ends the loop
  // below.
  const older = async () => {
    const [first] = shown as [MessageRecord]
    const local = fromJson(page.calls.getMessages(asked(), [], Number(first.messageId), true, 20, ''))
    if ((local as MessageRecord[]).length) return local as MessageRecord[]
    return new Promise<MessageRecord[]>((resolve, reject) =>
      page.calls.getRemoteMessages(
        asked(),
        first.messageUid,
        100,
        json => resolve(fromJson(json)),
        reject,
        [],
      ),
    )
  }
  for (let more = await older(); more.length; more = await older()) shown = [...more, ...shown]
  const burst = shown.map(textOf).filter(text => text?.startsWith('x '))
  const round = Array.from({ length: 500 }, (_, index) => `x ${index + 1}`)
  // The four rounds have the same texts, so a gap or a swap anywhere breaks the sequence.
  expect(burst).toEqual([...round, ...round, ...round, ...round])
  // Equal texts can't reveal a message fetched twice where local and remote pages meet, but equal
  // UIDs can.
  expect(new Set(shown.map(({ messageUid }) => messageUid)).size).toBe(shown.length)
})

test('people see each other type, read, recall and leave', async () => {
  const [me, other] = ['1001-1', '1004-1']
  const [mine, theirs] = [await openPage(me), await openPage(other)]
  await Promise.all([isUp(mine), isUp(theirs)])
  // Finds the latest event of that name. expect.fail throws while there is none, which makes
  // vi.waitFor try again.
  const heard = (page: Page, name: string) =>
    vi.waitFor(() => page.events.findLast(([event]) => event === name) ?? expect.fail(name))

  theirs.calls.sendMessage(
    place(me),
    toJson({ type: 91, content: '0' }),
    [],
    0,
    () => {},
    () => {},
    () => {},
    () => {},
  )
  // Taken before the typing message is seen, to show afterwards that it came as an event but added
  // nothing to the history.
  const count = mine.messages(other).length
  await vi.waitFor(() => expect(String(mine.events.at(-1)![1])).toContain('"type":91'))
  expect(mine.messages(other)).toHaveLength(count)

  say(theirs, me, 'hello')
  await vi.waitFor(() => expect(textOf(mine.messages(other).at(-1)!)).toBe('hello'))
  expect(fromJson(mine.calls.getConversationUnreadCount(place(other)))).toMatchObject({ unread: 1 })
  const { messageUid } = mine.messages(other).at(-1)!
  expect(theirs.messages(me).at(-1)!.messageUid).toBe(messageUid)
  // The UID exceeds 2^53 - 1, so turning it into a number could round it to that of another
  // message. It has to stay a string everywhere.
  expect(Number.isSafeInteger(Number(messageUid))).toBe(false)

  theirs.events.length = 0
  // Clearing the count here also has to tell the other side, who then learns the time up to which
  // his messages were read.
  mine.calls.clearUnreadStatus(place(other))
  expect(fromJson(mine.calls.getConversationUnreadCount(place(other)))).toMatchObject({ unread: 0 })
  await heard(theirs, 'onMessageRead')
  expect(fromJson(theirs.calls.getConversationRead(place(me)))).toEqual([
    { key: me, value: theirs.messages(me).at(-1)!.serverTime },
  ])

  await new Promise<void>((resolve, reject) => theirs.calls.recall(messageUid, resolve, reject))
  expect(await heard(mine, 'onRecallMessage')).toEqual(['onRecallMessage', other, messageUid])
  // The message keeps its place in the list, but its content is replaced by one of type 80 that
  // names whoever recalled it.
  expect(mine.messages(other).at(-1)!.content).toMatchObject({ type: 80, content: other })
})

/**
 * Gives the texts of test messages, marked with #, and passes over whatever else the world has put
 * into the conversation.
 */
const written = (page: Page, partner: string) =>
  page
    .messages(partner)
    .map(textOf)
    .filter(text => text?.startsWith('#'))

test('what waits goes in the order in which it was written, though the clock was set back meanwhile', async () => {
  let page = await openPage('1001-1')
  await isUp(page)
  cut(true)
  for (const text of ['#1', '#2', '#3']) {
    say(page, '1004-1', text)
    // Each message is dated about a second before the previous one, so sorting by time would give
    // #3, #2, #1.
    page.chat.delta -= 1000
  }
  await vi.waitFor(() => expect(written(page, '1004-1')).toHaveLength(3))
  // The line is still cut, so the new page has to recover the order of the waiting messages from
  // the disk.
  page = await page.reload()
  cut(false)
  await isUp(page)
  const theirs = await openPage('1004-1')
  await vi.waitFor(() => expect(written(theirs, '1001-1')).toEqual(['#1', '#2', '#3']))
})

test.each([
  ['never left', false],
  ['has arrived, but for the answer', true],
])('a message that is deleted while it waits doesn’t come back: one that %s', async (_, hasArrived) => {
  let page = await openPage('1001-1')
  const theirs = await openPage('1004-1')
  await Promise.all([isUp(page), isUp(theirs)])
  let tries = 0
  // Both cases look the same to the sender, since each request fails. With hasArrived the server
  // has handled it first.
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    if (url.endsWith('/send')) tries++
    if (hasArrived) await app.request(url, init)
    throw new TypeError('Failed to fetch')
  })
  // The stub ignores isCut; this call breaks the requests that began before the stub was set.
  cut(true)
  say(page, '1004-1', '#deleted')
  // Deleting before the first attempt would test neither case, so at least one send must have been
  // tried.
  await vi.waitFor(() => expect(tries).toBeGreaterThan(0))
  page.calls.deleteMessage(Number(page.messages('1004-1').at(-1)!.messageId))
  vi.stubGlobal('fetch', request)
  cut(false)
  say(page, '1004-1', '#next')
  // What has already arrived stays with the other person; the deletion counts for the writer's
  // side.
  const expected = hasArrived ? ['#deleted', '#next'] : ['#next']
  await vi.waitFor(() => expect(written(theirs, '1001-1')).toEqual(expected))
  // Two rounds: the first looks at the page that deleted the message, the second at a reloaded
  // one.
  for (const _ of 'ab') {
    await isUp(page)
    await vi.waitFor(() => expect(written(page, '1004-1')).toEqual(['#next']))
    page = await page.reload()
  }
})

test('what is sent at the moment when the phone closes the page goes out from the next one', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  let page = await openPage('1001-1')
  await isUp(page)
  cut(true)
  // Storing fails from here on, as if the browser ended the page in the middle of a write.
  const write = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('The page is closing', 'AbortError')
  })
  say(page, '1004-1', '#last')
  dispatchEvent(new Event('pagehide'))
  await vi.waitFor(() => expect(write).toHaveBeenCalled())
  // The next page needs a working disk again.
  write.mockRestore()
  page = await page.reload()
  expect(written(page, '1004-1')).toEqual(['#last'])
  cut(false)
  const theirs = await openPage('1004-1')
  await vi.waitFor(() => expect(written(theirs, '1001-1')).toEqual(['#last']))
})

test('a full disk costs no message, and what it had no room for is written later', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const [me, other] = ['1001-1', '1004-1']
  const theirs = await openPage(other)
  const fillDisk = () =>
    vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
      throw new DOMException('No room', 'QuotaExceededError')
    })
  let write = fillDisk()
  let page = await openPage(me)
  await isUp(page)
  say(page, other, '#sent')
  await vi.waitFor(() => expect(written(theirs, me)).toEqual(['#sent']))
  write.mockRestore()

  page = await page.reload()
  await isUp(page)
  // An empty touched set means that nothing waits to be written, so the full disk below hits the
  // new message and not leftovers.
  await vi.waitFor(() => expect(page.chat.mirror.touched.size).toBe(0))
  write = fillDisk()
  say(theirs, me, '#missed')
  await vi.waitFor(() => expect(write).toHaveBeenCalled())
  write.mockRestore()
  // With room on the disk again, a message from somebody else arrives, and the write it brings
  // about must include the one missed before. %23 is the encoded #.
  await app.request('/sandbox/control/chat/act?as=7806-4&place=0-0-1001-1&deed=text&text=%23later')
  await vi.waitFor(() => expect(written(page, '7806-4')).toEqual(['#later']))
  const isWritten = async () => {
    // Cut before the reload, so whatever the new page shows has come from the disk and not from
    // the server.
    cut(true)
    page = await page.reload()
    expect([written(page, other), written(page, '7806-4')]).toEqual([['#sent', '#missed'], ['#later']])
  }
  // Each attempt reloads the page anew, until a reload finds both conversations written.
  await vi.waitFor(isWritten)
})
