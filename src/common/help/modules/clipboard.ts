import { writeClipboard } from '@/platform/clipboard'
import { toast } from '@/runtime'

/** Copies a text and says whether that worked. */
export const copyText = (text: string) =>
  writeClipboard(text).then(
    () => toast('成功复制到粘贴板'),
    () => toast('复制到粘贴板失败'),
  )
