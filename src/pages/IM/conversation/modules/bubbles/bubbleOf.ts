import type { Component } from 'vue'
import { MessageContentType as Types } from '@/vesk/codes'
import type { MessageContent } from '@/vesk/contents/MessageContent'
import CallBubble from './CallBubble.vue'
import CardBubble from './CardBubble.vue'
import FileBubble from './FileBubble.vue'
import HistoryBubble from './HistoryBubble.vue'
import MediaBubble from './MediaBubble.vue'
import StickerBubble from './StickerBubble.vue'
import TextBubble from './TextBubble.vue'
import VoiceBubble from './VoiceBubble.vue'

const bubbles: Record<number, Component> = {
  [Types.Voice]: VoiceBubble,
  [Types.Image]: MediaBubble,
  [Types.Video]: MediaBubble,
  [Types.Sticker]: StickerBubble,
  [Types.File]: FileBubble,
  [Types.Location]: CardBubble,
  [Types.Link]: CardBubble,
  [Types.UserCard]: CardBubble,
  [Types.CONFERENCE_CONTENT_TYPE_INVITE]: CardBubble,
  [Types.Composite_Message]: HistoryBubble,
  [Types.VOIP_CONTENT_TYPE_START]: CallBubble,
}

/** How a content is shown. What has no bubble of its own is told in words. */
export const bubbleOf = ({ type }: MessageContent) => bubbles[type] ?? TextBubble
