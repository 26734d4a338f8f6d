import { openDocument } from '@/platform/document'
import { markPage, showLoading, toast } from '@/runtime'

/**
 * Shows a document in the phone's own viewer, and says if that fails. For one that lies on this phone `open` is
 * `openLocalDocument`.
 */
export async function openFile(address: string, name: string, open = openDocument) {
  const hide = showLoading('加载中...')
  try {
    await open(address, name, markPage())
  } catch (error) {
    console.error(error)
    toast('打开文件失败')
  } finally {
    hide()
  }
}
