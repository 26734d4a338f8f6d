import { createPinia, setActivePinia } from 'pinia'
import { vi } from 'vitest'
import { storage } from '@/platform/storage'

/** An answer by which the backend refuses. */
export const refusal = { code: '500', mesg: '不可以' }

/**
 * For tests: a backend that answers by the end of the path and keeps what it was sent. An answer without an entry is
 * empty, a promise lets it wait. Stores start afresh with it.
 */
export function startTestBackend(answers: Record<string, unknown>) {
  setActivePinia(createPinia())
  storage.set('baseUrl', 'https://backend.test', { until: 'update' })
  const requests: { line: string; body?: unknown }[] = []
  vi.stubGlobal('fetch', async (url: string, { method, body }: RequestInit) => {
    const { pathname, searchParams } = new URL(url)
    searchParams.delete('appVersion')
    requests.push({
      line: [`${method} ${pathname}`, searchParams].filter(String).join('?'),
      body: body && JSON.parse(body as string),
    })
    const path = Object.keys(answers).find(end => pathname.endsWith(end))
    const answer = path && (await answers[path])
    if (answer instanceof Error) throw answer
    return Response.json(answer === refusal ? refusal : { code: '000000', data: answer })
  })
  return requests
}

/** What was asked last at a path, by the address. */
export function lastQuery(requests: { line: string }[], path = '') {
  const request = requests.findLast(({ line }) => line.includes(path))
  return request && Object.fromEntries(new URLSearchParams(request.line.split('?')[1]))
}
