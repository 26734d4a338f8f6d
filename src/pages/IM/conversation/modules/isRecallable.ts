import { ConversationType } from '@/vesk/conversation'
import { numberValue } from '@/vesk/long'
import type { Message } from '@/vesk/Message'
import { GroupMemberType } from '@/vesk/models/groups'
import { VeskManager } from '@/vesk/VeskManager'

/** How long somebody can take back what he has written. */
const recallTime = 60_000

const leaders: number[] = [GroupMemberType.Manager, GroupMemberType.Owner]

function leadsGroup(groupId: string) {
  const userId = VeskManager.getUserId()
  return (
    VeskManager.getGroupInfo(groupId).owner === userId ||
    leaders.includes(VeskManager.getGroupMember(groupId, userId)?.type ?? GroupMemberType.Normal)
  )
}

/** Whoever leads a group can recall every message there. What the server hasn't got can't be recalled. */
export function isRecallable({ conversation, direction, messageUid, timestamp }: Message) {
  if (messageUid <= 0n) return false
  if (conversation.type === ConversationType.Group && leadsGroup(conversation.target)) return true
  // The phone's clock may be wrong.
  const sentAt = numberValue(timestamp) - VeskManager.getServerDeltaTime()
  return direction === 0 && Date.now() - sentAt < recallTime
}
