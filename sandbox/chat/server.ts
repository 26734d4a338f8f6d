/*
 * Holds all messages, settings, read marks and online states in memory and decides who gets to see
 * what. A client's call enters through `answer`, runs in `calls` and changes the state; `note`
 * then records in the log of each person concerned only which thing has changed. `flush` makes the
 * open streams come back to `collect`, which looks up how these things are now. State therefore
 * has to change before the flush, and whoever uses `calls`, `post` or `read` directly has to flush
 * for open streams to hear of it at once. Passing messages skip the log and go out as signals.
 */
import { randomUUID } from 'node:crypto'
import { utf8_to_b64 } from '@/vesk/base64'
import {
  isNewer,
  placeKey,
  placeOf,
  readPlace,
  timeOf,
  uidAt,
  type CallName,
  type Changes,
  type Place,
  type Reply,
  type Sent,
  type ServerCalls,
  type Setting,
  type WireMessage,
} from '@/vesk/browser/wire'
import { ErrorCode, MessageContentType, PersistFlag, UserSettingScope } from '@/vesk/codes'
import type { MessagePayload } from '@/vesk/contents/MessageContent'
import { ConversationType } from '@/vesk/conversation'
import type { World } from '../world'
import { createGroups } from './groups'
import { createLines, type Kind, type Log } from './lines'
import { createPeople, fileTransfer, repairerAccount } from './people'
import { ChatRefusal, refuse } from './refusal'

/** What a person may do, as his own client asks for it and as the control page plays it. */
export type Calls = {
  /**
   * The acting person is an argument of its own, apart from `sent`, so a client can't name
   * somebody else in what it sends.
   */
  [N in CallName]: (userId: string, sent: Sent<N>, key?: string) => ReturnType<ServerCalls[N]>
}

interface StoredMessage extends Omit<WireMessage, 'conversation'> {
  /** As the sender sees it. */
  conversation: Place
  /** The only ones who get it; empty means everybody. */
  to: string[]
}

/** Whoever gets everything anew gets so many messages of each conversation; more than 99 unread ones look alike. */
const newest = 40
const mostUnread = 100

/**
 * A read mark is an ordinary setting in this scope: the key is the conversation, the value the uid
 * of the last message read.
 */
const readScope = UserSettingScope.UserSettingConversationReaded
const isGroup = ({ type }: Place) => type === ConversationType.Group
const isPassing = (flag: number) => flag === PersistFlag.No_Persist || flag === PersistFlag.Transparent

