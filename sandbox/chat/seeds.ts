/*
 * Gives the chat server a past: talks with repairers about open orders, talks with a colleague,
 * notes to oneself and a group with a long record. Messages are made by `compose` and posted under
 * `server.at`, which sets the server's clock to an earlier time for one call, so they take the
 * same way as live ones. Read marks are set after the messages they should cover, because reading
 * goes up to the last message present. The returned pairs tell the caller which orders belong to
 * which conversation.
 */
import { MessageContentType } from '@/vesk/codes'
import { placeOf, type Place } from '@/vesk/browser/wire'
import type { MessagePayload } from '@/vesk/contents/MessageContent'
import { GroupType, ModifyGroupInfoType } from '@/vesk/models/groups'
import type { World } from '../world'
import { atWork, type OutRepair } from '../world/outRepairs'
import { extra, isLarge } from '../world/size'
import { notice } from './groups'
import { fileTransfer, repairerAccount, userAccount } from './people'
import { compose, history, type SampleName } from './samples'
import type { ChatServer } from './server'

const minute = 60_000
/**
 * A chat of two as its sender sees it, so `target` is the one who receives.
 */
const single = (target: string) => placeOf({ type: 0, target, line: 0 })

type Line = [whose: 'me' | 'other', kind: SampleName, text?: string]

/**
 * The number of talks also limits how many repairers get one. In the first talk the quote finds
 * the picture, the last thing that the other side has sent, and so carries the digest `[图片]`.
 */
const talks: Line[][] = [
  [
    ['me', 'text', '师傅，机床停着等您，大概几点能到？'],
    ['other', 'text', '上午那一单刚收尾，四十分钟左右到。'],
    ['me', 'picture'],
    ['other', 'text', '看到了，先别通电。把电柜门打开散散热。'],
    ['other', 'quote', '到了先测绝缘，备件我带着。'],
  ],
  [
    ['other', 'text', '昨天拆下来的轴承我看过了，滚道有点蚀。'],
    ['other', 'voice'],
    ['me', 'text', '那就整套换，型号您定。'],
    ['other', 'file', '更换件清单'],
    ['other', 'card'],
    ['other', 'call'],
  ],
  [
    ['me', 'location', '砺岚智造园东门'],
    ['other', 'sticker'],
    ['other', 'video'],
    ['other', 'text', '试转正常，噪声降下来了。'],
  ],
  [
    ['other', 'link', '主轴保养周期与油品对照'],
    ['other', 'longText', '转速 8000 以上每 2000 小时换一次脂。'],
    ['me', 'text', '收到，我加到保养计划里。'],
    ['other', 'tip', '对方已完成实名认证'],
    ['other', 'unknown', '工单卡片'],
  ],
]

