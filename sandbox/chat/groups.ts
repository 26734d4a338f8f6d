/*
 * Keeps the groups of the sandbox chat and their members in memory, and carries out the calls that
 * change them. A call first checks the caller's membership or role and refuses by throwing, then
 * changes the two maps and announces the change as a message in the group. Membership changes go
 * through setMembers, which keeps the owner, the member count and the notes to everybody concerned
 * in step. Time, people, notes and posting are supplied by the caller through Surroundings, and
 * the returned object adds the lookups that the rest of the server needs.
 */
import { placeOf, uidAt, type Group, type Members, type Place } from '@/vesk/browser/wire'
import { ErrorCode, MessageContentType, PersistFlag } from '@/vesk/codes'
import { toBinary } from '@/vesk/contents/binary'
import type { MessagePayload } from '@/vesk/contents/MessageContent'
import { ConversationType } from '@/vesk/conversation'
import { GroupMemberType, ModifyGroupInfoType } from '@/vesk/models/groups'
import type { Kind } from './lines'
import type { People } from './people'
import { refuse } from './refusal'
import type { Calls } from './server'

interface Surroundings {
  people: People
  now(): number
  note(userIds: Iterable<string>, kind: Kind, id: string): void
  post(sender: string, place: Place, content: MessagePayload, options: { flag: number }): unknown
  read(userId: string, place: Place): void
}

/** The text of a group's notification is written by each phone; here stands what happened. */
export const notice = (type: number, record: object): MessagePayload => ({
  type,
  binaryContent: toBinary(record),
  mentionedType: 0,
  mentionedTargets: [],
})

const { Normal, Manager, Owner } = GroupMemberType

/**
 * Ties each type of change to the field it writes and the notification it causes. A type that
 * isn't listed here is refused by modifyGroupInfo.
 */
const fields: Record<number, [field: keyof Group, notification: number] | undefined> = {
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
}
/**
 * Fields kept as numbers though their new value is converted from what the call passes: a mute of
 * '1' is stored as 1.
 */
const numbers: readonly string[] = ['mute', 'joinType', 'privateChat'] satisfies (keyof Group)[]

type GroupCalls = Pick<
  Calls,
  | 'createGroup'
  | 'addMembers'
  | 'kickoffMembers'
  | 'quitGroup'
  | 'dismissGroup'
  | 'modifyGroupInfo'
  | 'modifyGroupAlias'
>

