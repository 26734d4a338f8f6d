import type { ClientEvent, ConversationInfoRecord, MessageRecord } from '../client/ChatClient'
import { MessageContentType, MessageStatus, PersistFlag, UserSettingScope } from '../codes'
import { type ConversationRecord, ConversationType } from '../conversation'
import { toJson } from '../json'
import {
  isNewer,
  placeKey,
  placeOf,
  readPlace,
  type Batch,
  type Changes,
  type Group,
  type Members,
  type Person,
  type Sent as SentCall,
  type Setting,
  type WireMessage,
} from './wire'

export interface KeptMessage extends WireMessage {
  id: number
  /** Of own messages; how far others' are read is worked out. */
  status: number
  /** The only ones in the conversation who get it; empty means everybody. */
  to?: string[]
  localExtra?: string
}

export const noUid = '-1'

/** So many of the newest messages of a conversation outlive a reload; the server has the others. */
const keptOverReload = 200

/** What this phone alone holds of its user's choices is kept by the server, too, so that it survives the sign-out. */
type PhoneMark = 'deleted' | 'cleared' | 'removed' | 'opened' | 'played'

const { Sending, Sent, Mentioned, AllMentioned, Unread, Readed, Played } = MessageStatus

function isLater(one: KeptMessage, other: KeptMessage) {
  const [waits, otherWaits] = [one.status === Sending, other.status === Sending]
  if (waits !== otherWaits) return waits
  if (one.time !== other.time) return one.time > other.time
  const haveUids = one.uid !== noUid && other.uid !== noUid
  return haveUids ? isNewer(one.uid, other.uid) : one.id > other.id
}

/** Keeps a record under its key, and tells whether it is another one than before. */
function replace<T>(map: Map<string, T>, key: string, value: T) {
  if (JSON.stringify(map.get(key)) === JSON.stringify(value)) return false
  map.set(key, value)
  return true
}

/** One person's chats as this browser knows them. Everything here answers at once. */
export class Mirror {
  world = ''
  next = 0
  users = new Map<string, Person>()
  groups = new Map<string, Group>()
  members = new Map<string, Members['members']>()
  friends: string[] = []
  /** By user id. */
  delivered = new Map<string, number>()
  /** By conversation and user id. */
  reads = new Map<string, Map<string, number>>()
  settings = new Map<string, Setting>()
  /** Settings that the server hasn't taken yet; they win over its own. */
  unset = new Map<string, Pick<Setting, 'scope' | 'key' | 'value'>>()
  /** Conversations whose stored messages are out of date. */
  touched = new Set<string>()

  /** By conversation, oldest first, without a gap up to the newest. */
  #lists = new Map<string, KeptMessage[]>()
  #byId = new Map<number, KeptMessage>()
  #byUid = new Map<string, KeptMessage>()
  /** A message keeps its id, also when the server tells everything anew. */
  #ids = new Map<string, number>()
  /** Own messages, by the key under which they were sent. */
  #byKey = new Map<string, KeptMessage>()
  #lastId = 0

  constructor(
    readonly userId: string,
    readonly phoneId: string,
  ) {}

  // Over a reload

