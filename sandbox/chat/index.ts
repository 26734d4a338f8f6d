import { html } from 'hono/html'
import type { Context } from 'hono'
import * as api from '@/common/api'
import { placeKey, readPlace, type CallName, type Place, type Sent } from '@/vesk/browser/wire'
import { ownAddress, type Backend } from '../backend'
import { actionButton, actionForm, table } from '../controlPage'
import { refuse } from '../envelope'
import { outRepairRow } from '../outRepairView'
import { ownFiles } from '../paths'
import { createToken, userAccount } from './people'
import { ChatRefusal } from './refusal'
import { compose, digest, sampleTitles, video, voice, type SampleName } from './samples'
import { seedChats } from './seeds'
import { createChatServer } from './server'

/** The chat server, how the app gets to it, and a way to play everybody else there. */
export function chat({ app, world, control, serve }: Backend) {
  const server = createChatServer(world)
  const { people, calls } = server

  serve(api.getImToken, ({ user }) => ({
    result: { userId: userAccount(user.userId), token: createToken(user) },
  }))
  const boundOrders = new Map<string, readonly api.Id[]>(seedChats(server, world))
  serve(api.getImRepairInfo, ({ sent }) => {
    const ids = boundOrders.get(sent.key ?? '')
    const orders = ids?.flatMap(id => world.outRepairs.find(order => String(order.id) === String(id)) ?? [])
    return orders ? { outRepairInfos: orders.map(outRepairRow) } : null
  })
  serve(api.postImRepairInfo, ({ sent }) => {
    boundOrders.set(sent.key, JSON.parse(sent.value).outRepairIds)
  })

  const readUser = (context: Context, token = context.req.header('Authorization') ?? '') =>
    people.ownerOf(token.replace(/^Bearer /, ''))
  const noLine = (context: Context) => context.text('The line is cut', 503)

  app.get('/chat/changes', context => {
    if (server.isCut) return noLine(context)
    const userId = readUser(context)
    if (!userId) return context.text('Unknown token', 401)
    const { world: known = '', after } = context.req.query()
    const spell = (line: string) => line.replaceAll(ownFiles, ownAddress(context.req))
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

  app.post('/chat/:call', async context => {
    if (server.isCut) return noLine(context)
    const userId = readUser(context)
    if (!userId) return context.text('Unknown token', 401)
    const name = context.req.param('call') as CallName
    if (!Object.hasOwn(calls, name)) return context.notFound()
    const address = ownAddress(context.req)
    const { key, sent } = JSON.parse((await context.req.text()).replaceAll(address, ownFiles)) as {
      key: string
      sent: Sent<CallName>
    }
    const reply = JSON.stringify(server.answer(userId, name, sent, key)).replaceAll(ownFiles, address)
    return context.body(reply, 200, { 'Content-Type': 'application/json;charset=UTF-8' })
  })

  // The control page

  type Deed = [title: string, run: (as: string, place: Place, text: string) => void]
  const post = (as: string, place: Place, kind: SampleName, text: string) => {
    const { content, flag } = compose(server, as, place, kind, text)
    calls.send(as, { conversation: place, content, flag, to: [] })
  }
  const many =
    (count: number, minutesAgo: number): Deed[1] =>
    (as, place, text) => {
      for (let index = 1; index <= count; index++) {
        const say = () => post(as, place, 'text', `${text} ${index}`)
        if (minutesAgo) server.at(Date.now() - (minutesAgo - index) * 60_000, say)
        else say()
      }
    }
  const change = ({ target }: Place) => ({ groupId: target, notice: '' }) as const
  const deeds: Record<string, Deed> = {
    ...Object.fromEntries(
      sampleTitles.map(([kind, title]) => [
        kind,
        [`发送${title}`, (as, place, text) => post(as, place, kind, text)] satisfies Deed,
      ]),
    ),
    typing: [
      '正在输入',
      (as, conversation) =>
        calls.send(as, { conversation, content: { type: 91, content: '0' }, flag: 4, to: [] }),
    ],
    read: ['已读', (as, place) => server.read(as, place)],
    recall: [
      '撤回上一条',
      (as, place) => {
        const last = server.messagesOf(as, place).findLast(({ sender, flag }) => sender === as && flag === 3)
        calls.recall(as, { uid: last?.uid ?? refuse('没有可以撤回的消息') })
      },
    ],
    online: ['上线', as => server.setOnline(as, true)],
    offline: ['离线', as => server.setOnline(as, false)],
    burst: ['连发500条', many(500, 0)],
    fill: ['补入10000条历史消息', many(10_000, 30_000)],
    invite: [
      '邀请进群（内容填用户ID）',
      (as, place, text) => calls.addMembers(as, { ...change(place), memberIds: [text] }),
    ],
    remove: [
      '移出群（内容填用户ID）',
      (as, place, text) => calls.kickoffMembers(as, { ...change(place), memberIds: [text] }),
    ],
    rename: [
      '修改群名称',
      (as, place, value) => calls.modifyGroupInfo(as, { ...change(place), type: 0, value }),
    ],
    quit: ['退出群', (as, place) => calls.quitGroup(as, change(place))],
    dismiss: ['解散群', (as, place) => calls.dismissGroup(as, change(place))],
  }

  const { nameOf } = people
  const options = (entries: (readonly [value: string, label: string])[]) =>
    entries.map(([value, label]) => html`<option value="${value}">${label}</option>`)
  const titleOf = (place: Place) =>
    place.type ? (server.groups.get(place.target)?.name ?? place.target) : nameOf(place.target)

  function act(as: string, place: Place, name: string, text: string) {
    const [title, run] = deeds[name] ?? refuse('没有这个操作')
    try {
      run(as, place, text)
    } catch (error) {
      if (error instanceof ChatRefusal) refuse(`聊天服务器拒绝了：${error.code}`)
      throw error
    }
    server.flush()
    return `${nameOf(as)} → ${titleOf(place)}：${title}`
  }

  /** Whoever usually holds a phone is played last. */
  const phones = ['1001-1', '1002-1']
  const players = (ids: string[]) =>
    [...new Set(ids)].toSorted((one, other) => phones.indexOf(one) - phones.indexOf(other))

  control({
    key: 'chat',
    title: '聊天',
    render() {
      const talks = server.talks().slice(0, 12)
      const places = [
        ...['1001-1', '1004-1', '1002-1'].map(id => [`0-0-${id}`, nameOf(id)] as const),
        ...server.groups.all().map(({ target, name = '' }) => [`1-0-${target}`, name] as const),
      ]
      const row = ({ time, sender, place, readers: ids, content }: (typeof talks)[number]) => {
        const [as = sender] = players(ids)
        const partner = ids.find(id => id !== as) ?? as
        const fields = {
          as,
          place: placeKey(place.type ? place : { ...place, target: partner }),
          text: '收到',
        }
        return [
          new Date(time).toLocaleString('zh-CN'),
          place.type ? titleOf(place) : `${nameOf(as)}、${nameOf(partner)}`,
          `${nameOf(sender)}：${digest(content)}`,
          nameOf(as),
          ['typing', 'read', 'text'].map(deed =>
            actionButton('chat/act', deed === 'text' ? '回复' : deeds[deed]![0], { ...fields, deed }),
          ),
        ]
      }
      return html`${actionForm(
        'chat/act',
        '执行',
        html`<select name="as" aria-label="扮演">
            ${options(players(talks.flatMap(({ readers: ids }) => ids)).map(id => [id, `扮演 ${nameOf(id)}（${id}）`]))}
          </select>
          <select name="place" aria-label="对话">
            ${options(places.map(([key, label]) => [key, `对 ${label}`]))}
          </select>
          <select name="deed" aria-label="操作">
            ${options(Object.entries(deeds).map(([key, [title]]) => [key, title]))}
          </select>
          <input name="text" placeholder="内容" value="好的，马上到" />`,
      )}
      ${table(
        ['聊天服务器'],
        [
          [
            [
              server.isCut ? actionButton('chat/connect', '恢复连接') : actionButton('chat/cut', '断开连接'),
              actionButton('chat/refuse', '拒绝下一条消息'),
            ],
          ],
        ],
      )}
      ${table(['时间', '对话', '最近一条', '扮演', ''], talks.map(row))}`
    },
    actions: {
      act: ({ as, place, deed, text }) => act(as, readPlace(place), deed, text || '好的，马上到'),
      cut() {
        server.cut(true)
        return '聊天服务器已断开，恢复之前没有人能收发消息'
      },
      connect() {
        server.cut(false)
        return '聊天服务器已恢复'
      },
      refuse() {
        server.refuseNext()
        return '下一条消息会被聊天服务器拒绝'
      },
    },
  })
}
