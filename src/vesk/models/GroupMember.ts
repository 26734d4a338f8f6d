/*
 * Keeps a user's membership in one group; name and portrait are looked up by the member's id at
 * each call.
 */
import { getUserInfo } from '../people'
import { GroupMemberType } from './groups'

export class GroupMember {
  groupId = ''
  /** The member's user id. */
  memberId = ''
  alias = ''
  extra = ''
  type: number = GroupMemberType.Normal
  updateDt = 0
  createDt = 0

  getName() {
    return getUserInfo(this.memberId).displayName
  }

  getPortrait() {
    return getUserInfo(this.memberId).portrait
  }
}
