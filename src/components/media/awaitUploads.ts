import { inject, onScopeDispose } from 'vue'
import { formKey } from '@/components/form/formContext'
import { markPage, showLoading, toast, topPage, type Page } from '@/runtime'

interface Field {
  page?: Page
  /** The form on the page that it belongs to. */
  form?: object
  running: Set<Promise<unknown>>
  hasFailures: () => boolean
}

const fields = new Set<Field>()

/**
 * Makes the uploads of a field known to `awaitUploads`; the answer takes each of them. One that resolves to false has
 * changed what the person sees, and the form waits for another tap.
 */
export function watchUploads(page: Page | undefined, hasFailures: () => boolean) {
  const field: Field = { page, form: inject(formKey, undefined), running: new Set(), hasFailures }
  fields.add(field)
  onScopeDispose(() => fields.delete(field))
  return (upload: Promise<unknown>) => {
    const running = upload.finally(() => field.running.delete(running))
    field.running.add(running)
  }
}

/**
 * Waits for the uploads of a form, or of all that is on top, so that it is sent with everything that was put into it.
 * False when one of them has failed, which the person is told, or when the person has left the page meanwhile.
 */
export async function awaitUploads(form?: object) {
  const page = topPage.value
  const open = [...fields].filter(field => (form ? field.form === form : field.page === page))
  const running = open.flatMap(field => [...field.running])
  if (running.length) {
    const isHere = markPage()
    const hideLoading = showLoading('正在上传...')
    const results = await Promise.all(running)
    hideLoading()
    if (!isHere() || results.includes(false)) return false
  }
  const hasFailures = open.some(field => field.hasFailures())
  if (hasFailures) toast('有文件未上传成功，请重试或删除')
  return !hasFailures
}
