/*
 * Builds the chat section of the sandbox's control page and carries out what is clicked there. A
 * table of deeds maps each name to a title and a function that acts on the chat server as a given
 * person. render offers these deeds in a form and as quick buttons beside the twelve first talks,
 * and both lead to the action act. act looks up the deed, runs it, flushes the server and returns
 * a sentence for the page, while refusals by the chat server are turned into refusals of the page.
 */
import { html } from 'hono/html'
import { placeKey, readPlace, type Place } from '@/vesk/browser/wire'
import { MessageContentType, PersistFlag } from '@/vesk/codes'
import type { Backend } from '../backend'
import { actionButton, actionForm, table } from '../controlPage'
import { refuse } from '../envelope'
import { ChatRefusal } from './refusal'
import { compose, digest, sampleTitles, type SampleName } from './samples'
import type { ChatServer } from './server'

type Deed = [title: string, run: (as: string, place: Place, text: string) => void]

/** The part of the control page where everybody else in the chat can be played, and the line be cut. */
export function chatControls({ control }: Backend, server: ChatServer) {
  const { people, calls } = server
  // compose decides from the kind which content and flag to use, so sample deeds need no more than
  // a kind and a text.
  const post = (as: string, place: Place, kind: SampleName, text: string) => {
    const { content, flag } = compose(server, as, place, kind, text)
    calls.send(as, { conversation: place, content, flag, to: [] })
  }
  // Sends numbered copies of a text, such as "x 1" to "x 500". With minutesAgo they are backdated
  // one minute apart, oldest first: for 10,000 from 30,000, the first lies 29,999 minutes back and
  // the last 20,000. With 0 they carry the present time.
  const many =
    (count: number, minutesAgo: number): Deed[1] =>
    (as, place, text) => {
      for (let index = 1; index <= count; index++) {
        const say = () => post(as, place, 'text', `${text} ${index}`)
        if (minutesAgo) server.at(Date.now() - (minutesAgo - index) * 60_000, say)
        else say()
      }
    }
  // An empty notice leaves the wording to the group calls, which then build the notification
  // themselves.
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
        calls.send(as, {
          conversation,
          content: { type: MessageContentType.Typing, content: '0' },
          flag: PersistFlag.Transparent,
          to: [],
        }),
    ],
    read: ['已读', (as, place) => server.read(as, place)],
    recall: [
      '撤回上一条',
      (as, place) => {
        // Only ordinary messages by the same person qualify. Typing signals and group
        // notifications carry other flags and are passed over.
        const last = server
          .messagesOf(as, place)
          .findLast(({ sender, flag }) => sender === as && flag === PersistFlag.Persist_And_Count)
        // refuse throws, so recall isn't reached when no message was found.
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
      // The chat server's own refusal becomes one that the control page can show with its code.
      // Other errors are real failures and go on unchanged.
      if (error instanceof ChatRefusal) refuse(`聊天服务器拒绝了：${error.code}`)
      throw error
    }
    // Reached only when the deed succeeded, and done before the page gets its answer.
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
        // The suggested player is the first by that order, or the sender if the talk has no
        // readers.
        const [as = sender] = players(ids)
        const partner = ids.find(id => id !== as) ?? as
        // In a talk between two, the target depends on who speaks. If 1001-1 wrote to 1004-1 and
        // 1004-1 is played, the answer must go to 1001-1, so the target is replaced; a group's
        // place stays as it is.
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
      // An empty text field falls back to the words that the form suggests.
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
