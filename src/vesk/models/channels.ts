export const ChannelStatus = { Public: 0, Private: 1, Destoryed: 2 } as const

export const ModifyChannelInfoType = {
  Modify_Channel_Name: 0,
  Modify_Channel_Portrait: 1,
  Modify_Channel_Desc: 2,
  Modify_Channel_Extra: 3,
} as const

export class ChannelInfo {
  channelId!: string
  name!: string
  portrait?: string
  desc?: string
  owner?: string
  status?: number
  extra?: string
  updateDt?: number
}

/** Stands for a channel that the client doesn't know. */
export class NullChannelInfo extends ChannelInfo {
  constructor(channelId = '') {
    super()
    this.channelId = channelId
    this.name = `<${channelId}>`
  }
}

export class ChatRoomInfo {
  chatRoomId!: string
  title!: string
  desc?: string
  portrait?: string
  extra?: string
  /** 0 open, 1 not open yet, 2 closed. */
  state?: number
  memberCount?: number
  createDt?: number
  updateDt?: number
}

export class ChatRoomMemberInfo {
  memberCount = 0
  /** User ids, no more than were asked for. */
  members: string[] = []
}
