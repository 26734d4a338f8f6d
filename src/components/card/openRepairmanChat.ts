import * as api from '@/common/api'
import { goToConversation } from '@/router'
import { markPage, toast } from '@/runtime'
import { openChat } from '@/session/chat'
import { useLoginStore } from '@/store/modules/loginStore'
import { ConversationType } from '@/vesk/conversation'

/** Opens the chat with a repairman, after putting the order first among those that the two of them talk about. */
export async function openRepairmanChat(repairman: api.Repairer, orderId: api.Id) {
  const isHere = markPage()
  const chat = await openChat()
  if (!chat) return toast('当前版本不支持聊天')
  const key = `${useLoginStore().userInfo.userId}-${repairman.userId}`
  const bound = await api.getImRepairInfo({ key })
  const others = (bound?.outRepairInfos ?? [])
    .map(({ id }) => id)
    .filter(id => String(id) !== String(orderId))
  await api.postImRepairInfo({ key, value: JSON.stringify({ outRepairIds: [orderId, ...others] }) })
  if (!isHere()) return
  chat.store.setCurrentConversation({
    type: ConversationType.Single,
    target: `${repairman.userId}-4`,
    line: 0,
  })
  goToConversation({ displayName: repairman.realName || repairman.nickname, orderConnectKey: key })
}
