import { randomUUID } from 'node:crypto'
import { utf8_to_b64 } from '@/vesk/base64'
import {
  isNewer,
  placeKey,
  placeOf,
  readPlace,
  timeOf,
  uidAt,
  type Batch,
  type CallName,
  type Changes,
  type Group,
  type Members,
  type Place,
  type Reply,
  type Sent,
  type ServerCalls,
  type Setting,
  type WireMessage,
} from '@/vesk/browser/wire'
import { ErrorCode, MessageContentType, PersistFlag, UserSettingScope } from '@/vesk/codes'
import { toBinary } from '@/vesk/contents/binary'
import type { MessagePayload } from '@/vesk/contents/MessageContent'
import { ConversationType } from '@/vesk/conversation'
import { GroupMemberType, ModifyGroupInfoType } from '@/vesk/models/groups'
import type { World } from '../world'
import { createPeople, fileTransfer, repairerAccount } from './people'

/** Somebody asks for what he may not do; `code` is one of `ErrorCode`. */
export class ChatRefusal extends Error {
  constructor(readonly code: number) {
    super(`refused: ${code}`)
  }
}
const refuse = (code: number): never => {
  throw new ChatRefusal(code)
}

interface StoredMessage extends Omit<WireMessage, 'conversation'> {
  /** As the sender sees it. */
  conversation: Place
  /** The only ones who get it; empty means everybody. */
  to: string[]
}

type Kind = 'group' | 'members' | 'message' | 'setting' | 'read' | 'delivered' | 'online'

/** What has changed for one person, in order: names of things, for what counts is how they are when he asks. */
interface Feed {
  log: [kind: Kind, id: string][]
  /** Each open line of his; called when the log has grown. */
  lines: Set<() => void>
  signals: WireMessage[]
}

const batchSize = 100
/** Who is further behind gets everything anew, with so many messages of each conversation. */
const longestLog = 1500
const newest = 40
const breath = 15_000

const { Normal, Manager, Owner } = GroupMemberType
const { UserSettingConversationReaded: readScope } = UserSettingScope

/** The text of a group's notification is written by each phone; here stands what happened. */
export const notice = (type: number, record: object): MessagePayload => ({
  type,
  binaryContent: toBinary(record),
  mentionedType: 0,
  mentionedTargets: [],
})

/** An edited sandbox starts afresh, beside the former one: whoever listens to that hears no more than its end. */
const openLines = globalThis as { chatLines?: Set<() => void> }
for (const close of openLines.chatLines ?? []) close()
const allLines = (openLines.chatLines = new Set())

