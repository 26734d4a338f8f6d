/** The app's own groups are restricted ones: who may join and invite is a setting of theirs. */
export const GroupType = { Normal: 0, Free: 1, Restricted: 2 } as const

export class GroupInfo {
  /** The group's id. */
  target = ''
  name = ''
  portrait = ''
  owner = ''
  type: number = GroupType.Normal
  memberCount = 0
  extra = ''
  remark = ''
  updateDt = 0
  memberUpdateDt = 0
  /** 1: only its managers may write. */
  mute = 0
  /** Who may add people to a restricted group: 0 members, and anybody himself; 1 members; 2 managers. */
  joinType = 0
  /** 1: its members may not write to each other outside the group. */
  privateChat = 0
  searchable?: number
  /** 1: new members see what was written before. */
  historyMessage?: number
  maxMemberCount?: number
}

/** Stands for a group that the client doesn't know. */
export class NullGroupInfo extends GroupInfo {
  constructor(groupId = '') {
    super()
    this.target = groupId
    this.name = '群聊'
  }
}

export const GroupMemberType = {
  Normal: 0,
  Manager: 1,
  Owner: 2,
  Muted: 3,
  Removed: 4,
  /** May write while the group is muted. */
  Allowed: 5,
} as const

export const ModifyGroupInfoType = {
  Modify_Group_Name: 0,
  Modify_Group_Portrait: 1,
  Modify_Group_Extra: 2,
  Modify_Group_Mute: 3,
  Modify_Group_JoinType: 4,
  Modify_Group_PrivateChat: 5,
  Modify_Group_Searchable: 6,
} as const

/** A group that a search has found, in the client's spelling. */
export interface GroupSearchRecord {
  groupInfo: Partial<GroupInfo>
  marchedType: number
  marchedMemberNames?: string[]
}

export class GroupSearchResult {
  groupInfo = new GroupInfo()
  /** What matched: 0 the group's name, 1 a member's, 2 both. */
  matchType = 0
  matchMembers: string[] = []

  static fromProtoGroupSearchResult({ groupInfo, marchedType, marchedMemberNames }: GroupSearchRecord) {
    const result = new GroupSearchResult()
    Object.assign(result.groupInfo, groupInfo)
    result.matchType = marchedType
    result.matchMembers = marchedMemberNames ?? []
    return result
  }
}
