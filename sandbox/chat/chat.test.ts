import { Hono } from 'hono'
import { IDBFactory, IDBKeyRange } from 'fake-indexeddb'
import { beforeEach, expect, test, vi } from 'vitest'
import { BrowserChat } from '@/vesk/browser/BrowserChat'
import { createCalls } from '@/vesk/browser/calls'
import type { ChatClient, ClientEvent, MessageRecord } from '@/vesk/client/ChatClient'
import { fromJson, toJson } from '@/vesk/json'
import { createBackend } from '../backend'
import { mountPath } from '../paths'
import { createWorld } from '../world'
import { chat } from '.'

const pause = (time: number) => new Promise(resolve => void setTimeout(resolve, time))

let app: Hono
/** Breaks whatever is under way. */
let breakLines: (() => void)[]
let isCut: boolean

/** A line that may break at any moment: the server has acted, and nobody hears its answer. */
async function request(url: string, init: RequestInit) {
  const broken = new Promise<never>((_, reject) => breakLines.push(() => reject(new TypeError('Failed to fetch'))))
  broken.catch(() => {})
  if (isCut) throw new TypeError('Failed to fetch')
  const response = await app.request(url, init)
  await Promise.race([broken, pause(Math.random() * 20)])
  if (init.method === 'POST') return response
  const reader = response.body!.getReader()
  broken.catch(() => reader.cancel())
  return {
    ok: response.ok,
    status: response.status,
    body: { getReader: () => ({ read: () => Promise.race([broken, reader.read()]) }) },
  }
}

function cut(value: boolean) {
  isCut = value
  if (value) for (const breakLine of breakLines.splice(0)) breakLine()
}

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
  vi.stubGlobal('indexedDB', disk)
  const chat = await BrowserChat.open('phone')
  const calls = createCalls(chat, 'http://localhost/sandbox/chat') as ChatClient
  const events: ClientEvent[] = []
  chat.listen(({ args }) => events.push(args))
  const signIn = (id = userId) => calls.connect('', id, `im.${id.split('-')[0]}`)
  signIn()
  return {
    chat,
    calls,
    events,
    signIn,
    /** The phone closes the page, and opens it again. */
    reload() {
      chat.connection!.end()
      return openPage(userId, disk)
    },
    messages: (other: string, count = 1000) =>
      fromJson(calls.getMessages(place(other), [], 0, true, count, '')) as MessageRecord[],
  }
}
type Page = Awaited<ReturnType<typeof openPage>>

const place = (target: string, type = 0) => toJson({ type, conversationType: type, target, line: 0 })
const isUp = ({ calls }: Page) => vi.waitFor(() => expect(calls.getConnectionStatus()).toBe(1), 5000)
const textOf = ({ content }: MessageRecord) => content.searchableContent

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
      mine = await mine.reload()
      await write(25, index => void say(mine, other, `mine ${25 + index}`))
    }),
    breakOften(),
  ])

  const written = (page: Page, partner: string) =>
    page.messages(partner).filter(message => /^(mine|theirs) /.test(textOf(message)!))
  await vi.waitFor(
    () => {
      for (const list of [written(mine, other), written(theirs, me)])
        expect(list.filter(({ messageUid }) => messageUid !== '-1')).toHaveLength(100)
    },
    { timeout: 20_000, interval: 100 },
  )
  const summary = (list: MessageRecord[]) => list.map(message => [message.messageUid, textOf(message)])
  const list = summary(written(mine, other))
  expect(list).toEqual(summary(written(theirs, me)))
  for (const whose of ['mine', 'theirs'])
    expect(list.map(([, text]) => text).filter(text => text!.startsWith(whose))).toEqual(
      Array.from({ length: 50 }, (_, index) => `${whose} ${index + 1}`),
    )
  // Nor does the next page know another truth.
  mine = await mine.reload()
  await isUp(mine)
  expect(summary(written(mine, other))).toEqual(list)
}, 60_000)
