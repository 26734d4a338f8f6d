import { GroupMemberType } from '@/vesk/models/groups'
import { VeskManager } from '@/vesk/VeskManager'

/** Who is in a group. The phone may go on listing those who no longer are. */
export const getMemberIds = (groupId: string) =>
  VeskManager.getGroupMembers(groupId)
    .filter(({ type }) => type !== GroupMemberType.Removed)
    .map(({ memberId }) => memberId)
