/*
 * Builds the object of calls through which the app uses the chat. Lookups are answered at once
 * from the chat's mirror, with records passed in and out as JSON text. Favourites, silence, read
 * marks and cleared or removed conversations are all settings: `set` writes them through the chat,
 * and the mirror's later answers follow from them. Work for the server goes through `ask`, `send`
 * or `request` of the chat, together with the app's callbacks. Where a call answers by callback
 * from what is known here, the callback runs in a microtask, so the app can rely on the call
 * having returned first.
 */
import { pickFiles } from '@/platform/camera'
import type { Answer, ChatClient, Failure, Notice } from '../client/ChatClient'
import { ErrorCode, UserSettingScope } from '../codes'
import { ConversationType, type ConversationRecord } from '../conversation'
import { fromJson, toJson, type Json } from '../json'
import { GroupMemberType } from '../models/groups'
import type { BrowserChat } from './BrowserChat'
import { randomKey } from './Connection'
import { noUid, type KeptMessage } from './mirror'
import { isNewer, placeKey, placeOf, readPlace, type Sent } from './wire'

const place = (conversation: Json<ConversationRecord>) => placeOf(fromJson(conversation))
/**
 * The mirror files lists, reads and settings under this text, such as '0-0-other', so every lookup
 * by conversation has to go through it.
 */
const keyOf = (conversation: Json<ConversationRecord>) => placeKey(fromJson(conversation))

const none = () => '[]'

/** Answers of calls that reach the server never come before the call has returned. */
const later = (run: () => void) => queueMicrotask(run)

