/*
 * Puts an in-memory chat server behind the sandbox's HTTP routes and fills it with seeded
 * conversations. A client gets a token through the app's API, keeps `/chat/changes` open for news
 * and posts what it does to `/chat/:call`; each of these routes works out the user from the token
 * again. Addresses of the sandbox's files are kept with the prefix `ownFiles` and exchanged for
 * the address of the current request on the way out, and back on the way in. While `server.isCut`
 * holds, the stream, uploads and calls answer 503.
 */
import type { Context } from 'hono'
import * as api from '@/common/api'
import type { CallName, Sent } from '@/vesk/browser/wire'
import { ownAddress, type Backend } from '../backend'
import { outRepairRow } from '../outRepairView'
import { ownFiles } from '../paths'
import { chatControls } from './controls'
import { createToken, userAccount } from './people'
import { video, voice } from './samples'
import { seedChats } from './seeds'
import { createChatServer } from './server'

/** The chat server, how the app gets to it, and a way to play everybody else there. */
export function chat(backend: Backend) {
  const { app, world, serve } = backend
  const server = createChatServer(world)
  const { people, calls } = server

  serve(api.getImToken, ({ user }) => ({
    result: { userId: userAccount(user.userId), token: createToken(user) },
  }))
  const boundOrders = new Map<string, readonly api.Id[]>(seedChats(server, world))
  serve(api.getImRepairInfo, ({ sent }) => {
    const ids = boundOrders.get(sent.key ?? '')
    // Ids are compared as strings, since they may arrive as numbers or as text. An id without an
    // order drops out, while a key that was never bound gives null instead of an empty list.
    const orders = ids?.flatMap(id => world.outRepairs.find(order => String(order.id) === String(id)) ?? [])
    return orders ? { outRepairInfos: orders.map(outRepairRow) } : null
  })
  serve(api.postImRepairInfo, ({ sent }) => {
    boundOrders.set(sent.key, JSON.parse(sent.value).outRepairIds)
  })
  chatControls(backend, server)

  // An upload passes the token from its form. If the form has none, the undefined argument brings
  // the default back into play and the header is read.
  const readUser = (context: Context, token = context.req.header('Authorization') ?? '') =>
    people.ownerOf(token.replace(/^Bearer /, ''))
  const noLine = (context: Context) => context.text('The line is cut', 503)

  app.get('/chat/changes', context => {
    if (server.isCut) return noLine(context)
    const userId = readUser(context)
    if (!userId) return context.text('Unknown token', 401)
    const { world: known = '', after } = context.req.query()
    const spell = (line: string) => line.replaceAll(ownFiles, ownAddress(context.req))
    // A missing or malformed `after` becomes NaN, which fails the comparison in `open`, so that
    // client gets everything anew.
    return new Response(server.open(userId, { world: known, next: Number(after) }, spell), {
      headers: { 'Content-Type': 'application/x-ndjson', 'Cache-Control': 'no-store' },
    })
  })

  const stored = new Map<string, File>()
  app.post('/chat/media', async context => {
    if (server.isCut) return noLine(context)
    const { file, key, token } = await context.req.parseBody()
    if (!readUser(context, token as string | undefined)) return context.text('Unknown token', 401)
    if (!(file instanceof File)) return context.text('The form holds no file', 400)
    stored.set(String(key), file)
    return context.body(null, 200)
  })
  const answerFile = (context: Context, content: ArrayBuffer | Buffer, type: string) =>
    // An uploaded page must not run as part of the app's origin.
    context.body(new Uint8Array(content), 200, {
      'Content-Type': type || 'application/octet-stream',
      'Content-Security-Policy': 'sandbox',
      'X-Content-Type-Options': 'nosniff',
    })
  app.get('/chat/media/:key{.+}', async context => {
    const file = stored.get(context.req.param('key'))
    return file ? answerFile(context, await file.arrayBuffer(), file.type) : context.notFound()
  })
  app.get('/chat/samples/:name', context => {
    const name = context.req.param('name')
    if (name === 'voice.wav') return answerFile(context, voice(), 'audio/wav')
    if (name === 'spindle.webm') return answerFile(context, video(), 'video/webm')
    return answerFile(
      context,
      Buffer.from(`${name}\n1. 轴承 7014C 2件\n2. 碟簧 2片\n`),
      'text/plain;charset=UTF-8',
    )
  })

  // This has to stay below the upload route: Hono tries routes in the order of their registration,
  // and `:call` would match `media` too.
  app.post('/chat/:call', async context => {
    if (server.isCut) return noLine(context)
    const userId = readUser(context)
    if (!userId) return context.text('Unknown token', 401)
    const name = context.req.param('call') as CallName
    // Own properties only, so that a name like `constructor` isn't found on the prototype and
    // called.
    if (!Object.hasOwn(calls, name)) return context.notFound()
    const address = ownAddress(context.req)
    // The exchange is made in the raw text before parsing, so it reaches addresses at any depth of
    // the message.
    const { key, sent } = JSON.parse((await context.req.text()).replaceAll(address, ownFiles)) as {
      key: string
      sent: Sent<CallName>
    }
    const reply = JSON.stringify(server.answer(userId, name, sent, key)).replaceAll(ownFiles, address)
    return context.body(reply, 200, { 'Content-Type': 'application/json;charset=UTF-8' })
  })
}
