import { openNative } from '@/platform/nativeObject'
import { type Conversation, toConversation } from '../conversation'
import { type Json, toJson } from '../json'

/**
 * People need the PIN to join. `audience`: they join as listeners. `advanced`: very many are expected. A conference may be
 * recorded by the server, and what stands in `extra` every participant can see.
 */
type Conference = [
  conferenceId: string,
  audioOnly: boolean,
  pin: string,
  host: string,
  title: string,
  desc: string,
  audience: boolean,
  advanced: boolean,
]

/**
 * The contract for whoever writes the call kit, the native plugin `zuvo-uni-vesk-uikit`. It shows its own screens for
 * calls and conferences, and tells the app nothing about them.
 */
export interface CallKit {
  startConversation(conversation: Json<Conversation>): void
  startSingleCall(userId: string, audioOnly: boolean): void
  /** The participants are members of the group. */
  startMultiCall(groupId: string, participants: string[], audioOnly: boolean): void
  startConference(...args: [...conference: Conference, record: boolean, extra: string]): void
  joinConference(
    ...args: [...conference: Conference, muteAudio: boolean, muteVideo: boolean, extra: string]
  ): void
  isSupportMultiCall(): boolean
  isSupportConference(): boolean
  /** A relay for calls. */
  addICEServer(uri: string, userName: string, password: string): void
  /** Whether the kit notifies of calls while the app is in the background. */
  enableNativeNotificaiton(enable: boolean): void
}

let kit: CallKit | undefined

export async function openCallKit() {
  kit = (await openNative<CallKit>('zuvo-uni-vesk-uikit'))?.calls
}

/** Calls. Without the kit nothing happens, and nothing is supported. */
export const veskUIKit = {
  isUIKitEnable: () => Boolean(kit),
  startConversation: (conversation: Conversation) =>
    kit?.startConversation(toJson(toConversation(conversation))),
  startSingleCall: (userId: string, audioOnly: boolean) => kit?.startSingleCall(userId, audioOnly),
  startMultiCall: (groupId: string, participants: string[], audioOnly: boolean) =>
    kit?.startMultiCall(groupId, participants, audioOnly),
  startConference(...args: [...conference: Conference, record?: boolean, extra?: string]) {
    const [id, audioOnly, pin, host, title, desc, audience, advanced, record = false, extra = ''] = args
    const conference: Conference = [id, audioOnly, pin, host, title, desc, audience, advanced]
    kit?.startConference(...conference, record, extra)
  },
  joinConference(
    ...args: [...conference: Conference, muteAudio: boolean, muteVideo: boolean, extra?: string]
  ) {
    const [id, audioOnly, pin, host, title, desc, audience, advanced, muteAudio, muteVideo, extra = ''] = args
    const conference: Conference = [id, audioOnly, pin, host, title, desc, audience, advanced]
    kit?.joinConference(...conference, muteAudio, muteVideo, extra)
  },
  isSupportMultiCall: () => kit?.isSupportMultiCall() ?? false,
  isSupportConference: () => kit?.isSupportConference() ?? false,
  addICEServer: (uri: string, userName: string, password: string) =>
    kit?.addICEServer(uri, userName, password),
  enableNativeNotificaiton: (enable: boolean) => kit?.enableNativeNotificaiton(enable),
}