export function createGroups({ people, now, note, post, read }: Surroundings) {
  // Both maps are keyed by group ID. An entry here has to exist before setMembers runs, since that
  // spreads the old entry into the new one.
  const groups = new Map<string, Group>()
  const members = new Map<string, Members['members']>()
  let count = 0

  const placeOfGroup = (groupId: string) =>
    placeOf({ type: ConversationType.Group, target: groupId, line: 0 })
  // An unknown group has no members, so checks through memberOf refuse with "not in group" instead
  // of failing on undefined.
  const membersOf = (groupId: string) => members.get(groupId) ?? []
  const memberIds = (groupId: string) => membersOf(groupId).map(({ memberId }) => memberId!)
  const memberOf = (userId: string, groupId: string) =>
    membersOf(groupId).find(({ memberId }) => memberId === userId) ?? refuse(ErrorCode.kEcServerNotInGroup)

  // Refuses for somebody outside the group rather than returning false, because memberOf throws.
  const manages = (userId: string, groupId: string) =>
    ([Manager, Owner] as unknown[]).includes(memberOf(userId, groupId).type)
  const checkManager = (userId: string, groupId: string) =>
    manages(userId, groupId) || refuse(ErrorCode.kEcServerNotRight)

  /** Tells the group what has happened to it, in the words of whoever did it, if he has given any. */
  function announce(
    userId: string,
    groupId: string,
    given: MessagePayload | '',
    type: number,
    record: object,
  ) {
    // An empty string counts as no words given, and the notification is then built from the
    // group's ID and the record.
    const content = given || notice(type, { g: groupId, ...record })
    // Stored in the history, but with a flag other than that of ordinary counted messages.
    post(userId, placeOfGroup(groupId), content, { flag: PersistFlag.Persist })
  }

  function setMembers(groupId: string, list: Members['members']) {
    // Joins the members before and after the change, so that those who were removed hear of it
    // too. It must be read before the map is overwritten.
    const everybody = new Set([...memberIds(groupId), ...list.map(({ memberId }) => memberId!)])
    // A group whose owner has gone could never be changed again.
    const owner = list.find(({ type }) => type === Owner) ?? list[0]
    members.set(
      groupId,
      list.map(member => (member === owner ? { ...member, type: Owner } : member)),
    )
    const change = { owner: owner?.memberId, memberCount: list.length, memberUpdateDt: now() }
    groups.set(groupId, { ...groups.get(groupId)!, ...change })
    note(everybody, 'members', groupId)
    note(everybody, 'group', groupId)
  }
  const removeMembers = (groupId: string, gone: string[]) =>
    setMembers(
      groupId,
      membersOf(groupId).filter(({ memberId }) => !gone.includes(memberId!)),
    )
  const newMember = (groupId: string, memberId: string, type: number = Normal) => ({
    groupId,
    memberId,
    alias: '',
    type,
    createDt: now(),
  })

  const calls: GroupCalls = {
    createGroup(userId, { groupId, type, name, portrait, extra, memberIds: others, notice: given }) {
      // A given ID is kept; otherwise one is made from the time and a counter that rises with each
      // use, so two groups made in the same millisecond still differ in their input.
      const target = groupId || `g${uidAt(now(), ++count)}`
      if (groups.has(target)) refuse(ErrorCode.kEcServerGroupAlreadyExist)
      groups.set(target, { target, name, portrait, extra, type, updateDt: now() })
      // The creator comes first, the set drops repeated IDs, and people.get sorts out unknown
      // ones. With creator A and others A, B, B, the group gets A and B.
      const invited = [...new Set([userId, ...others.filter(people.get)])]
      setMembers(
        target,
        invited.map(member => newMember(target, member, member === userId ? Owner : Normal)),
      )
      announce(userId, target, given, MessageContentType.CreateGroup_Notification, { n: name, o: userId })
      return target
    },
    addMembers(userId, { groupId, memberIds: added, notice: given }) {
      memberOf(userId, groupId)
      // With join type 2 membership isn't enough: only a manager or the owner may add people.
      if (groups.get(groupId)!.joinType === 2) checkManager(userId, groupId)
      const known = memberIds(groupId)
      // Unknown people and those already in the group are left out. If nobody remains, the call
      // ends without a change or an announcement.
      const invited = added.filter(one => people.get(one) && !known.includes(one))
      if (!invited.length) return
      // Earlier messages don't count as unread for them.
      for (const one of invited) read(one, placeOfGroup(groupId))
      setMembers(groupId, [...membersOf(groupId), ...invited.map(one => newMember(groupId, one))])
      const record = { o: userId, ms: invited }
      announce(userId, groupId, given, MessageContentType.AddGroupMember_Notification, record)
    },
    kickoffMembers(userId, { groupId, memberIds: removed, notice: given }) {
      checkManager(userId, groupId)
      const record = { ms: removed, o: userId }
      // Announced before the removal, so that the message is posted while those concerned are
      // still members. Quitting and dismissing keep the same order.
      announce(userId, groupId, given, MessageContentType.KickOffGroupMember_Notification, record)
      removeMembers(groupId, removed)
    },
    quitGroup(userId, { groupId, notice: given }) {
      memberOf(userId, groupId)
      announce(userId, groupId, given, MessageContentType.QuitGroup_Notification, { o: userId })
      removeMembers(groupId, [userId])
    },
    dismissGroup(userId, { groupId, notice: given }) {
      // Managers may change a group, but only its owner can dissolve it.
      if (memberOf(userId, groupId).type !== Owner) refuse(ErrorCode.kEcServerNotRight)
      announce(userId, groupId, given, MessageContentType.DismissGroup_Notification, { o: userId })
      // Emptying the list first sends the notes to all former members while the group's entry is
      // still there. Deleting the entry earlier would let setMembers put a partial one back.
      setMembers(groupId, [])
      groups.delete(groupId)
    },
    modifyGroupInfo(userId, { groupId, type, value, notice: given }) {
      checkManager(userId, groupId)
      const [field, notification] = fields[type] ?? refuse(ErrorCode.kEcServerInvalidParameter)
      // The field comes from the table, and the announcement below carries the value as it was
      // given, before any conversion.
      const changed = { [field]: numbers.includes(field) ? Number(value) : value, updateDt: now() }
      groups.set(groupId, { ...groups.get(groupId)!, ...changed })
      note(memberIds(groupId), 'group', groupId)
      announce(userId, groupId, given, notification, { n: value, o: userId })
    },
    modifyGroupAlias(userId, { groupId, alias, notice: given }) {
      const member = memberOf(userId, groupId)
      setMembers(
        groupId,
        membersOf(groupId).map(one => (one === member ? { ...one, alias } : one)),
      )
      const record = { n: alias, o: userId }
      announce(userId, groupId, given, MessageContentType.ModifyGroupAlias_Notification, record)
    },
  }

  return {
    calls,
    all: () => [...groups.values()],
    get: (groupId: string) => groups.get(groupId),
    ofUser: (userId: string) =>
      [...groups.values()].filter(({ target }) => memberIds(target).includes(userId)),
    membersOf,
    memberIds,
    memberOf,
    manages,
    // Without a mute the answer is false and membership isn't looked at. In a muted group,
    // managers and the owner may still speak, and somebody outside it is refused by memberOf.
    isSilenced: (userId: string, groupId: string) =>
      Boolean(groups.get(groupId)?.mute) && memberOf(userId, groupId).type === Normal,
  }
}
