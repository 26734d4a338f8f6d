import './contentTable'
import { b64_to_utf8, escape, unescape, utf8_to_b64 } from './base64'
import { eventEmitter } from './events'
import * as conferences from './operations/conferences'
import * as connection from './operations/connection'
import * as conversations from './operations/conversations'
import * as files from './operations/files'
import * as groups from './operations/groups'
import * as messages from './operations/messages'
import * as users from './operations/users'
import {
  getChannelInfo,
  getGroupInfo,
  getGroupMemberDisplayName,
  getGroupMemberDisplayNameEx,
  getUserDisplayName,
  getUserDisplayNameEx,
  getUserId,
  getUserInfo,
  getUserInfos,
} from './people'

/**
 * Everything that the app can ask of the chat. What lies on the phone is answered at once; what the server must do ends
 * in one of the callbacks, `fail` with an `ErrorCode`. What happens by itself is announced by `eventEmitter`.
 */
export const VeskManager = {
  eventEmitter,
  ...connection,
  ...users,
  ...groups,
  ...conversations,
  ...messages,
  ...files,
  ...conferences,
  getUserId,
  getUserInfo,
  getUserInfos,
  getUserDisplayName,
  getUserDisplayNameEx,
  getGroupMemberDisplayName,
  getGroupMemberDisplayNameEx,
  getGroupInfo,
  getChannelInfo,
  utf8_to_b64,
  b64_to_utf8,
  escape,
  unescape,
}
