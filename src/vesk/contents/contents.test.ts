/*
 * Checks contents against the payloads that other clients send. The table `wires` holds a sample
 * of each registered type and feeds several tests: the round trip, the wording of group notices
 * and the favourites. A recording client stands in for the native one and answers with the names
 * in `people`, so the expected sentences depend on that record. The remaining tests build contents
 * by hand for cases that the table doesn't cover, such as nested histories, cut quotes and local
 * files.
 */
import '../contentTable'
import { Capacitor } from '@capacitor/core'
import { beforeEach, expect, it, vi } from 'vitest'
import { utf8_to_b64 } from '../base64'
import type { ChatClient } from '../client/ChatClient'
import { useRecordingClient } from '../client/recordingClient'
import { MessageContentType, MessageStatus } from '../codes'
import { Conversation, ConversationType } from '../conversation'
import { toJson } from '../json'
import { Message } from '../Message'
import { FavItem } from '../models/FavItem'
import { MessageConfig } from '../registry'
import { CompositeMessageContent } from './CompositeMessageContent'
import * as groups from './groupNotifications'
import { FileMessageContent, ImageMessageContent, StickerMessageContent } from './media'
import type { MessagePayload } from './MessageContent'
import { RecallMessageNotification } from './notifications'
import { QuoteInfo, TextMessageContent } from './text'

/**
 * Numbers of this size lie 16 apart in a double, so this odd one would be changed if it ever
 * passed through `Number`.
 */
const uid = '75735276990792721'

/** A user's record: the name that the group uses, the friend's own and the official one. */
const people: Record<string, object> = {
  A: { uid: 'A', groupAlias: '班长', friendAlias: '老周', displayName: '周启衡' },
  B: { uid: 'B', displayName: '顾明川' },
  C: { uid: 'C' },
}
/**
 * Without a group the alias used there is blanked: A is 班长 within a group and 老周 outside. An
 * unknown id, `me` among them, gives an empty string instead of JSON.
 */
const getUserInfo: ChatClient['getUserInfo'] = (userId, _refresh, groupId) =>
  people[userId] ? toJson({ ...people[userId], ...(!groupId && { groupAlias: '' }) }) : ''

