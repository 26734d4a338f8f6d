import { toast } from '@/runtime'
import { ErrorCode } from '@/vesk/codes'
import type { Message } from '@/vesk/Message'
import { isOpen } from './conversations'
import { getTarget } from './names'

/** Why the server takes no message of this person, where sending it again would not help. */
const reasons: Record<number, string | undefined> = {
  [ErrorCode.kEcServerInvalidData]: '内容无法发送，请重新选择',
  [ErrorCode.kEcServerNotInGroup]: '您已不在该群聊中',
  [ErrorCode.kEcServerUserIsBlocked]: '对方不接收您的消息',
  [ErrorCode.kEcServerInBlacklist]: '对方不接收您的消息',
  [ErrorCode.kEcServerForbidden_send_msg]: '这里暂时不能发言',
  [ErrorCode.kEcServerOverFrequence]: '发送太频繁，请稍后再试',
}

/** Says why a message has failed, and where, if that is not in view. Beside it stands a mark that sends it again. */
export function tellFailure({ conversation }: Message, errorCode: number) {
  const elsewhere = isOpen(conversation) ? undefined : getTarget(conversation)?._displayName
  const place = elsewhere ? `发给“${elsewhere}”的` : ''
  toast(`${place}消息没有发出，${reasons[errorCode] ?? '点红色标记可重新发送'}`, { duration: 3000 })
}
