import { UserSettingScope } from '../codes'

export class UserInfo {
  uid = ''
  name = ''
  displayName = ''
  /** How a group calls the user; filled when the record was asked for within that group. */
  groupAlias = ''
  /** How the signed-in user calls this one. */
  friendAlias = ''
  gender = 0
  portrait = ''
  mobile = ''
  email = ''
  address = ''
  social = ''
  extra = ''
  /** 0 a person, 1 a robot, 2 a device. */
  type = 0
  deleted = 0
  updateDt = 0
}

/** Stands for a user whom the client doesn't know. */
export class NullUserInfo extends UserInfo {
  constructor(userId = '') {
    super()
    this.uid = userId
    this.name = this.displayName = '用户'
  }
}

/** What a search for users compares: names roughly, or the account name and phone number exactly. */
export const SearchType = { General: 0, NameOrMobile: 1, Name: 2, Mobile: 3 } as const

export const ModifyMyInfoType = {
  Modify_DisplayName: 0,
  Modify_Portrait: 1,
  Modify_Gender: 2,
  Modify_Mobile: 3,
  Modify_Email: 4,
  Modify_Address: 5,
  Modify_Company: 6,
  Modify_Social: 7,
  Modify_Extra: 8,
} as const

export class ModifyMyInfoEntry {
  type = -1
  value = ''
}

export class UserSettingEntry {
  scope: number = UserSettingScope.kUserSettingCustomBegin
  key = ''
  value = ''
  updateDt = 0
}

/** What a user says about himself. */
export class UserCustomState {
  /** 0 nothing, 1 busy, 2 away, 3 away since long, 4 invisible. */
  state = 0
  text = ''
}

/** One of the devices on which a user is signed in. */
export class UserClientState {
  platform = 0
  /** 0 online, 1 signed in without a connection, else offline. */
  state = 0
  lastSeen = 0n
}

const customStates = ['', '忙碌', '离开(主动离开)', '离开(长时间未操作)', '隐身']
const platforms = [
  '未知',
  'iOS',
  'Android',
  'Windows',
  'mac',
  'Web',
  '小程序',
  'Linux',
  'iPad',
  'Android-Pad',
]
const mobilePlatforms = [1, 2, 8, 9]

export class UserOnlineState {
  userId = ''
  customState = new UserCustomState()
  clientStates: UserClientState[] = []

  desc() {
    const { state, text } = this.customState
    if (state > 0) return (text || '') + (customStates[state] ?? '')
    const names = (states: UserClientState[]) =>
      states.map(({ platform }) => `${platforms[platform] ?? platforms[0]} `).join('')
    const online = names(this.clientStates.filter(({ state }) => state === 0))
    if (online) return `${online}在线`
    const recent = names(this.clientStates.filter(({ platform }) => mobilePlatforms.includes(platform)))
    return recent && `${recent}不久前在线`
  }
}

export interface Friend {
  userId: string
  alias: string
  extra: string
  timestamp: number
}

export class FriendInfo {
  uid = ''
  updateDt = 0
  /** 0 friends, 1 strangers, 2 blocked. */
  state = 0
  alias = ''
  blacked = 0
  extra = ''
}

export class FriendRequest {
  direction = 0
  /** The other user. */
  target = ''
  reason = ''
  extra = ''
  /** 0 waiting, 1 accepted, 3 rejected. */
  status = 0
  readStatus = 0
  timestamp = 0
}

/** A computer on which the user is signing in, as his phone sees it. */
export class PCSession {
  token = ''
  status = 0
  expired = 0
  device_name = ''
}