/** What has been said before the app starts: about open orders, among colleagues and in a group. */
export function seedChats(server: ChatServer, world: World) {
  const me = userAccount(1001)
  const colleague = userAccount(1004)
  const owner = userAccount(1002)
  const now = Date.now()

  function say(from: string, place: Place, minutesAgo: number, kind: SampleName, text?: string) {
    // Composed before posting, so a quote can only find what was said earlier. Lines of a talk
    // must therefore be said in order.
    const { content, flag } = compose(server, from, place, kind, text)
    return server.at(now - minutesAgo * minute, () => server.post(from, place, content, { flag }))
  }

  function talk(user: string, other: string, lines: Line[], minutesAgo: number) {
    for (const [index, [whose, kind, text]] of lines.entries()) {
      const [from, to] = whose === 'me' ? [user, other] : [other, user]
      // Lines are two minutes apart: a talk of five that begins 45 minutes ago ends 37 minutes
      // ago. The start has to be further back than the whole talk lasts.
      say(from, single(to), minutesAgo - index * 2, kind, text)
    }
  }

  /** Who works on an open order of theirs, each once, with that order. */
  const helpers = (isMine: (order: OutRepair) => boolean) =>
    new Map(
      world.outRepairs
        .filter(order => order.repairer && atWork.includes(order.state) && isMine(order))
        .map(order => [order.repairer!.userId, order]),
    )
  // For a repairer with several open orders the map keeps the place of the first and the value of
  // the last, so he gets one talk and one bound order.
  const company = [...helpers(({ reporter }) => reporter.tenantId === 2001)].slice(0, talks.length)
  const own = [...helpers(({ reporter }) => userAccount(reporter.userId) === owner)].slice(0, 1)
  // Later entries lie further back: the talks begin 45, 235, 425 and 615 minutes ago, which puts
  // the first repairer on top.
  for (const [index, [repairer]] of company.entries())
    talk(me, repairerAccount(repairer), talks[index]!, 45 + index * 190)
  for (const [repairer] of own) talk(owner, repairerAccount(repairer), talks[0]!, 70)

  talk(
    me,
    colleague,
    [
      ['other', 'text', '下午的设备例会改到三点，别忘了带点检汇总。'],
      ['me', 'text', '好的，磨床那几项我单独列出来。'],
    ],
    26 * 60,
  )
  // The second line of the talk above was said two minutes after its start, so nine minutes after
  // it this one comes last. The uid is needed to recall it.
  const recalled = say(me, single(colleague), 26 * 60 - 9, 'text', '会议室订在二楼。')
  server.calls.recall(me, { uid: recalled.uid })
  say(colleague, single(me), 25 * 60, 'invitation', '设备例会')
  say(me, single(fileTransfer), 50 * 60, 'text', '空压机铭牌参数：7.5 kW，0.8 MPa')

  // `seedGroup` gives out roles by position: the colleague, then foreman, mechanic and
  // electrician, and whoever follows counts as a repairman.
  seedGroup(server, me, [
    colleague,
    ...[1011, 1012, 1023].map(userAccount),
    ...company.slice(0, 2).map(([repairer]) => repairerAccount(repairer)),
  ])

  const crowd = extra(3000, index => userAccount(100_001 + index))
  // One message from each, the first 60 hours ago and each further one a minute older, so the
  // conversations have a definite order.
  for (const [index, one] of crowd.slice(0, 2000).entries())
    say(one, single(me), 60 * 60 + index, 'text', '设备已恢复运行。')
  if (isLarge) seedCrowd(server, me, crowd)

  // These two have no stream whose end could turn them offline, so they stay online until
  // `setOnline` is called for them again.
  for (const [repairer] of company.slice(0, 2)) server.setOnline(repairerAccount(repairer), true)
  // Two conversations wait to be read.
  const places = [...company.slice(1).map(([repairer]) => repairerAccount(repairer)), colleague, fileTransfer]
  // Left out are the first repairer and the group, in which `seedGroup` reads before the last line
  // is said.
  for (const target of places) server.read(me, single(target))
  // The keys are made of plain user ids, not of chat accounts: `1001-` or `1002-` and the id of
  // the repairer.
  return [
    ...company.map(([repairer, { id }]) => [`1001-${repairer}`, [id]] as const),
    ...own.map(([repairer, { id }]) => [`1002-${repairer}`, [id]] as const),
  ]
}

/** The group of a large company, and one who sends all that he films and a long chat history. */
function seedCrowd(server: ChatServer, me: string, crowd: string[]) {
  const groupId = server.calls.createGroup(me, {
    groupId: '',
    type: GroupType.Restricted,
    name: '全厂通知',
    portrait: '',
    extra: '',
    memberIds: crowd,
    notice: '',
  })
  const group = placeOf({ type: 1, target: groupId, line: 0 })
  const begin = Date.now() - 40 * 60 * minute
  // Skips `say` and its flag, so everything here is posted with the default one. `index` is the
  // minute after `begin`.
  const post = (from: string, place: Place, index: number, content: MessagePayload) =>
    server.at(begin + index * minute, () => server.post(from, place, content))
  for (let index = 0; index < 60; index++) {
    // Odd lines are mine and even ones come from the crowd: the first from crowd[0], the third
    // from crowd[2].
    const from = index % 2 ? me : crowd[index]!
    post(from, group, index, compose(server, from, group, 'text', `${index + 1}号车间已盘点完毕。`).content)
  }
  // Must follow the posts, since each reader's mark is set to the last message there is now.
  for (const one of crowd.slice(0, 300)) server.read(one, group)

  const [reporter = ''] = crowd
  const place = single(me)
  for (let index = 0; index < 50; index++)
    post(reporter, place, index, compose(server, reporter, place, 'video').content)
  // Seven senders take turns. The times run from 300 to 101 minutes before `begin`, each
  // different, as the uids made in `history` need it.
  const lines = Array.from({ length: 200 }, (_, index) => ({
    sender: crowd[index % 7]!,
    target: me,
    text: `${index + 1}号机床本月点检正常，油位与气压都在范围内。`,
    time: begin - (300 - index) * minute,
  }))
  // Minutes 50 and 51 follow the fifty videos, which take 0 to 49.
  post(reporter, place, 50, history('群的聊天记录', lines))
  post(reporter, place, 51, compose(server, reporter, place, 'text', '本月的点检都在这里。').content)
}