/** The calls that the app makes. What is missing here this client can't do. */
export function createCalls(chat: BrowserChat, server: string): Partial<ChatClient> {
  // Asked for at each use and not held, so that a callback that runs later also works on the
  // mirror the chat has by then.
  const phone = () => chat.mirror

  /** A setting takes effect on this phone at once, also offline. */
  function set(scope: number, key: string, value: string | boolean, success?: Answer) {
    // Settings are text: a switch is stored as '1' or '0', while drafts, uids and times go in as
    // they are.
    chat.set(scope, key, typeof value === 'string' ? value : value ? '1' : '0')
    if (success) later(success)
  }
  // A setting that was never made reads as '' and so counts as off.
  const isSet = (scope: number, key = '') => phone().setting(scope, key) === '1'
  // Switching something off stores '0' and leaves the entry in place, so the entries have to be
  // filtered by value, not only by scope.
  const keysOf = (scope: number) =>
    toJson(
      phone()
        .settingsOf(scope)
        .filter(({ value }) => value === '1')
        .map(({ key }) => key),
    )

  // Answers undefined for an unknown user, which callers turn into '' or a failure, or leave out.
  function person(userId: string, groupAlias = '') {
    const user = phone().users.get(userId)
    return user && { ...user, groupAlias }
  }
  // An unknown group looks like one without members here. Calls that must tell the two apart read
  // the map themselves.
  const membersOf = (groupId: string) => phone().members.get(groupId) ?? []

  /** One page of messages, oldest first. A message that isn't in the list lies behind a gap: ask the server. */
  function page(list: KeptMessage[], fromIndex: number, before: boolean, count: number) {
    // An index of 0 stands for the newest end of the list: before it lie the last `count`
    // messages, after it nothing.
    if (!fromIndex) return before ? list.slice(-count) : []
    const index = list.findIndex(({ id }) => id === fromIndex)
    if (index < 0) return []
    // The message at `fromIndex` is never part of the page. With ids 11, 12, 13, 14, index 13 and
    // count 2, the page before is 11, 12 and the page after is 14. `Math.max` matters near the
    // start, because `slice` would count a negative position from the end.
    return before ? list.slice(Math.max(index - count, 0), index) : list.slice(index + 1, index + 1 + count)
  }
  // An empty list of types lets every message through.
  const ofTypes = (types: number[]) => (message: KeptMessage) =>
    !types.length || types.includes(message.content.type!)

  function search(list: KeptMessage[], keyword: string) {
    const word = keyword.toLowerCase()
    // Content without searchable text gives undefined here and drops out.
    return list.filter(({ content }) => content.searchableContent?.toLowerCase().includes(word))
  }

  // Moves the read mark to the newest counted message of others, and only forward: a mark that is
  // already there or beyond isn't written again.
  const readAll = (key: string) => {
    const last = phone().lastReceived(key)
    if (last && isNewer(last.uid, phone().readUntil(key)))
      set(UserSettingScope.UserSettingConversationReaded, key, last.uid)
  }

  /** Everything up to now is gone on this phone, but the conversation stays in the list. */
  function clear(key: string, isBefore: (message: KeptMessage) => boolean = () => true) {
    // Both can be taken off the mirror because they are arrow functions, which keep their `this`.
    const { phoneSetting, list } = phone()
    // Has to be read before anything goes: it may come from the last message, and is written back
    // below as the 'opened' mark.
    const { timestamp } = phone().conversation(readPlace(key))
    // The 'cleared' mark works by uid and can't cover messages that have none, so these are
    // deleted one by one. `filter` makes a copy, so the loop doesn't depend on the list it
    // changes.
    for (const message of list(key).filter(one => one.uid === noUid && isBefore(one))) chat.delete(message)
    const last = phone().list(key).findLast(isBefore)
    // The mark hides its own uid and all older ones. Anything newer stays visible, so one uid is
    // enough for any number of messages.
    if (last) set(...phoneSetting('cleared', key), last.uid)
    // The mirror also lists conversations that have only this mark, so an emptied one keeps its
    // entry and its former time.
    set(...phoneSetting('opened', key), String(timestamp))
  }

  const change = (groupId: string, notice: Notice) => ({ groupId, notice: fromJson(notice) })

  return {
    initProto: () => {},
    getConnectionStatus: () => chat.status,
    getClientId: () => chat.phoneId,
    // An empty host falls back to the server that was given to `createCalls`.
    connect: (host, userId, token) => chat.connect(host || server, userId, token),
    disconnect: () => chat.disconnect(),
    getUserId: () => phone().userId,
    getServerDeltaTime: () => chat.delta,
    registerMessageFlag: () => {},
    /** Browsers on phones notify through a service worker only, and throw here. */
    notify(title, content) {
      if (globalThis.Notification?.permission !== 'granted') return
      try {
        const notification = new Notification(title, { body: content })
        notification.addEventListener('click', () => window.focus())
      } catch (error) {
        console.warn(error)
      }
    },

    getUserInfo(userId, _refresh, groupId) {
      const member = membersOf(groupId).find(({ memberId }) => memberId === userId)
      return toText(person(userId, member?.alias))
    },
    getUserInfos(userIds, groupId) {
      const aliases = new Map(membersOf(groupId).map(({ memberId, alias }) => [memberId, alias]))
      // Unknown users are left out, so the answer may be shorter than `userIds` and can't be
      // matched to it by position.
      return toJson(userIds.flatMap(userId => person(userId, aliases.get(userId)) ?? []))
    },
    getUserInfoEx: (userId, _refresh, success, fail) => found(person(userId), success, fail),
    getMyFriendList: () => toJson(phone().friends),
    getFriendList: () =>
      toJson(phone().friends.map(userId => ({ userId, alias: '', extra: '', timestamp: 0 }))),
    getIncommingFriendRequest: none,
    getOutgoingFriendRequest: none,
    getUnreadFriendRequestStatus: () => 0,
    getBlackList: none,
    getMyChannels: none,
    getListenedChannels: none,
    isMyFriend: userId => phone().friends.includes(userId),
    getFavUsers: () => keysOf(UserSettingScope.FavoriteUser),
    isFavUser: userId => isSet(UserSettingScope.FavoriteUser, userId),
    setFavUser: (userId, fav, success) => set(UserSettingScope.FavoriteUser, userId, fav, success),

    getUserSetting: (scope, key) => phone().setting(scope, key),
    getUserSettings: scope => toJson(phone().settingsOf(scope)),
    setUserSetting: (scope, key, value, success) => set(scope, key, value, success),
    isGlobalSlient: () => isSet(UserSettingScope.GlobalSilent),
    setGlobalSlient: (silent, success) => set(UserSettingScope.GlobalSilent, '', silent, success),
    isHiddenNotificationDetail: () => isSet(UserSettingScope.HiddenNotificationDetail),
    setHiddenNotificationDetail: (hide, success) =>
      set(UserSettingScope.HiddenNotificationDetail, '', hide, success),
    isHiddenGroupMemberName: groupId => isSet(UserSettingScope.GroupHideNickname, groupId),
    setHiddenGroupMemberName: (groupId, hide, success) =>
      set(UserSettingScope.GroupHideNickname, groupId, hide, success),
    isReceiptEnabled: () => true,
    isUserReceiptEnabled: () => !isSet(UserSettingScope.DisableReceipt),
    // The stored switch is the opposite of the argument: enabling writes '0' to `DisableReceipt`.
    // Receipts are therefore on as long as nothing was set.
    setUserReceiptEnable: (enable, success) => set(UserSettingScope.DisableReceipt, '', !enable, success),

    isEnableUserOnlineState: () => true,
    watchOnlineState(type, targets, _duration, success, fail) {
      chat.ask('watch', { type, targets }, states => success(toJson(states)), fail)
    },
    /** The server tells about everybody whom the person knows. */
    unwatchOnlineState: (_type, _targets, success) => later(success),

    // `done` holds the callbacks for success and failure, which are handed on in the order in
    // which they came. The other calls about groups do the same.
    createGroup(groupId, type, name, portrait, extra, memberIds, _memberExtra, _lines, notice, ...done) {
      const group = { groupId, type, name, portrait, extra, memberIds, notice: fromJson(notice) }
      chat.ask('createGroup', group, ...done)
    },
    getGroupInfo: groupId => toText(phone().groups.get(groupId)),
    getGroupInfoEx: (groupId, _refresh, success, fail) => found(phone().groups.get(groupId), success, fail),
    getGroupMembers: groupId => toJson(membersOf(groupId)),
    getGroupMembersByType: (groupId, type) =>
      toJson(membersOf(groupId).filter(member => member.type === type)),
    // There are three answers: the member, a `Removed` record if the list is known but lacks the
    // person, and an empty object if the list itself is unknown. In a group that the user has left
    // the list is empty, so everybody counts as removed.
    getGroupMember(groupId, memberId) {
      const members = phone().members.get(groupId)
      const gone = { groupId, memberId, type: GroupMemberType.Removed }
      return toJson(members ? (members.find(member => member.memberId === memberId) ?? gone) : {})
    },
    // An empty list is a success; only a group whose members are unknown fails.
    getGroupMembersEx: (groupId, _refresh, success, fail) =>
      found(phone().members.get(groupId), success, fail),
    addMembers: (groupId, memberIds, _extra, _lines, notice, ...done) =>
      chat.ask('addMembers', { ...change(groupId, notice), memberIds }, ...done),
    kickoffMembers: (groupId, memberIds, _lines, notice, ...done) =>
      chat.ask('kickoffMembers', { ...change(groupId, notice), memberIds }, ...done),
    quitGroup: (groupId, _lines, notice, ...done) => chat.ask('quitGroup', change(groupId, notice), ...done),
    dismissGroup: (groupId, _lines, notice, ...done) =>
      chat.ask('dismissGroup', change(groupId, notice), ...done),
    modifyGroupInfo: (groupId, type, value, _lines, notice, ...done) =>
      chat.ask('modifyGroupInfo', { ...change(groupId, notice), type, value }, ...done),
    modifyGroupAlias: (groupId, alias, _lines, notice, ...done) =>
      chat.ask('modifyGroupAlias', { ...change(groupId, notice), alias }, ...done),
    getFavGroups: () => keysOf(UserSettingScope.FavoriteGroup),
    isFavGroup: groupId => isSet(UserSettingScope.FavoriteGroup, groupId),
    setFavGroup: (groupId, fav, success) => set(UserSettingScope.FavoriteGroup, groupId, fav, success),
    searchGroups: keyword =>
      toJson(
        [...phone().groups.values()]
          .filter(({ name }) => name?.includes(keyword))
          .map(groupInfo => ({ groupInfo, marchedType: 0, marchedMemberNames: [] })),
      ),

    getConversationInfos: (types, lines) => toJson(phone().conversations(types, lines)),
    getConversationInfo: conversation => toJson(phone().conversation(place(conversation))),
    searchConversation: (keyword, types, lines) =>
      toJson(
        phone()
          .conversations(types, lines)
          .flatMap(({ conversation }) => {
            const matches = search(phone().list(placeKey(conversation)), keyword)
            // Lists run from old to new, so the last match is the newest, and it gives the entry
            // its message and time.
            const last = matches.at(-1)
            if (!last) return []
            const marchedMessage = phone().record(last)
            return { conversation, marchedCount: matches.length, marchedMessage, timestamp: last.time }
          }),
      ),
    removeConversation(conversation, clearMessages) {
      const key = keyOf(conversation)
      if (clearMessages) clear(key)
      const { timestamp } = phone().conversation(place(conversation))
      // A conversation is shown only while its time is greater than this mark, so a later message
      // brings it back. The greater value is needed if the last message is ahead of the clock:
      // with a time of 5000 and a clock at 4000, a mark of 4000 would leave it in the list.
      set(...phone().phoneSetting('removed', key), String(Math.max(timestamp, chat.now())))
    },
    setConversationTop: (conversation, top, success) =>
      set(UserSettingScope.ConversationTop, keyOf(conversation), top, success),
    setConversationSlient: (conversation, silent, success) =>
      set(UserSettingScope.ConversationSilent, keyOf(conversation), silent, success),
    setConversationDraft: (conversation, draft) =>
      set(UserSettingScope.ConversationDraft, keyOf(conversation), draft),
    setConversationTimestamp(conversation, timestamp) {
      const key = keyOf(conversation)
      // An empty mark counts as 0, so any positive time shows the conversation again. The 'opened'
      // mark then lists it even without messages.
      set(...phone().phoneSetting('removed', key), '')
      set(...phone().phoneSetting('opened', key), timestamp)
    },
    // Conversations that were removed from the list don't add to the sum, because `conversations`
    // leaves them out.
    getUnreadCount(types, lines) {
      const total = { unread: 0, unreadMention: 0, unreadMentionAll: 0 }
      for (const { unreadCount } of phone().conversations(types, lines))
        for (const kind of ['unread', 'unreadMention', 'unreadMentionAll'] as const)
          total[kind] += unreadCount![kind]!
      return toJson(total)
    },
    getConversationUnreadCount: conversation => toJson(phone().unread(keyOf(conversation))),
    clearUnreadStatus: conversation => readAll(keyOf(conversation)),
    clearAllUnreadStatus() {
      for (const { conversation } of phone().conversations([], [])) readAll(placeKey(conversation))
    },
    // Sets the read mark one below the chosen message, so that it and all after it are unread: for
    // uid 1001 the mark becomes 1000. A `messageUid` of '0' chooses the newest counted message of
    // others, any other uid the last one up to and including it. `BigInt` keeps all digits of uids
    // that a number would round.
    setLastReceivedMessageUnRead(conversation, messageUid) {
      const key = keyOf(conversation)
      const last = phone().lastReceived(key, messageUid === '0' ? undefined : messageUid)
      if (last) set(UserSettingScope.UserSettingConversationReaded, key, String(BigInt(last.uid) - 1n))
      return Boolean(last)
    },
    // A map would lose its entries in JSON, so they are spelled out as pairs.
    getConversationRead: conversation =>
      toJson([...(phone().reads.get(keyOf(conversation)) ?? [])].map(([key, value]) => ({ key, value }))),
    getMessageDelivery(conversation) {
      const { type, target } = place(conversation)
      const others =
        type === ConversationType.Group ? membersOf(target).map(member => member.memberId!) : [target]
      return toJson(
        others.flatMap(key => {
          // People without a known time are left out instead of being reported with 0.
          const value = phone().delivered.get(key)
          return value ? { key, value } : []
        }),
      )
    },
    // The first match is the oldest, as lists start with it. 0 means that nothing is unread, since
    // ids start at 1.
    getConversationFirstUnreadMessageId(conversation) {
      const key = keyOf(conversation)
      const isUnread = ({ uid, sender }: KeptMessage) =>
        sender !== phone().userId && isNewer(uid, phone().readUntil(key))
      return phone().list(key).find(isUnread)?.id ?? 0
    },
    clearMessages: conversation => clear(keyOf(conversation)),
    clearMessagesByTime: (conversation, before) =>
      clear(keyOf(conversation), message => message.time < Number(before)),

    sendMessage(conversation, payload, toUsers, _zero, prepared, progress, success, fail) {
      chat.send(place(conversation), fromJson(payload), toUsers, { prepared, progress, success, fail })
    },
    recall: (uid, ...done) => chat.ask('recall', { uid }, ...done),
    deleteRemoteMessage: (uid, ...done) => chat.ask('deleteMessage', { uid }, ...done),
    deleteMessage(messageId) {
      const message = phone().get(messageId)
      if (message) chat.delete(message)
      return Boolean(message)
    },
    getMessages(conversation, types, fromIndex, before, count, withUser) {
      const list = phone().list(keyOf(conversation))
      const isWanted = ofTypes(types)
      const chosen =
        types.length || withUser
          ? list.filter(
              one => one.id === fromIndex || (isWanted(one) && (!withUser || one.sender === withUser)),
            )
          : list
      return phone().records(page(chosen, fromIndex, before, count))
    },
    // `get` tells the two kinds of key apart by their type: a number is an id, a string a uid.
    getMessage: messageId => toText(phone().get(messageId), phone().record),
    getMessageByUid: uid => toText(phone().get(uid), phone().record),
    getRemoteMessages(conversation, before, count, success, fail, types) {
      const page: Sent<'history'> = { conversation: place(conversation), before, count, types }
      // `addHistory` needs the same request to decide whether the messages join the list without a
      // gap. If types were asked for, or `before` isn't listed, they can only be looked up. `page`
      // and `found` are locals here and hide the functions of those names.
      chat.ask('history', page, found => success(phone().records(phone().addHistory(found, page))), fail)
    },
    searchMessage: (conversation, keyword) =>
      phone().records(search(phone().list(keyOf(conversation)), keyword)),
    setMediaMessagePlayed(messageId) {
      const message = phone().get(messageId)
      if (message) set(...phone().phoneSetting('played', message.uid), '1')
    },

    chooseFile(type, success) {
      void pickFiles({ accept: type === 'all' ? undefined : `${type}/*` }).then(([file]) => {
        // Without a chosen file the app hears nothing.
        if (!file) return
        const { name, size } = file
        // An object URL doesn't tell the name of its file, so the name follows as a fragment.
        success({ path: `${URL.createObjectURL(file)}#${name}`, name, size })
      })
    },
    isSupportBigFilesUpload: () => true,
    getUploadMediaUrl(fileName, _mediaType, _contentType, success, fail) {
      const { connection } = chat
      if (!connection) return later(() => fail(ErrorCode.kEcServerTimeout))
      // The random folder keeps files of the same name apart. A '?' separates the parts of
      // `uploadUrl`, so none may remain in the name: 'a?b.png' becomes 'a_b.png'.
      const [path, formPost] = [`${randomKey()}/${fileName.replaceAll('?', '_')}`, 1]
      const uploadUrl = `${connection.server}/media?${connection.token}?${path}`
      later(() => success([uploadUrl, connection.mediaUrl(path), '', formPost]))
    },
    uploadMedia(fileName, data, _mediaType, success, fail, progress) {
      // `atob` gives one character for each byte, so the codes are the bytes; encoding the text as
      // UTF-8 would change those above 127.
      const bytes = Uint8Array.from(atob(data), character => character.charCodeAt(0))
      const tell = (share: number) => progress(Math.round(share * bytes.length), bytes.length)
      const file = new Blob([bytes])
      // The key is made once for each `upload`, whose repeated attempts therefore all lead to the
      // same path.
      chat.request(connection => connection.upload(file, fileName, randomKey(), tell), success, fail)
    },
  }
}

/**
 * A missing value becomes empty text, not JSON, so it has to be checked for before parsing.
 */
const toText = <T, R = T>(value: T | undefined, convert = (one: T) => one as unknown as R): Json<R> =>
  value === undefined ? '' : toJson(convert(value))

const found = <T>(value: T | undefined, success: Answer<Json<T>>, fail: Failure) =>
  later(() => (value === undefined ? fail(ErrorCode.kEcServerNotExist) : success(toJson(value))))
