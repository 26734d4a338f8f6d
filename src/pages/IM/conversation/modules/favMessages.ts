import { store } from '@/chat'
import { toast } from '@/runtime'
import { Message } from '@/vesk/Message'
import { FavItem } from '@/vesk/models/FavItem'
import { VeskManager } from '@/vesk/VeskManager'
import { tellAppServer } from './askAppServer'

async function add(item: FavItem) {
  const { type, target, line } = item.conversation
  const { origin, sender, title, url, thumbUrl, data } = item
  const favourite = {
    messageUid: String(item.messageUid),
    type: item.favType,
    convType: type,
    convTarget: target,
    convLine: line,
    origin,
    sender,
    title,
    url,
    thumbUrl,
    data,
  }
  await tellAppServer('/fav/add', favourite)
}

/** Keeps messages as one favourite, in the form of a chat history. */
export async function favMessages(messages: Message[]) {
  const history = new Message(messages[0]!.conversation, store.toHistory(messages))
  history.from = VeskManager.getUserId()
  try {
    await add(FavItem.fromMessage(history))
    toast('收藏成功')
  } catch (error) {
    console.error(error)
    toast('收藏失败')
  }
}
