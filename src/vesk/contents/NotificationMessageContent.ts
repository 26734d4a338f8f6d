import type { Message } from '../Message'
import { MessageContent } from './MessageContent'

/**
 * The base of contents that report an event. Their words never travel: each phone writes them anew, out of the names that
 * it knows.
 */
export class NotificationMessageContent extends MessageContent {
  /** The signed-in user caused the event; `Message` finds out. */
  fromSelf = false

  formatNotification(_message?: Message) {
    return '..nofication..'
  }

  /** A notification that can't be put into words has none, and the list around it stays whole. */
  override digest(message?: Message) {
    try {
      return this.formatNotification(message)
    } catch (error) {
      console.error('disgest', error)
      return ''
    }
  }
}