/** A chat server in memory: it hands on messages, keeps them, and knows what each person has seen. */
export function createChatServer(world: World) {
  const id = randomUUID()
  const people = createPeople(world)
  const feeds = new Map<string, Feed>()
  const messages = new Map<string, StoredMessage>()
  /** By conversation, where a chat of two is one, oldest first. */
  const rooms = new Map<string, StoredMessage[]>()
  const groups = new Map<string, Group>()
  const members = new Map<string, Members['members']>()
  const settings = new Map<string, Map<string, Setting>>()
  /** Until when messages have reached each person. */
  const delivered = new Map<string, number>()
  /** Absent for people whom nobody has seen yet. */
  const online = new Map<string, boolean>()
  const replies = new Map<string, Reply>()
  let count = 0
  let latest = 0
  /** What is seeded has happened long ago. */
  let past: number | undefined
  let isCut = false
  let refusesNext = false

  const feedOf = (userId: string) => {
    const feed = feeds.get(userId) ?? { log: [], lines: new Set(), signals: [] }
    feeds.set(userId, feed)
    return feed
  }
  function tell(userIds: Iterable<string>, kind: Kind, thing: string) {
    for (const userId of userIds) feedOf(userId).log.push([kind, thing])
  }
  /** Hands on what has gathered. */
  function flush() {
    for (const { lines } of feeds.values()) for (const send of lines) send()
  }

  // Who sees what

  const memberIds = (groupId: string) => (members.get(groupId) ?? []).map(({ memberId }) => memberId!)
  const isGroup = ({ type }: Place) => type === ConversationType.Group

  const roomOf = (userId: string, place: Place) =>
    isGroup(place) ? placeKey(place) : [userId, place.target].toSorted().join(' ')

  /** A chat of two bears for each of them the other one's name. */
  const seenBy = (userId: string, sender: string, place: Place) =>
    isGroup(place) || sender === userId ? place : placeOf({ ...place, target: sender })

  const readersOf = (sender: string, place: Place, to: string[] = []) => {
    const all = isGroup(place) ? memberIds(place.target) : [sender, place.target]
    return new Set(to.length ? [sender, ...all.filter(one => to.includes(one))] : all)
  }

  function viewOf(userId: string, stored: StoredMessage): WireMessage {
    const { to: _, key, conversation, ...message } = stored
    const isOwn = message.sender === userId
    return { ...message, conversation: seenBy(userId, message.sender, conversation), ...(isOwn && { key }) }
  }

  const groupsOf = (userId: string) =>
    [...groups.keys()].filter(groupId => memberIds(groupId).includes(userId))

  function placesOf(userId: string) {
    const places = new Map<string, Place>()
    for (const [room, [first]] of rooms) {
      if (!first) continue
      const { sender, conversation } = first
      const isMine = isGroup(conversation)
        ? memberIds(conversation.target).includes(userId)
        : room.split(' ').includes(userId)
      if (isMine) places.set(room, seenBy(userId, sender, conversation))
    }
    return places
  }

  const messagesOf = (userId: string, room: string) =>
    (rooms.get(room) ?? []).filter(({ to, sender }) => !to.length || sender === userId || to.includes(userId))

  const readDt = (userId: string, place: Place) =>
    timeOf(settings.get(userId)?.get(`${readScope} ${placeKey(place)}`)?.value ?? '0')

  const onlineState = (userId: string) => ({
    userId,
    states: online.has(userId)
      ? [{ platform: 2, state: online.get(userId) ? 0 : 1, lastSeen: Date.now() }]
      : [],
  })

  function readMark(reader: string, viewer: string, place: Place) {
    const own = isGroup(place) ? place : placeOf({ ...place, target: viewer })
    return { userId: reader, conversation: place, readDt: readDt(reader, own) }
  }

  const personsOf = (userId: string) =>
    new Set([
      userId,
      fileTransfer,
      ...people.colleagues(userId),
      ...world.repairers.map(({ userId: id }) => repairerAccount(id)),
      ...groupsOf(userId).flatMap(memberIds),
    ])

  const personRecords = (userIds: Iterable<string>) =>
    [...userIds].map(people.get).filter(person => person !== undefined)

  /** How the named things are now, for this person. */
  function collect(userId: string, log: Feed['log']): Changes {
    const changes = {
      users: [],
      groups: [],
      members: [],
      settings: [],
      messages: [],
      deleted: [],
      reads: [],
      delivered: [],
      online: [],
    } satisfies Changes as Required<Omit<Changes, 'friends' | 'signals'>>
    const take: Record<Kind, (thing: string) => void> = {
      group: groupId => {
        if (groups.has(groupId)) changes.groups.push(groups.get(groupId)!)
      },
      members(groupId) {
        changes.members.push({ groupId, members: members.get(groupId) ?? [] })
        changes.users.push(...personRecords(memberIds(groupId)))
      },
      message(uid) {
        const message = messages.get(uid)
        if (message) changes.messages.push(viewOf(userId, message))
        else changes.deleted.push(uid)
      },
      setting: name => changes.settings.push(settings.get(userId)!.get(name)!),
      read(thing) {
        const [reader, ...place] = thing.split(' ')
        changes.reads.push(readMark(reader, userId, readPlace(place.join(' '))))
      },
      delivered: key => changes.delivered.push({ key, value: delivered.get(key) ?? 0 }),
      online: other => changes.online.push(onlineState(other)),
    }
    for (const name of new Set(log.map(entry => entry.join('\0')))) {
      const [kind, thing] = name.split('\0') as [Kind, string]
      take[kind](thing)
    }
    return Object.fromEntries(Object.entries(changes).filter(([, list]) => list.length))
  }

  function everything(userId: string): Changes {
    const places = [...placesOf(userId)]
    const persons = personsOf(userId)
    return {
      users: personRecords(persons),
      friends: [...people.colleagues(userId), ...people.repairmen(userId)],
      groups: groupsOf(userId).map(groupId => groups.get(groupId)!),
      members: groupsOf(userId).map(groupId => ({ groupId, members: members.get(groupId)! })),
      settings: [...(settings.get(userId)?.values() ?? [])],
      messages: places.flatMap(([room, place]) => {
        const all = messagesOf(userId, room)
        const mark = settings.get(userId)?.get(`${readScope} ${placeKey(place)}`)?.value ?? '0'
        const unread = all.length - all.findIndex(({ uid }) => isNewer(uid, mark))
        // More than 99 unread ones look alike.
        const wanted = Math.max(newest, Math.min(unread <= all.length ? unread : 0, 100))
        return all.slice(-wanted).map(message => viewOf(userId, message))
      }),
      reads: places.flatMap(([, place]) =>
        (isGroup(place) ? memberIds(place.target) : [place.target])
          .filter(reader => reader !== userId)
          .map(reader => readMark(reader, userId, place)),
      ),
      delivered: [...delivered].filter(([key]) => persons.has(key)).map(([key, value]) => ({ key, value })),
      online: [...persons].map(onlineState),
    }
  }

  // Lines

  function setOnline(userId: string, isOnline: boolean) {
    if (Boolean(online.get(userId)) === isOnline) return
    online.set(userId, isOnline)
    tell(
      [...feeds.keys()].filter(other => other !== userId && personsOf(other).has(userId)),
      'online',
      userId,
    )
    if (isOnline) reach(userId)
    flush()
  }

  /** What others have written has reached this person. */
  function reach(userId: string) {
    const senders = new Set<string>()
    const last = delivered.get(userId) ?? 0
    for (const [room] of placesOf(userId))
      for (const { sender, time } of messagesOf(userId, room).toReversed()) {
        if (time <= last) break
        if (sender !== userId) senders.add(sender)
      }
    if (!senders.size) return
    delivered.set(userId, latest)
    tell(senders, 'delivered', userId)
  }

  /** Everything that happens to this person, line by line, until he goes; `spell` has the last word on each line. */
  function open(userId: string, from: { world: string; next: number }, spell: (line: string) => string) {
    const feed = feedOf(userId)
    const encoder = new TextEncoder()
    let next = from.world === id && from.next <= feed.log.length ? from.next : -1
    let isFirst = true
    let timer: ReturnType<typeof setInterval>
    let leave = () => {}
    return new ReadableStream<Uint8Array>({
      start(controller) {
        const write = (line: object | '') =>
          controller.enqueue(encoder.encode(`${line && spell(JSON.stringify(line))}\n`))
        const batch = (changes: Changes, rest: Partial<Batch> = {}): Batch => ({
          world: id,
          next,
          more: next < feed.log.length,
          time: Date.now(),
          ...changes,
          ...rest,
        })
        function send() {
          if (next < 0 || feed.log.length - next > longestLog) {
            next = feed.log.length
            isFirst = false
            write(batch(everything(userId), { isWhole: true }))
          }
          while (next < feed.log.length || isFirst) {
            const entries = feed.log.slice(next, next + batchSize)
            next += entries.length
            isFirst = false
            write(batch(collect(userId, entries)))
          }
          if (feed.signals.length) write(batch({ signals: feed.signals }))
        }
        leave = () => {
          clearInterval(timer)
          feed.lines.delete(send)
          closers.delete(close)
          allLines.delete(close)
          // A line that comes back at once was never away.
          if (!feed.lines.size) setTimeout(() => feed.lines.size || setOnline(userId, false), 3000)
        }
        const close = () => {
          leave()
          controller.close()
        }
        closers.add(close)
        allLines.add(close)
        timer = setInterval(() => write(''), breath)
        send()
        feed.lines.add(send)
        setOnline(userId, true)
        reach(userId)
      },
      cancel: () => leave(),
    })
  }
  const closers = new Set<() => void>()

  // What people do

  interface PostOptions {
    flag?: number
    to?: string[]
    key?: string
  }

  function post(sender: string, conversation: Place, content: MessagePayload, options: PostOptions = {}) {
    const { flag = PersistFlag.Persist_And_Count, to = [], key } = options
    const time = past ?? (latest = Math.max(latest, Date.now()))
    // An address on the sender's phone says nothing to others.
    const { localMediaPath: _, ...rest } = content
    const uid = String(uidAt(time, ++count))
    const message: StoredMessage = {
      uid,
      time,
      sender,
      conversation,
      content: rest,
      flag,
      edition: 0,
      key,
      to,
    }
    const readers = readersOf(sender, conversation, to)
    if (flag === PersistFlag.No_Persist || flag === PersistFlag.Transparent) {
      readers.delete(sender)
      for (const reader of readers) {
        const feed = feedOf(reader)
        feed.signals = [viewOf(reader, message)]
        for (const send of feed.lines) send()
        feed.signals = []
      }
      return message
    }
    messages.set(uid, message)
    const room = roomOf(sender, conversation)
    const list = rooms.get(room) ?? []
    rooms.set(room, list)
    list.splice(list.findLastIndex(one => !isNewer(one.uid, uid)) + 1, 0, message)
    tell(readers, 'message', uid)
    for (const reader of readers) if (reader !== sender && online.get(reader)) reach(reader)
    return message
  }

  function change(uid: string, content: MessagePayload, flag: number) {
    const message = messages.get(uid) ?? refuse(ErrorCode.kEcServerNotExist)
    Object.assign(message, { content, flag, edition: message.edition + 1 })
    tell(readersOf(message.sender, message.conversation, message.to), 'message', uid)
  }

  function recall(operator: string, uid: string) {
    const message = messages.get(uid) ?? refuse(ErrorCode.kEcServerNotExist)
    const { sender, conversation, content, time } = message
    if (sender !== operator && !(isGroup(conversation) && manages(operator, conversation.target)))
      refuse(ErrorCode.kEcServerNotRight)
    const { type, searchableContent, content: text, extra } = content
    const original = { s: sender, t: type, sc: searchableContent, c: text, e: extra, ts: time }
    const recalled: MessagePayload = {
      type: MessageContentType.RecallMessage_Notification,
      content: operator,
      binaryContent: utf8_to_b64(uid),
      extra: JSON.stringify(original),
    }
    change(uid, recalled, PersistFlag.Persist)
  }

  function remove(userId: string, uid: string) {
    const message = messages.get(uid) ?? refuse(ErrorCode.kEcServerNotExist)
    const readers = readersOf(message.sender, message.conversation, message.to)
    if (!readers.has(userId)) refuse(ErrorCode.kEcServerNotRight)
    const room = roomOf(message.sender, message.conversation)
    messages.delete(uid)
    rooms.set(
      room,
      rooms.get(room)!.filter(one => one !== message),
    )
    tell(readers, 'message', uid)
  }

  function set(userId: string, scope: number, key: string, value: string) {
    const name = `${scope} ${key}`
    const own = settings.get(userId) ?? new Map<string, Setting>()
    settings.set(userId, own)
    const updateDt = Math.max(Date.now(), (own.get(name)?.updateDt ?? 0) + 1)
    own.set(name, { scope, key, value, updateDt })
    tell([userId], 'setting', name)
    if (scope !== readScope) return
    const place = readPlace(key)
    for (const other of readersOf(userId, place))
      if (other !== userId) tell([other], 'read', `${userId} ${placeKey(seenBy(other, userId, place))}`)
  }

  /** Reads a conversation to its end. */
  function read(userId: string, place: Place) {
    const last = messagesOf(userId, roomOf(userId, place)).at(-1)
    if (last) set(userId, readScope, placeKey(place), last.uid)
  }

  // Groups

  const groupPlace = (groupId: string) => placeOf({ type: ConversationType.Group, target: groupId, line: 0 })
  const memberOf = (userId: string, groupId: string) =>
    members.get(groupId)?.find(({ memberId }) => memberId === userId) ?? refuse(ErrorCode.kEcServerNotInGroup)
  const manages = (userId: string, groupId: string) =>
    ([Manager, Owner] as unknown[]).includes(memberOf(userId, groupId).type)
  const checkManager = (userId: string, groupId: string) =>
    manages(userId, groupId) || refuse(ErrorCode.kEcServerNotRight)

  /** A change that the group reads about. */
  function announce(
    userId: string,
    groupId: string,
    given: MessagePayload | '',
    type: number,
    record: object,
  ) {
    const content = given || notice(type, { g: groupId, ...record })
    return post(userId, groupPlace(groupId), content, { flag: PersistFlag.Persist })
  }

  function setMembers(groupId: string, list: Members['members'], told = memberIds(groupId)) {
    const time = Date.now()
    members.set(groupId, list)
    groups.set(groupId, { ...groups.get(groupId)!, memberCount: list.length, memberUpdateDt: time })
    const everybody = new Set([...told, ...memberIds(groupId)])
    tell(everybody, 'members', groupId)
    tell(everybody, 'group', groupId)
  }
  const newMember = (groupId: string, memberId: string, type: number = Normal) => ({
    groupId,
    memberId,
    alias: '',
    type,
    createDt: Date.now(),
  })

  const fields = {
    [ModifyGroupInfoType.Modify_Group_Name]: ['name', MessageContentType.ChangeGroupName_Notification],
    [ModifyGroupInfoType.Modify_Group_Portrait]: [
      'portrait',
      MessageContentType.ChangeGroupPortrait_Notification,
    ],
    [ModifyGroupInfoType.Modify_Group_Extra]: ['extra', MessageContentType.ModifyGroupExtra_Notification],
    [ModifyGroupInfoType.Modify_Group_Mute]: ['mute', MessageContentType.MuteGroup_Notification],
    [ModifyGroupInfoType.Modify_Group_JoinType]: ['joinType', MessageContentType.ChangeJoinType_Notification],
    [ModifyGroupInfoType.Modify_Group_PrivateChat]: [
      'privateChat',
      MessageContentType.ChangePrivateChat_Notification,
    ],
  } as Record<number, [field: string, notification: number] | undefined>

  /** What a person may do, as his own client asks for it and as the control page plays it. */
  const calls: {
    [N in CallName]: (userId: string, sent: Sent<N>, key?: string) => ReturnType<ServerCalls[N]>
  } = {
    send(userId, { conversation, content, flag, to }, key) {
      if (refusesNext && flag !== PersistFlag.Transparent) {
        refusesNext = false
        refuse(ErrorCode.kEcServerForbidden_send_msg)
      }
      if (isGroup(conversation)) {
        const { type } = memberOf(userId, conversation.target)
        if (groups.get(conversation.target)?.mute && type === Normal)
          refuse(ErrorCode.kEcServerForbidden_send_msg)
      } else if (!people.get(conversation.target)) refuse(ErrorCode.kEcServerNotExist)
      post(userId, placeOf(conversation), content, { flag, to, key })
    },
    recall: (userId, { uid }) => recall(userId, uid),
    deleteMessage: (userId, { uid }) => remove(userId, uid),
    set: (userId, { scope, key, value }) => set(userId, scope, key, value),
    history(userId, { conversation, before, count: size, types }) {
      if (isGroup(conversation)) memberOf(userId, conversation.target)
      return messagesOf(userId, roomOf(userId, conversation))
        .filter(({ uid, content }) => {
          const isWanted = !types.length || types.includes(content.type!)
          return isWanted && (before === '0' || isNewer(before, uid))
        })
        .slice(-size)
        .map(message => viewOf(userId, message))
    },
    watch: (_, { type, targets }) =>
      (type === ConversationType.Group ? targets.flatMap(memberIds) : targets).map(onlineState),

    createGroup(userId, { groupId, type, name, portrait, extra, memberIds: others, notice: given }) {
      const target = groupId || `g${uidAt(Date.now(), ++count)}`
      if (groups.has(target)) refuse(ErrorCode.kEcServerGroupAlreadyExist)
      const time = Date.now()
      groups.set(target, { target, name, portrait, extra, type, owner: userId, updateDt: time })
      const invited = new Set([userId, ...others.filter(people.get)])
      setMembers(
        target,
        [...invited].map(member => newMember(target, member, member === userId ? Owner : Normal)),
      )
      announce(userId, target, given, MessageContentType.CreateGroup_Notification, { n: name, o: userId })
      return target
    },
    addMembers(userId, { groupId, memberIds: added, notice: given }) {
      memberOf(userId, groupId)
      const { joinType } = groups.get(groupId)!
      if (joinType === 2) checkManager(userId, groupId)
      const known = memberIds(groupId)
      const invited = added.filter(one => people.get(one) && !known.includes(one))
      if (!invited.length) return
      // What was said before is no news to them.
      for (const one of invited) read(one, groupPlace(groupId))
      setMembers(groupId, [...members.get(groupId)!, ...invited.map(one => newMember(groupId, one))])
      const record = { o: userId, ms: invited }
      announce(userId, groupId, given, MessageContentType.AddGroupMember_Notification, record)
    },
    kickoffMembers(userId, { groupId, memberIds: removed, notice: given }) {
      checkManager(userId, groupId)
      const record = { ms: removed, o: userId }
      announce(userId, groupId, given, MessageContentType.KickOffGroupMember_Notification, record)
      setMembers(
        groupId,
        members.get(groupId)!.filter(({ memberId }) => !removed.includes(memberId!)),
      )
    },
    quitGroup(userId, { groupId, notice: given }) {
      const { type } = memberOf(userId, groupId)
      announce(userId, groupId, given, MessageContentType.QuitGroup_Notification, { o: userId })
      const rest = members.get(groupId)!.filter(({ memberId }) => memberId !== userId)
      // A group without an owner could never be changed again.
      if (type === Owner && rest[0]) {
        rest[0] = { ...rest[0], type: Owner }
        groups.set(groupId, { ...groups.get(groupId)!, owner: rest[0].memberId! })
      }
      setMembers(groupId, rest)
    },
    dismissGroup(userId, { groupId, notice: given }) {
      if (memberOf(userId, groupId).type !== Owner) refuse(ErrorCode.kEcServerNotRight)
      announce(userId, groupId, given, MessageContentType.DismissGroup_Notification, { o: userId })
      setMembers(groupId, [])
      groups.delete(groupId)
    },
    modifyGroupInfo(userId, { groupId, type, value, notice: given }) {
      checkManager(userId, groupId)
      const [field, notification] = fields[type] ?? refuse(ErrorCode.kEcServerInvalidParameter)
      const group = groups.get(groupId)!
      const isNumber = ['mute', 'joinType', 'privateChat'].includes(field)
      const changed = { [field]: isNumber ? Number(value) : value, updateDt: Date.now() }
      groups.set(groupId, { ...group, ...changed })
      tell(memberIds(groupId), 'group', groupId)
      announce(userId, groupId, given, notification, { n: value, o: userId })
    },
    modifyGroupAlias(userId, { groupId, alias, notice: given }) {
      const member = memberOf(userId, groupId)
      setMembers(
        groupId,
        members.get(groupId)!.map(one => (one === member ? { ...one, alias } : one)),
      )
      const record = { n: alias, o: userId }
      announce(userId, groupId, given, MessageContentType.ModifyGroupAlias_Notification, record)
    },
  }

  return {
    people,
    calls,
    groups,
    memberIds,
    messagesOf: (userId: string, place: Place) => messagesOf(userId, roomOf(userId, place)),
    post,
    read,
    flush,
    open,
    setOnline,

    /** Answers a client's question; the same key gets the same answer, whatever became of the first one. */
    answer<N extends CallName>(userId: string, name: N, sent: Sent<N>, key: string): Reply<N> {
      const known = replies.get(`${userId} ${key}`)
      if (known) return known as Reply<N>
      const { log } = feedOf(userId)
      const start = log.length
      let reply: Reply<N>
      try {
        const given = calls[name](userId, sent, key)
        reply = { given, changes: collect(userId, log.slice(start)) }
      } catch (error) {
        if (!(error instanceof ChatRefusal)) throw error
        reply = { error: error.code }
      }
      if (name !== 'history' && name !== 'watch') replies.set(`${userId} ${key}`, reply)
      flush()
      return reply
    },

    /** The last message of each conversation, the newest first. */
    latest: () =>
      [...rooms.values()]
        .flatMap(list => list.at(-1) ?? [])
        .toSorted((one, other) => other.time - one.time)
        .slice(0, 12)
        .map(({ sender, conversation: place, to, time, content }) => ({
          sender,
          place,
          time,
          content,
          people: [...readersOf(sender, place, to)],
        })),

    /** Lets something happen at an earlier time. */
    at<T>(time: number, run: () => T) {
      past = time
      try {
        return run()
      } finally {
        past = undefined
      }
    },

    get isCut() {
      return isCut
    },
    cut(value: boolean) {
      isCut = value
      if (isCut) for (const close of closers) close()
    },
    refuseNext: () => void (refusesNext = true),
  }
}

export type ChatServer = ReturnType<typeof createChatServer>