  #maps = () => [this.users, this.groups, this.members, this.settings, this.reads, this.delivered] as const
  known = () => ({ world: this.world, next: this.next, friends: this.friends, maps: this.#maps() })

  save() {
    const touched = [...this.touched].map(key => {
      const kept = this.list(key).filter(({ uid }) => uid !== noUid)
      // An address in this page's memory is none after the reload.
      const rows = kept
        .slice(-keptOverReload)
        .map(message => ({ ...message, content: { ...message.content, localMediaPath: undefined } }))
      return [`list ${key}`, rows.length ? rows : undefined] as [string, unknown]
    })
    this.touched.clear()
    return [['known', this.known()] as [string, unknown], ...touched]
  }

  load(rows: Map<string, unknown>) {
    const known = rows.get('known') as ReturnType<Mirror['known']> | undefined
    if (!known) return
    const { world, next, friends, maps } = known
    Object.assign(this, { world, next, friends })
    ;[this.users, this.groups, this.members, this.settings, this.reads, this.delivered] = maps
    for (const [key, list] of rows)
      if (key.startsWith('list ')) for (const message of list as KeptMessage[]) this.add(message)
    this.touched.clear()
  }

  /** The next save writes everything: until now another tab has done so. */
  touchAll() {
    for (const key of this.#lists.keys()) this.touched.add(key)
  }

  // Messages

  list = (key: string) => this.#lists.get(key) ?? []
  get(id: number | string) {
    return typeof id === 'number' ? this.#byId.get(id) : this.#byUid.get(id)
  }
  sentAs = (key: string) => this.#byKey.get(key)
  nextId = () => ++this.#lastId
  /** What waits to be sent, in order. */
  waiting = () => [...this.#byKey.values()].filter(({ status }) => status === Sending)

  #remember(message: KeptMessage) {
    this.#lastId = Math.max(this.#lastId, message.id)
    this.#byId.set(message.id, message)
    if (message.uid !== noUid) {
      this.#byUid.set(message.uid, message)
      this.#ids.set(message.uid, message.id)
    }
    if (message.key) this.#byKey.set(message.key, message)
  }

  add(message: KeptMessage) {
    this.#remember(message)
    const key = placeKey(message.conversation)
    const list = this.#lists.get(key) ?? []
    this.#lists.set(key, list)
    let index = list.length
    while (index && isLater(list[index - 1]!, message)) index--
    list.splice(index, 0, message)
    this.touched.add(key)
    return message
  }

  /** Takes a message out, and puts it back where it belongs now. */
  move(message: KeptMessage, change: Partial<KeptMessage>) {
    const list = this.list(placeKey(message.conversation))
    const index = list.indexOf(message)
    if (index >= 0) list.splice(index, 1)
    return this.add(Object.assign(message, change))
  }

  drop({ id, uid, key, conversation }: KeptMessage) {
    this.#byId.delete(id)
    this.#byUid.delete(uid)
    if (key) this.#byKey.delete(key)
    const place = placeKey(conversation)
    this.#lists.set(
      place,
      this.list(place).filter(message => message.id !== id),
    )
    this.touched.add(place)
  }

  /** Takes over what the server has found for this page. */
  addHistory(found: WireMessage[], { before, types }: Pick<SentCall<'history'>, 'before' | 'types'>) {
    const isJoined = !types.length && (before === '0' || this.#isListed(before))
    return found
      .filter(message => !this.isHidden(message))
      .map(wire => {
        const known = this.#byUid.get(wire.uid)
        if (known) return known
        const message = this.#receive(wire)
        // Beyond a gap a message can be looked up, but isn't listed: lists have no gaps.
        if (isJoined) this.add(message)
        else this.#remember(message)
        return message
      })
  }

  #isListed(uid: string) {
    const message = this.#byUid.get(uid)
    return Boolean(message && this.list(placeKey(message.conversation)).includes(message))
  }

  #receive = (wire: WireMessage): KeptMessage => ({
    ...wire,
    id: this.#ids.get(wire.uid) ?? this.nextId(),
    status: wire.sender === this.userId ? Sent : Unread,
  })

  /** A message that was deleted before the server had answered is marked by its key. */
  isHidden = ({ uid, key, conversation }: WireMessage) =>
    Boolean(this.phoneMark('deleted', uid) || (key && this.phoneMark('deleted', key))) ||
    (uid !== noUid && !isNewer(uid, this.phoneMark('cleared', placeKey(conversation)) || '0'))

  #isCounted = ({ sender, flag }: KeptMessage) =>
    sender !== this.userId && flag === PersistFlag.Persist_And_Count

