import { openDocument } from '@/platform/document'
import { markPage, showLoading, toast } from '@/runtime'

/** Shows a document from outside in the phone's own viewer, and says if that fails. */
export async function openFile(url: string, name: string) {
  const hide = showLoading('加载中...')
  try {
    await openDocument(url, name, markPage())
  } catch (error) {
    console.error(error)
    toast('打开文件失败')
  } finally {
    hide()
  }
}