// Each test gets a fresh client whose signed-in user is `me`. The console is silenced because some
// cases fail on purpose and are logged.
beforeEach(() => {
  useRecordingClient({ getUserId: () => 'me', getUserInfo })
  for (const method of ['warn', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {})
})

/**
 * The sender matters to notifications: with `me` they speak of the user's own deed, with the
 * default A of somebody else's.
 */
const read = (payload: MessagePayload, from = 'A') => Message.messageContentFromMessagePayload(payload, from)

/**
 * The empty local path has to be there, since `MediaMessageContent` writes that member even when
 * it has no file on the phone.
 */
const media = (mediaType: number) => ({
  mediaType,
  remoteMediaUrl: 'https://files.example.com/1',
  localMediaPath: '',
})
/**
 * The members stand in the order in which `toEntry` lists them, and unset ones are absent. The
 * text is compared in its encoded form, so another order would fail the round trip.
 */
const entry = (words: string) =>
  `{"uid":${uid},"type":1,"target":"g1","line":0,"from":"A","tos":"","direction":1,"status":6,` +
  `"serverTime":1550849394256,"ctype":1,"csc":"${words}","cmt":0,"cmts":[]}`

/** Each content as other clients write it. `binary` is the text within `binaryContent`. */
const wires: [type: number, fields: MessagePayload & { binary?: string }][] = [
  [0, { content: 'from a newer app' }],
  [1, { searchableContent: '好', binary: `{"quote":{"u":${uid},"i":"A","n":"周启衡","d":"主轴异响"}}` }],
  [9, { searchableContent: '好' }],
  [2, { ...media(2), content: '{"duration":4}' }],
  [3, { ...media(1), binaryContent: 'iVBORw0KGgo=' }],
  [4, { searchableContent: '车间', binaryContent: 'iVBORw0KGgo=', content: '{"lat":31.7,"long":119.9}' }],
  [5, { ...media(4), searchableContent: '图纸.pdf', content: '86' }],
  [6, { ...media(3), binaryContent: 'iVBORw0KGgo=', content: '{"d":3,"duration":3}' }],
  [7, { ...media(4), binary: '{"x":200,"y":200}' }],
  [8, { searchableContent: '手册', binary: '{"d":"第三章","u":"https://example.com","t":""}' }],
  [10, { content: 'B', binary: '{"t":0,"n":"gu","d":"顾明川","p":"https://example.com/b.png","f":"A"}' }],
  [11, { content: '记录', searchableContent: '好 行 ', binary: `{"ms":[${entry('好')},${entry('行')}]}` }],
  [31, { binary: `{"u":${uid},"t":1550849394256}` }],
  [80, { content: 'A', binary: uid, extra: `{"s":"A","t":1,"sc":"好","ts":${uid}}` }],
  [81, { content: 'A', binary: uid }],
  [90, { content: '已转接' }],
  [91, { content: '2' }],
  [92, {}],
  [93, {}],
  [94, { mediaType: 4, binary: '{"p":3,"t":"s1"}' }],
  [104, { binary: '{"g":"g1","n":"主轴组","o":"A"}' }],
  [105, { binary: '{"g":"g1","o":"A","ms":["B","C"]}' }],
  [106, { binary: '{"g":"g1","ms":["B","C"],"o":"A"}' }],
  [107, { binary: '{"g":"g1","o":"A"}' }],
  [108, { binary: '{"g":"g1","o":"A"}' }],
  [109, { binary: '{"g":"g1","o":"A","m":"B"}' }],
  [110, { binary: '{"g":"g1","n":"主轴组","o":"A"}' }],
  [111, { binary: '{"g":"g1","n":"小顾","o":"A","m":"B"}' }],
  [112, { binary: '{"g":"g1","o":"A"}' }],
  [113, { binary: '{"g":"g1","o":"A","n":"0"}' }],
  [114, { binary: '{"g":"g1","o":"A","n":"2"}' }],
  [115, { binary: '{"g":"g1","o":"A","n":"0"}' }],
  [117, { binary: '{"g":"g1","o":"A","n":"1","ms":["B","C"]}' }],
  [118, { binary: '{"g":"g1","o":"A","n":"1","ms":["B","C"]}' }],
  [119, { binary: '{"g":"g1","o":"A","n":"0","ms":["B","C"]}' }],
  [120, { binary: '{"g":"g1","ms":["B"],"o":"A"}' }],
  [121, { binary: '{"g":"g1","o":"A"}' }],
  [122, { binary: '{"g":"g1","n":"x","o":"A"}' }],
  [123, { binary: '{"g":"g1","n":"x","o":"A","m":"B"}' }],
  [400, { content: 'c1', binary: '{"c":1,"e":2,"s":3,"a":1,"ts":["A","B"],"t":"A","p":"7"}' }],
  [401, { content: 'c1', binary: '1', extra: `{"u":${uid}}` }],
  [402, { content: 'c1', binary: `{"r":3,"u":${uid}}`, pushData: `{"r":3,"u":${uid}}` }],
  [403, { content: 'c1', binary: '{"sdp":"声"}' }],
  [404, { content: 'c1', binary: '0' }],
  [405, { content: 'c1', binary: '1' }],
  [
    406,
    {
      content: 'c1',
      binary: '{"initiator":"A","audioOnly":1,"pin":"7","participants":["B"],"existParticipants":[]}',
    },
  ],
  [407, { content: 'c1', binary: '{"existParticipants":[{"userId":"A"}],"videoMuted":true}' }],
  [408, { content: 'c1', binary: '{"h":"A","s":1,"t":"会","d":"","audience":1,"advanced":0,"a":1,"p":"7"}' }],
  [410, { content: 'c1', binary: '{"a":true}' }],
  [411, { content: 'c1' }],
]

// Adding a type to the registry without a sample here fails this test. The length catches a type
// listed twice, which the sets alone would hide.
it('knows how every type travels', () => {
  const known = MessageConfig.MessageContents.map(({ type }) => type)
  expect(wires).toHaveLength(known.length)
  expect(new Set(wires.map(([type]) => type))).toEqual(new Set(known))
})

// Decodes a sample and encodes the result, which must give the same payload. A content that drops
// a field, renames one or writes its JSON in another order is found out here.
it.each(wires)('reads type %i, and writes it as it came', (type, { binary, ...fields }) => {
  const payload = { type, mentionedType: 0, mentionedTargets: [], ...fields }
  // Samples without `binary` either have no `binaryContent` or give it directly among their
  // fields.
  if (binary) payload.binaryContent = utf8_to_b64(binary)
  // `toEqual` takes an undefined member for an absent one, so a content may leave its optional
  // fields unset.
  expect(read(payload).encode()).toEqual(payload)
})

const { CreateGroup_Notification, AddGroupMember_Notification } = MessageContentType

// Each row gives the type, the words for the user's own deed and those for A's. The rows that say
// 老周 rather than 班长 expect the name as it is known outside the group.
it.each([
  [CreateGroup_Notification, '您创建了群组 主轴组', '老周创建了群组 主轴组'],
  [AddGroupMember_Notification, '您邀请: 顾明川 <C>加入了群组', '班长邀请: 顾明川 <C>加入了群组'],
  [106, '您把  顾明川 <C> 移除了群组', '班长把  顾明川 <C> 移除了群组'],
  [107, '您退出了群组', '班长退出了群组'],
  [108, '您解散了群组', '班长解散了群组'],
  [109, '您把群转让给了 顾明川', '班长把群转让给了 顾明川'],
  [110, '您修改群名称为：主轴组', '班长修改群名称为：主轴组'],
  [111, '你修改顾明川的群昵称为小顾', '老周修改顾明川的群昵称为小顾'],
  [112, '您修改群头像', '班长修改了群头像'],
  [113, '您 关闭了全员禁言', '班长 关闭了全员禁言'],
  [114, '您 只关闭了加入群组功能', '班长 只关闭了加入群组功能'],
  [115, '您 开启了成员私聊', '班长 开启了成员私聊'],
  [117, '您把  顾明川 <C> 设置为了管理员', '班长把  顾明川 <C> 设置为了管理员'],
  [118, '您把 顾明川 <C>设置了禁言', '班长把 顾明川 <C>设置了禁言'],
  [119, '您把 顾明川 <C>取消群禁言时发言权限', '班长把 顾明川 <C>取消群禁言时发言权限'],
  [122, '你修改群附加信息为x', '老周修改群附加信息为x'],
  [123, '你修改顾明川的群成员信息为x', '老周修改顾明川的群成员信息为x'],
])('tells what happened in a group, type %i', (type, own, others) => {
  // Borrows the record from `wires`, so a type in this list needs a sample with `binary` there.
  const binaryContent = utf8_to_b64(wires.find(([wire]) => wire === type)![1].binary!)
  // The record still names A as the one who acted. The sender alone, `me` here, turns the sentence
  // to 您 or 你.
  expect(read({ type, binaryContent }, 'me').digest()).toBe(own)
  expect(read({ type, binaryContent }, 'A').digest()).toBe(others)
})

it('finds words for a group notice that lacks something, or none', () => {
  // The one who invites is also the only one invited, which reads as joining by oneself.
  const join = new groups.AddGroupMemberNotification({ invitor: 'A', invitees: ['A'] })
  expect(join.digest()).toBe('老周 加入了群组')
  // Without a list of members the sentence simply lacks their names.
  expect(new groups.MuteGroupMemberNotification({ operator: 'B' }).digest()).toBe('顾明川把取消了禁言')
  const rename = new groups.ChangeGroupNameNotification({ operator: 'B' })
  // The missing name goes through encoding and decoding first, and must leave a blank at the end
  // rather than the word undefined.
  rename.decode(rename.encode())
  expect(rename.digest()).toBe('顾明川修改群名称为：')
  // An empty string is also what `digest` returns when `formatNotification` throws, so one bad
  // notice doesn't break a list.
  expect(new groups.GroupSetManagerNotificationContent({ operator: 'B' }).digest()).toBe('')
})

// The content is the same in both chats; the message passed to `digest` decides whether the name
// used in the group or the friend's own is shown.
it('names whoever has recalled a message', () => {
  const recall = new RecallMessageNotification('A', 1n)
  const inGroup = new Message(new Conversation(ConversationType.Group, 'g1'), recall)
  const alone = new Message(new Conversation(ConversationType.Single, 'A'), recall)
  expect([inGroup, alone].map(message => recall.digest(message))).toEqual([
    '班长撤回了一条消息',
    '老周撤回了一条消息',
  ])
  // Without a message no name can be chosen for somebody else, while the user's own recall needs
  // none.
  expect(recall.digest()).toBe('')
  expect(new RecallMessageNotification('me').digest()).toBe('你撤回了一条消息')
})

it('quotes no more than 48 characters, and halves no emoji', () => {
  // The emoji is two signs and a joiner, five UTF-16 units together. 45 and 5 make 50, above the
  // limit of 48, so it is dropped whole and 45 characters remain.
  const text = `${'异'.repeat(45)}👩‍🔧好`
  const message = new Message(new Conversation(0, 'A'), new TextMessageContent(text))
  expect(QuoteInfo.initWithMessage(message).messageDigest).toBe('异'.repeat(45))
  // With plain characters at the limit the cut falls at exactly 48.
  message.messageContent = new TextMessageContent('异'.repeat(60))
  expect(QuoteInfo.initWithMessage(message).messageDigest).toBe('异'.repeat(48))
})

// Here the uid is quoted and the members are spelled out, unlike the short form in `wires`. The
// two zero characters behind the last brace must be cut off before the JSON is parsed.
it('reads a quote with long names, and bytes behind its end', () => {
  const quote = `{"quote":{"messageUid":"${uid}","userId":"A","userDisplayName":"周","messageDigest":"好"}}\0\0`
  expect(read({ type: 1, searchableContent: '行', binaryContent: utf8_to_b64(quote) })).toMatchObject({
    quoteInfo: { messageUid: BigInt(uid), userId: 'A', userDisplayName: '周', messageDigest: '好' },
  })
})

it('keeps whole messages in a chat history, another history among them', () => {
  // The time goes in as a number and is expected back as a `bigint`, because `serverTime` is read
  // as a 64-bit member.
  const message = (content: Message['messageContent']) =>
    Object.assign(new Message(new Conversation(1, 'g1'), content), {
      from: 'me',
      messageUid: BigInt(uid),
      timestamp: 1550849394256,
      status: MessageStatus.Sent,
    })
  const inner = new CompositeMessageContent()
  // The words look like a JSON member named `uid`, so they would show if the handling of long
  // integers touched text inside a string.
  inner.setMessages([message(new TextMessageContent('"uid":5'))])
  const outer = new CompositeMessageContent()
  outer.setMessages([
    message(inner),
    message(new StickerMessageContent('', 'https://example.com/s.png', 200, 200)),
    message(new groups.QuitGroupNotification({ operator: 'me' })),
  ])
  const payload = outer.encode()
  // Two spaces: the inner history puts one behind its text, and the outer one adds another. The
  // sticker and the notice have no words to add.
  expect(payload.searchableContent).toBe('"uid":5  ')
  const { messages } = read(payload) as CompositeMessageContent
  // The array must match in length too, so none of the three may get lost. `fromSelf` is true
  // because each entry is decoded with its own sender.
  expect(messages).toMatchObject([
    { messageUid: BigInt(uid), timestamp: 1550849394256n, from: 'me' },
    { messageContent: { remotePath: 'https://example.com/s.png', mediaType: 7, width: 200 } },
    { messageContent: { fromSelf: true, operator: 'me' } },
  ])
  // Goes down one level to show that a history within a history is restored as real messages, not
  // as bare payloads.
  const [nested] = (messages[0]!.messageContent as CompositeMessageContent).messages
  expect(nested!.messageContent.digest()).toBe('"uid":5')
})

it('names a file by what is known of it', () => {
  const remote = 'https://example.com/a/图纸.pdf'
  // With no local file the name comes from the last part of the remote address.
  expect(new FileMessageContent('', remote)).toMatchObject({ name: '图纸.pdf', remotePath: remote })
  // This picker gives the folder alone. "/cache/" doesn't contain "a.txt", so the two are joined
  // to the full path.
  expect(new FileMessageContent({ path: '/cache/', name: 'a.txt', size: 3 })).toMatchObject({
    localPath: '/cache/a.txt',
    name: 'a.txt',
    size: 3,
  })
})

it('shows a picture from the phone until it is uploaded', () => {
  // Takes the place of the conversion that Capacitor does on a phone, so a path with a leading
  // slash turns into a fixed address that can be compared.
  vi.spyOn(Capacitor, 'convertFileSrc').mockImplementation(path => path.replace(/^\//, 'https://localhost/'))
  const remote = 'https://example.com/1.jpg'
  // A local path is converted, a blob address loses the name behind its #, and a remote address
  // wins over the local file.
  expect([
    new ImageMessageContent('/cache/1.jpg').address,
    new ImageMessageContent('blob:https://example.com/5#1.jpg').address,
    new ImageMessageContent('/cache/1.jpg', remote).address,
  ]).toEqual(['https://localhost/cache/1.jpg', 'blob:https://example.com/5', remote])
})

it.each(wires.filter(([type]) => [1, 2, 3, 5, 6, 11].includes(type)))(
  'finds a favourite of type %i again',
  (type, { binary, ...fields }) => {
    // The quote of type 1 is left off, so that sample is compared as plain text. Type 11 needs its
    // record, since its messages are in there.
    const binaryContent = binary && type !== 1 ? utf8_to_b64(binary) : fields.binaryContent
    const content = read({ type, ...fields, binaryContent })
    const message = Object.assign(new Message(new Conversation(0, 'A'), content), {
      from: 'A',
      messageUid: 5n,
    })
    // Goes to a favourite and straight back; the uid and the whole content must survive, not just
    // the words shown.
    const found = FavItem.fromMessage(message).toMessage()
    expect(found.messageUid).toBe(5n)
    expect(found.messageContent).toEqual(content)
  },
)