  #mention({ content }: KeptMessage) {
    if (content.mentionedType === 2) return AllMentioned
    return content.mentionedType === 1 && content.mentionedTargets?.includes(this.userId) && Mentioned
  }

  #status(message: KeptMessage) {
    if (message.sender === this.userId) return message.status
    if (this.phoneMark('played', message.uid)) return Played
    if (!isNewer(message.uid, this.readUntil(placeKey(message.conversation)))) return Readed
    return this.#mention(message) || Unread
  }

  record = (message: KeptMessage): MessageRecord => ({
    conversation: message.conversation,
    sender: message.sender,
    content: message.content,
    messageId: message.id,
    direction: message.sender === this.userId ? 0 : 1,
    status: this.#status(message),
    messageUid: message.uid,
    serverTime: message.time,
    localExtra: message.localExtra ?? '',
  })
  records = (messages: KeptMessage[]) => toJson(messages.map(this.record))

  // Settings

  setting(scope: number, key = '') {
    const name = `${scope} ${key}`
    return this.unset.get(name)?.value ?? this.settings.get(name)?.value ?? ''
  }
  settingsOf(scope: number) {
    const all = new Map([...this.settings, ...this.unset])
    return [...all.values()].filter(setting => setting.scope === scope)
  }

  phoneMark = (mark: PhoneMark, key: string) =>
    this.setting(UserSettingScope.Conversation_Sync, `${this.phoneId} ${mark} ${key}`)
  phoneSetting = (mark: PhoneMark, key: string) =>
    [UserSettingScope.Conversation_Sync, `${this.phoneId} ${mark} ${key}`] as const

  /** A setting may hide messages that lie here. */
  hide() {
    for (const list of this.#lists.values())
      for (const message of list.filter(this.isHidden)) this.drop(message)
  }

  // Conversations

  /** The uid of the last message that this person has read. */
  readUntil = (key: string) => this.setting(UserSettingScope.UserSettingConversationReaded, key) || '0'

  unread(key: string) {
    const count = { unread: 0, unreadMention: 0, unreadMentionAll: 0 }
    const readUntil = this.readUntil(key)
    const kinds = { [Mentioned]: 'unreadMention', [AllMentioned]: 'unreadMentionAll' } as const
    const list = this.list(key)
    for (let index = list.length - 1; index >= 0; index--) {
      const message = list[index]!
      if (message.uid === noUid) continue
      if (!isNewer(message.uid, readUntil)) break
      const mention = this.#mention(message)
      if (this.#isCounted(message)) count[mention ? kinds[mention] : 'unread']++
    }
    return count
  }

  lastReceived = (key: string, before?: string) =>
    this.list(key).findLast(message => this.#isCounted(message) && (!before || !isNewer(message.uid, before)))

  conversation(
    conversation: ConversationRecord,
  ): ConversationInfoRecord & { conversation: ConversationRecord } {
    const key = placeKey(conversation)
    const lastMessage = this.list(key).at(-1)
    return {
      conversation: placeOf(conversation),
      lastMessage: lastMessage && this.record(lastMessage),
      timestamp: Math.max(lastMessage?.time ?? 0, Number(this.phoneMark('opened', key))),
      draft: this.setting(UserSettingScope.ConversationDraft, key),
      unreadCount: this.unread(key),
      isTop: this.setting(UserSettingScope.ConversationTop, key) === '1',
      isSilent: this.setting(UserSettingScope.ConversationSilent, key) === '1',
    }
  }

  conversations(types: number[], lines: number[]) {
    const opened = this.phoneSetting('opened', '')[1]
    const marks = this.settingsOf(UserSettingScope.Conversation_Sync)
    const keys = new Set([
      ...this.#lists.keys(),
      ...marks.filter(({ key }) => key.startsWith(opened)).map(({ key }) => key.slice(opened.length)),
    ])
    return [...keys]
      .filter(key => {
        const { type, line } = readPlace(key)
        return (!types.length || types.includes(type)) && (!lines.length || lines.includes(line))
      })
      .map(key => this.conversation(readPlace(key)))
      .filter(info => info.timestamp > Number(this.phoneMark('removed', placeKey(info.conversation))))
      .toSorted((one, other) => Number(other.isTop) - Number(one.isTop) || other.timestamp - one.timestamp)
  }

  // What the server tells

  /** Takes changes over, and answers what listeners have to hear, and which own messages have arrived. */
  apply(changes: Changes, hasMore = false) {
    const events: ClientEvent[] = []
    const sent: KeptMessage[] = []
    const users = changes.users?.filter(user => replace(this.users, user.uid, user))
    if (users?.length) events.push(['onUserInfoUpdate', toJson(users)])
    const groups = changes.groups?.filter(group => replace(this.groups, group.target, group))
    if (groups?.length) events.push(['onGroupInfoUpdate', toJson(groups)])
    for (const { groupId, members } of changes.members ?? [])
      if (replace(this.members, groupId, members))
        events.push(['onGroupMembersUpdate', groupId, toJson(members)])
    if (changes.friends && String(changes.friends) !== String(this.friends)) {
      this.friends = changes.friends
      events.push(['onFriendListUpdate', toJson(changes.friends)])
    }
    const settings = changes.settings?.filter(setting => this.#applySetting(setting))
    if (settings?.some(({ scope }) => scope === UserSettingScope.Conversation_Sync)) this.hide()
    if (settings?.length) events.push(['onSettingUpdate'])
    this.#applyMessages(changes, hasMore, events, sent)

    const reads = changes.reads?.filter(({ userId, conversation, readDt }) => {
      const times = this.reads.get(placeKey(conversation)) ?? new Map<string, number>()
      if (readDt <= (times.get(userId) ?? 0)) return false
      this.reads.set(placeKey(conversation), times.set(userId, readDt))
      return true
    })
    if (reads?.length) events.push(['onMessageRead', toJson(reads)])
    const delivered = changes.delivered?.filter(({ key, value }) => replace(this.delivered, key, value))
    if (delivered?.length) events.push(['onMessageDelivered', toJson(delivered)])
    if (changes.online?.length) events.push(['onUserOnlineEvent', toJson(changes.online)])
    return { events, sent }
  }

  /** The server's answer may overtake its stream, which then brings an older value. */
  #applySetting(setting: Setting) {
    const name = `${setting.scope} ${setting.key}`
    const known = this.settings.get(name)
    if (known && known.updateDt >= setting.updateDt) return false
    this.settings.set(name, setting)
    return known?.value !== setting.value && !this.unset.has(name)
  }

  #applyMessages(changes: Changes, hasMore: boolean, events: ClientEvent[], sent: KeptMessage[]) {
    const received: KeptMessage[] = []
    for (const wire of changes.messages ?? []) {
      const known = this.#byUid.get(wire.uid) ?? this.#byKey.get(wire.key ?? '')
      if (!known) {
        if (!this.isHidden(wire)) received.push(this.add(this.#receive(wire)))
        continue
      }
      const isNews = known.uid === noUid
      if (!isNews && known.edition >= wire.edition) continue
      const { localMediaPath } = known.content
      const content = wire.edition ? wire.content : { ...wire.content, localMediaPath }
      const message = this.move(known, {
        ...wire,
        content,
        status: known.sender === this.userId ? Sent : Unread,
      })
      if (isNews) sent.push(message)
      else if (wire.content.type === MessageContentType.RecallMessage_Notification)
        events.push(['onRecallMessage', wire.content.content!, wire.uid])
      else events.push(['onMessageUpdate', toJson(this.record(message))])
    }
    const signals = (changes.signals ?? []).map(signal => this.record({ ...this.#receive(signal), id: 0 }))
    if (received.length || signals.length)
      events.push(['onReceiveMessage', toJson([...received.map(this.record), ...signals]), hasMore])
    for (const uid of changes.deleted ?? []) {
      const message = this.#byUid.get(uid)
      if (!message) continue
      this.drop(message)
      events.push(['onDeleteMessage', uid])
    }
  }

  /**
   * Takes all that the server knows in place of what it has told before. What is unsent stays. Whoever listens reads
   * everything anew, but for who is online, which is told and not kept.
   */
  replaceBy(all: Changes & Partial<Batch>) {
    const [unsent, former] = [this.unsent(), this.#lists]
    const whole = all.world === this.world ? this.#withLeftGroups(all) : all
    this.#lists = new Map()
    for (const map of [this.#byId, this.#byUid, this.#byKey, ...this.#maps()]) map.clear()
    for (const message of unsent) this.add(message)
    const { sent, events } = this.apply(whole)
    for (const [key, list] of former) {
      // What was pulled down before goes on from here, unless something is missing in between.
      const oldest = this.list(key).find(({ uid }) => uid !== noUid)
      const index = list.findIndex(({ uid }) => uid === oldest?.uid)
      for (const message of list.slice(0, Math.max(index, 0))) if (message.uid !== noUid) this.add(message)
      this.touched.add(key)
    }
    return { sent, events: events.filter(([name]) => name === 'onUserOnlineEvent') }
  }

  /** The server says nothing more of a group that the person has left, but what he has of it stays. */
  #withLeftGroups(whole: Changes): Changes {
    const { users = [], groups = [], members = [], messages = [] } = whole
    const left = [...this.groups.values()].filter(
      ({ target }) => !groups.some(group => group.target === target),
    )
    const listOf = ({ target }: Group) =>
      this.list(placeKey({ type: ConversationType.Group, target, line: 0 }))
    return {
      ...whole,
      users: [...this.users.values(), ...users],
      groups: [...left, ...groups],
      members: [...left.map(({ target }) => ({ groupId: target, members: [] })), ...members],
      messages: [...left.flatMap(listOf).filter(({ uid }) => uid !== noUid), ...messages],
    }
  }

  /** Own messages that wait, or were refused. */
  unsent = () => [...this.#byKey.values()].filter(({ uid }) => uid === noUid)
}