/** A chat server in memory: it hands on messages, keeps them, and knows what each person has seen. */
export function createChatServer(world: World) {
  const people = createPeople(world)
  // By uid. The rooms hold the same objects, so a change in place shows in both, but a removal has
  // to be made in both.
  const messages = new Map<string, StoredMessage>()
  /** By conversation, where a chat of two is one, oldest first. */
  const rooms = new Map<string, StoredMessage[]>()
  // By user id, then by scope and key joined with a space.
  const settings = new Map<string, Map<string, Setting>>()
  /** Until when messages have reached each person. */
  const delivered = new Map<string, number>()
  /** Absent for people whom nobody has seen yet. */
  const online = new Map<string, boolean>()
  const replies = new Map<string, Reply>()
  // Goes into each uid beside the time, as several messages may fall into one millisecond.
  let count = 0
  let latest = 0
  /** What is seeded has happened long ago. */
  let past: number | undefined
  let isCut = false
  let refusesNext = false

  // The fresh id makes clients of an earlier run start anew. The functions handed over use
  // constants that are set further down, so nothing may call them before this function has got
  // there.
  const lines = createLines({ world: randomUUID(), collect, everything, present, setOnline })
  const { note, flush } = lines
  // Never goes back between live calls, even if the system clock does. Seeded times don't touch
  // `latest`.
  const now = () => past ?? (latest = Math.max(latest, Date.now()))
  const groups = createGroups({ people, now, note, post, read })
  const { memberIds } = groups

  // Who sees what

  const roomOf = (userId: string, place: Place) =>
    isGroup(place) ? placeKey(place) : [userId, place.target].toSorted().join(' ')

  /** A chat of two has a different `target` for each of them: the other one. */
  const seenBy = (userId: string, sender: string, place: Place) =>
    isGroup(place) || sender === userId ? place : placeOf({ ...place, target: sender })

  // The sender always belongs to them, and `to` can only narrow the rest: with members a, b and c,
  // a message from a to b and x is for a and b. The set also makes a chat with oneself one reader.
  const readersOf = (sender: string, place: Place, to: string[] = []) => {
    const all = isGroup(place) ? memberIds(place.target) : [sender, place.target]
    return new Set(to.length ? [sender, ...all.filter(one => to.includes(one))] : all)
  }

  // Takes off `to`, which no client is told, and leaves `key` to the sender alone.
  function viewOf(userId: string, stored: StoredMessage): WireMessage {
    const { to: _, key, conversation, ...message } = stored
    const isOwn = message.sender === userId
    return { ...message, conversation: seenBy(userId, message.sender, conversation), ...(isOwn && { key }) }
  }

  // Looks at `to` but not at membership; the `history` call turns to `groups.memberOf` before it
  // comes here.
  const messagesOf = (userId: string, place: Place) =>
    (rooms.get(roomOf(userId, place)) ?? []).filter(
      ({ to, sender }) => !to.length || sender === userId || to.includes(userId),
    )

  // The first message of a room stands for the whole conversation. A room emptied by deletions has
  // none and drops out.
  const placesOf = (userId: string) =>
    [...rooms.values()]
      .flatMap(([first]) => first ?? [])
      .filter(({ sender, conversation }) => readersOf(sender, conversation).has(userId))
      .map(({ sender, conversation }) => seenBy(userId, sender, conversation))

  const personsOf = (userId: string) =>
    new Set([
      userId,
      fileTransfer,
      ...people.colleagues(userId),
      ...world.repairers.map(({ userId: id }) => repairerAccount(id)),
      ...groups.ofUser(userId).flatMap(({ target }) => memberIds(target)),
    ])
  const recordsOf = (userIds: Iterable<string>) =>
    [...userIds].map(people.get).filter(person => person !== undefined)

  const onlineState = (userId: string) => ({
    userId,
    states: online.has(userId)
      ? [{ platform: 2, state: online.get(userId) ? 0 : 1, lastSeen: Date.now() }]
      : [],
  })

  // '0' stands for nothing read yet, so every message counts as newer.
  const readUntil = (userId: string, place: Place) =>
    settings.get(userId)?.get(`${readScope} ${placeKey(place)}`)?.value ?? '0'

  /** How far somebody else has read one of this person's conversations. */
  function readMark(viewer: string, reader: string, place: Place) {
    // The reader's marks are stored from his side. If a asks how far b has read their chat, the
    // place has target b, but b's mark lies under target a.
    const own = isGroup(place) ? place : placeOf({ ...place, target: viewer })
    return { userId: reader, conversation: place, readDt: timeOf(readUntil(reader, own)) }
  }

  function collect(userId: string, log: Log): Changes {
    // Ten changes to one message within a batch become one entry, as only its present state is
    // sent.
    const ids = (kind: Kind) => [...new Set(log.filter(([one]) => one === kind).map(([, id]) => id))]
    const uids = ids('message')
    const groupIds = ids('members')
    // A noted message that is gone by now is listed under `deleted` instead. For a change of
    // members the records of all of them come along, so that a client can name them.
    const changes: Changes = {
      users: recordsOf(new Set(groupIds.flatMap(memberIds))),
      groups: ids('group').flatMap(groupId => groups.get(groupId) ?? []),
      members: groupIds.map(groupId => ({ groupId, members: groups.membersOf(groupId) })),
      settings: ids('setting').map(name => settings.get(userId)!.get(name)!),
      messages: uids.flatMap(uid => (messages.has(uid) ? viewOf(userId, messages.get(uid)!) : [])),
      deleted: uids.filter(uid => !messages.has(uid)),
      reads: ids('read').map(id => {
        // The counterpart of the line in `set` that joins reader and place; both must use the same
        // separator.
        const [reader, place] = id.split('\n')
        return readMark(userId, reader, readPlace(place))
      }),
      delivered: ids('delivered').map(key => ({ key, value: delivered.get(key)! })),
      online: ids('online').map(onlineState),
    }
    return Object.fromEntries(Object.entries(changes).filter(([, list]) => list.length))
  }

  function everything(userId: string): Changes {
    const places = placesOf(userId)
    const persons = personsOf(userId)
    const own = groups.ofUser(userId)
    return {
      users: recordsOf(persons),
      friends: [...people.colleagues(userId), ...people.repairmen(userId)],
      groups: own,
      members: own.map(({ target }) => ({ groupId: target, members: groups.membersOf(target) })),
      settings: [...(settings.get(userId)?.values() ?? [])],
      messages: places.flatMap(place => {
        const all = messagesOf(userId, place)
        const unread = all.filter(({ uid }) => isNewer(uid, readUntil(userId, place))).length
        // At least 40 and at most 100: 10 unread messages give 40, 70 give 70 and 500 give 100.
        return all
          .slice(-Math.max(newest, Math.min(unread, mostUnread)))
          .map(message => viewOf(userId, message))
      }),
      reads: places.flatMap(place =>
        (isGroup(place) ? memberIds(place.target) : [place.target])
          .filter(reader => reader !== userId)
          .map(reader => readMark(userId, reader, place)),
      ),
      delivered: [...delivered].filter(([key]) => persons.has(key)).map(([key, value]) => ({ key, value })),
      ...present(userId),
    }
  }

  function present(userId: string): Changes {
    return { online: [...personsOf(userId)].map(onlineState) }
  }

  // What people do

  function setOnline(userId: string, isOnline: boolean) {
    // An unknown person counts as offline here, so being set offline leaves him unknown instead of
    // last seen now.
    if (Boolean(online.get(userId)) !== isOnline) {
      online.set(userId, isOnline)
      // Only people who have had a stream, and for whom this one matters, get a note.
      const witnesses = lines.people().filter(other => personsOf(other).has(userId))
      note(witnesses, 'online', userId)
    }
    // Also without a change of state, for example when a second stream opens.
    if (isOnline) reach(userId)
    flush()
  }

  /** What others have written has reached this person. */
  function reach(userId: string) {
    const last = delivered.get(userId) ?? 0
    const senders = new Set<string>()
    for (const place of placesOf(userId)) {
      // The room exists, since `placesOf` has found it through its messages. It is walked from the
      // end and only back to the last mark, as it is sorted by time.
      const list = rooms.get(roomOf(userId, place))!
      for (let index = list.length - 1; index >= 0 && list[index].time > last; index--)
        senders.add(list[index].sender)
    }
    senders.delete(userId)
    if (!senders.size) return
    // The mark grows with each call that finds something, even if the clock stands still.
    delivered.set(userId, Math.max(latest, last + 1))
    note(senders, 'delivered', userId)
  }

  // Checks no rights: `calls.send` does that for clients, while seeds and notices come here
  // directly. The stored message is returned, so its uid can be used further.
  function post(
    sender: string,
    conversation: Place,
    content: MessagePayload,
    options: { flag?: number; to?: string[]; key?: string } = {},
  ) {
    const { flag = PersistFlag.Persist_And_Count, to = [], key } = options
    const time = now()
    const uid = String(uidAt(time, ++count))
    // An address on the sender's phone says nothing to others.
    const { localMediaPath: _, ...rest } = content
    const message = { uid, time, sender, conversation, content: rest, flag, edition: 0, key, to }
    const readers = readersOf(sender, conversation, to)
    // Nothing is kept, so whoever has no open stream at this moment misses it for good.
    if (isPassing(flag)) {
      for (const reader of readers) if (reader !== sender) lines.signal(reader, viewOf(reader, message))
      return message
    }
    messages.set(uid, message)
    const room = roomOf(sender, conversation)
    const list = rooms.get(room) ?? []
    rooms.set(room, list)
    // A message with an earlier time has to go between the others. With uids 10, 20 and 40 there,
    // 30 finds 20 at index 1 and goes in at 2; in an empty room -1 + 1 gives 0.
    list.splice(list.findLastIndex(one => !isNewer(one.uid, uid)) + 1, 0, message)
    note(readers, 'message', uid)
    // Runs after the message is in its room, because `reach` looks for it there.
    for (const reader of readers) if (reader !== sender && online.get(reader)) reach(reader)
    return message
  }

  const find = (uid: string) => messages.get(uid) ?? refuse(ErrorCode.kEcServerNotExist)

  function recall(userId: string, uid: string) {
    const message = find(uid)
    const { sender, conversation, content, time, to } = message
    // One's own message, or any in a group that one manages.
    if (sender !== userId && !(isGroup(conversation) && groups.manages(userId, conversation.target)))
      refuse(ErrorCode.kEcServerNotRight)
    const { type, searchableContent, content: text, extra } = content
    // What the message was before travels on in `extra`, as the content itself is overwritten.
    const original = { s: sender, t: type, sc: searchableContent, c: text, e: extra, ts: time }
    // Uid, time and place in the room stay, so the notice appears where the message was.
    message.content = {
      type: MessageContentType.RecallMessage_Notification,
      content: userId,
      binaryContent: utf8_to_b64(uid),
      extra: JSON.stringify(original),
    }
    message.flag = PersistFlag.Persist
    // The uid remains the same, so this is what tells the recalled message from the first one.
    message.edition++
    note(readersOf(sender, conversation, to), 'message', uid)
  }

  function remove(userId: string, uid: string) {
    const message = find(uid)
    const readers = readersOf(message.sender, message.conversation, message.to)
    // Anyone who can read the message may remove it, and it is gone for all of them.
    if (!readers.has(userId)) refuse(ErrorCode.kEcServerNotRight)
    const room = rooms.get(roomOf(message.sender, message.conversation))!
    room.splice(room.indexOf(message), 1)
    messages.delete(uid)
    // Noted after the deletion: `collect` no longer finds the uid and reports it as deleted.
    note(readers, 'message', uid)
  }

  function set(userId: string, scope: number, key: string, value: string) {
    const name = `${scope} ${key}`
    const own = settings.get(userId) ?? new Map<string, Setting>()
    settings.set(userId, own)
    // Grows even for two changes within one millisecond: if 5000 is stored and it is still 5000,
    // this gives 5001.
    const updateDt = Math.max(Date.now(), (own.get(name)?.updateDt ?? 0) + 1)
    own.set(name, { scope, key, value, updateDt })
    note([userId], 'setting', name)
    // Other settings concern only their owner; a read mark is also shown to the others in the
    // conversation.
    if (scope !== readScope) return
    const place = readPlace(key)
    for (const other of readersOf(userId, place))
      if (other !== userId) note([other], 'read', `${userId}\n${placeKey(seenBy(other, userId, place))}`)
  }

  /** Reads a conversation to its end. */
  function read(userId: string, place: Place) {
    // Only messages that this person may see count. In an empty conversation no mark is set.
    const last = messagesOf(userId, place).at(-1)
    if (last) set(userId, readScope, placeKey(place), last.uid)
  }

  const calls: Calls = {
    send(userId, { conversation, content, flag, to }, key) {
      const { target } = conversation
      if (isGroup(conversation)) groups.memberOf(userId, target)
      else if (!people.get(target)) refuse(ErrorCode.kEcServerNotExist)
      // Passing messages are exempt from both refusals. `refuseNext` applies to the next kept
      // message of whoever sends one, and is used up by it.
      if (!isPassing(flag) && (refusesNext || (isGroup(conversation) && groups.isSilenced(userId, target)))) {
        refusesNext = false
        refuse(ErrorCode.kEcServerForbidden_send_msg)
      }
      post(userId, placeOf(conversation), content, { flag, to, key })
    },
    recall: (userId, { uid }) => recall(userId, uid),
    deleteMessage: (userId, { uid }) => remove(userId, uid),
    set: (userId, { scope, key, value }) => set(userId, scope, key, value),
    history(userId, { conversation, before, count: size, types }) {
      if (isGroup(conversation)) groups.memberOf(userId, conversation.target)
      // The latest `size` messages before the uid `before`, oldest first. '0' starts at the end of
      // the conversation, and an empty `types` lets all types through.
      return messagesOf(userId, conversation)
        .filter(({ uid, content }) => {
          const isWanted = !types.length || types.includes(content.type!)
          return isWanted && (before === '0' || isNewer(before, uid))
        })
        .slice(-size)
        .map(message => viewOf(userId, message))
    },
    watch: (_, { type, targets }) =>
      (type === ConversationType.Group ? targets.flatMap(memberIds) : targets).map(onlineState),
    ...groups.calls,
  }

  return {
    people,
    calls,
    groups,
    messagesOf,
    post,
    read,
    setOnline,
    flush,
    open: lines.open,

    /** Answers a client's question; the same key gets the same answer, whatever became of the first one. */
    answer<N extends CallName>(userId: string, name: N, sent: Sent<N>, key: string): Reply<N> {
      // A client that lost the reply can repeat its question without, say, sending a message
      // twice.
      const known = replies.get(`${userId} ${key}`)
      if (known) return known as Reply<N>
      const log = lines.logOf(userId)
      // What the call notes for this person from here on goes back with the reply. Nothing awaits
      // in between, so no entries of other calls get mixed in.
      const start = log.length
      let reply: Reply<N>
      try {
        const given = calls[name](userId, sent, key)
        reply = { given, changes: collect(userId, log.slice(start)) }
      } catch (error) {
        // A refusal is an answer and is kept like one. Any other error goes up without being kept,
        // so a repeated question runs again.
        if (!(error instanceof ChatRefusal)) throw error
        reply = { error: error.code }
      }
      // These two only look things up, so a repeated question may get a newer answer.
      if (name !== 'history' && name !== 'watch') replies.set(`${userId} ${key}`, reply)
      flush()
      return reply
    },

    /** The last message of each conversation with whoever reads it, the newest first. */
    talks: () =>
      [...rooms.values()]
        .flatMap(list => list.at(-1) ?? [])
        .toSorted((one, other) => other.time - one.time)
        .map(({ sender, conversation: place, to, time, content }) => {
          const readers = [...readersOf(sender, place, to)]
          return { sender, place, time, content, readers }
        }),

    /** Lets something happen at an earlier time. */
    at<T>(time: number, run: () => T) {
      // Holds only while `run` works synchronously; after an await the present would be back.
      // Calls can't be nested either, as the end of the inner one clears the time of the outer.
      past = time
      try {
        return run()
      } finally {
        past = undefined
      }
    },

    // A getter, because a plain property would keep the value from the creation of the server.
    get isCut() {
      return isCut
    },
    cut(value: boolean) {
      isCut = value
      // Streams that are open already have to be ended here; the routes turn away new requests by
      // looking at `isCut`.
      if (isCut) lines.closeAll()
    },
    refuseNext: () => void (refusesNext = true),
  }
}

export type ChatServer = ReturnType<typeof createChatServer>