/** A group in whose past everything has happened that can happen to one. */
function seedGroup(server: ChatServer, me: string, others: string[]) {
  const { calls } = server
  let time = Date.now() - 20 * 24 * 60 * minute
  // The clock moves on before `run` starts, so each step lies seven minutes after the one before
  // and the order of the calls is the order of the record.
  const step = <T>(run: () => T) => server.at((time += 7 * minute), run)
  const [colleague = '', foreman = '', mechanic = '', electrician = '', ...repairmen] = others
  const groupId = step(() =>
    calls.createGroup(me, {
      groupId: '',
      type: GroupType.Restricted,
      name: '主轴大修',
      portrait: '',
      extra: '',
      memberIds: [colleague, foreman, mechanic],
      notice: '',
    }),
  )
  const change = { groupId, notice: '' } as const
  const place = placeOf({ type: 1, target: groupId, line: 0 })
  const say = (from: string, kind: SampleName, text?: string) =>
    step(() => {
      const { content, flag } = compose(server, from, place, kind, text)
      server.post(from, place, content, { flag })
    })
  const modify = (type: number, value: string) =>
    step(() => calls.modifyGroupInfo(me, { ...change, type, value }))
  // Posts a notice without doing what it tells. `record` is spread last and may replace the `o`
  // given here, as the notice about the leaver does.
  const tell = (type: number, record: object) =>
    step(() => server.post(me, place, notice(type, { g: groupId, o: me, ...record }), { flag: 1 }))

  const [leaver, stranger] = ['1030-1', '1031-1']
  // Both have to be members first, so that one can quit and the other can be removed in the next
  // steps.
  step(() => calls.addMembers(me, { ...change, memberIds: [electrician, ...repairmen, leaver, stranger] }))
  step(() => calls.quitGroup(leaver, change))
  step(() => calls.kickoffMembers(me, { ...change, memberIds: [stranger] }))
  tell(MessageContentType.QuitGroup_Visible_Notification, { o: leaver })
  tell(MessageContentType.KickOffGroupMember_Visible_Notification, { ms: [stranger] })
  modify(ModifyGroupInfoType.Modify_Group_Name, '主轴大修协调群')
  modify(ModifyGroupInfoType.Modify_Group_Extra, '龙门加工中心')
  // On and off again, so that the group has both changes in its past and ends with '0'.
  for (const value of ['1', '0']) modify(ModifyGroupInfoType.Modify_Group_Mute, value)
  modify(ModifyGroupInfoType.Modify_Group_JoinType, '1')
  modify(ModifyGroupInfoType.Modify_Group_PrivateChat, '0')
  modify(ModifyGroupInfoType.Modify_Group_Portrait, '')
  step(() => calls.modifyGroupAlias(foreman, { ...change, alias: '机修班长' }))
  // From here to the jump in time only notices are posted: the colleague gets no new role, the
  // mechanic isn't silenced and the owner remains.
  tell(MessageContentType.SetGroupManager_Notification, { n: '1', ms: [colleague] })
  tell(MessageContentType.MuteGroupMember_Notification, { n: '0', ms: [mechanic] })
  tell(MessageContentType.AllowGroupMember_Notification, { n: '1', ms: [mechanic] })
  tell(MessageContentType.TransferGroupOwner_Notification, { m: me })
  tell(MessageContentType.ModifyGroupMemberExtra_Notification, { n: '现场负责', m: foreman })
  tell(MessageContentType.VOIP_CONTENT_TYPE_ADD_PARTICIPANT, {
    initiator: me,
    audioOnly: 1,
    pin: '',
    participants: [mechanic],
    existParticipants: [],
  })

  // Leaves the distant past for today. Later steps count on from here, and so do the times in the
  // forwarded history.
  time = Date.now() - 3 * 60 * minute
  say(foreman, 'text', '拉刀机构已经拆下来了，碟簧断了两片。')
  // There is no repairman in the group if nobody works on an open order; then the mechanic speaks.
  say(repairmen[0] ?? mechanic, 'text', '碟簧我这边有，下午带过去。')
  step(() =>
    server.post(
      colleague,
      place,
      history('周启衡和顾明川的聊天记录', [
        { sender: colleague, target: me, text: '大修预算批下来了吗？', time: time - 90 * minute },
        { sender: me, target: colleague, text: '批了，按原方案走。', time: time - 88 * minute },
      ]),
    ),
  )
  // Reading comes before the mention, so that exactly this one waits unread.
  server.read(me, place)
  say(mechanic, 'mention', '四点在龙门机床旁边碰个头')
}
