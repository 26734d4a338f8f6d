import { showLoading, toast } from '@/runtime/feedback'
import { markPage } from '@/runtime/openPages'
import { fetchText } from '@/platform/fetchText'
import { storage } from '@/platform/storage'
import { parseJson, readAnswer } from './readAnswer'
import { requestConfig } from './requestConfig'

export type Method = 'GET' | 'POST' | 'PUT' | 'DELETE'
export type Header = Record<string, string | boolean>

/** What the backend answers, success or not; some services say `msg` instead of `mesg`. */
interface ApiResponse<T = unknown> {
  code: string | number
  data: T
  mesg?: string
  msg?: string
}

/** The backend refused: the fields of its answer, as callers read them. */
export class ApiError extends Error {
  code?: string | number
  mesg?: string
  msg?: string
  data?: unknown
  /** The request layer stays silent about some refusals; what was done by a tap ends with a sentence all the same. */
  isUntold = false

  constructor(body: unknown) {
    super()
    if (body && typeof body === 'object') Object.assign(this, body)
    this.message = this.mesg || this.msg || ''
  }
}

/** Where nobody gives a reason. */
export const failureText = '操作失败，请稍后重试'

const transportMessages = {
  offline: '网络连接失败，请检查网络后重试',
  timeout: '请求超时，请稍后重试',
  status: '服务暂不可用，请稍后重试',
  format: '服务器返回的数据有误，请稍后重试',
  upload: '上传失败',
  /** Whoever asked has signed out since, or gone to the other system: nobody waits for this. */
  ended: '',
}

/**
 * No usable answer came: lost connection, time-out, an HTTP status other than 200, no JSON, a file not taken, or a
 * session that has ended meanwhile.
 */
export class TransportError extends Error {
  /** The backend may have done what it was asked for; only its answer is missing. */
  mayBeDone = false

  constructor(
    readonly kind: keyof typeof transportMessages,
    readonly statusCode = 0,
  ) {
    super(transportMessages[kind])
  }
}

/**
 * Asking again may soon help: nothing has come back. A status is an answer, as of a backend that has too much to do.
 */
export const isLineLost = (error: unknown) => error instanceof TransportError && !error.statusCode

interface HttpRequest {
  method: Method
  url: string
  data?: Record<string, unknown>
  header?: Header
  credentials?: 'basic'
}

interface PathOptions {
  /** Error codes that reject without a message. */
  silentCodes: string[]
  showMessage: (text: string) => void
}

const sameCode = (code: unknown, text: string) =>
  code === text || (typeof code === 'number' && code === Number(text))

const expired = { code: '040001', mesg: '登录已过期，请重新登录' }

function isSessionCode(code: unknown) {
  const value = Number(code)
  return (value > 40000 && value < 40100) || value === 50100 || value === 51200
}

/** Called when the backend reports the session as expired; true when a message about it makes sense. */
type SessionListener = (code: number) => boolean
let sessionExpired: SessionListener = () => true

/** Start-up says here what the end of a session does to the app. */
export function onSessionExpired(listener: SessionListener) {
  sessionExpired = listener
}

/**
 * Shows the spinner when the work lasts longer than a moment, on the page that waits for it, until the returned
 * function is called.
 */
function startSpinner() {
  const isHere = markPage()
  let hide = () => {}
  const timer = setTimeout(() => {
    if (isHere()) hide = showLoading(requestConfig.loadingText)
  }, requestConfig.loadingTime)
  return () => {
    clearTimeout(timer)
    hide()
  }
}

const userAuthorization = () => `Bearer ${storage.get<string>('accessToken') ?? ''}`

const isFullUrl = (url: string) => /^https?:\/\//.test(url)

function addQuery(url: string, data: Record<string, unknown>) {
  const query = new URLSearchParams()
  for (const [key, value] of Object.entries(data)) {
    if (value !== undefined && value !== null) query.append(key, String(value))
  }
  const text = query.toString()
  return text ? url + (url.includes('?') ? '&' : '?') + text : url
}

function encodeBody(data: Record<string, unknown>, contentType: string) {
  return contentType.startsWith('application/x-www-form-urlencoded')
    ? addQuery('', data).slice(1)
    : JSON.stringify(data)
}

/** An HTTP client for the backend. The app has two: their silent codes and the look of their messages differ. */
export class HttpPath {
  constructor(private options: PathOptions) {}

  async request<T>({ method, url, data = {}, header = {}, credentials }: HttpRequest): Promise<T> {
    const { showLoading: hasSpinner, silent, ...ownHeader } = header
    const headers: Record<string, string> = {
      ...requestConfig.header,
      Authorization: credentials === 'basic' ? requestConfig.basicAuthorization : userAuthorization(),
    }
    for (const [key, value] of Object.entries(ownHeader)) if (value) headers[key] = String(value)

    const isHere = markPage()
    const stopSpinner = hasSpinner ? startSpinner() : undefined
    // Without a network nothing goes out; a network that is lost later may take only the answer with it.
    const goesOut = method !== 'GET' && navigator.onLine
    const withoutAnswer = (error: TransportError) => {
      const isTurnedAway = error.statusCode >= 400 && error.statusCode < 500
      return Object.assign(error, { mayBeDone: goesOut && !isTurnedAway })
    }
    let body: unknown
    try {
      body = await this.send(method, this.address(url), data, headers)
    } catch (error) {
      if (!(error instanceof TransportError)) throw error
      // Who has left the page doesn't wait for this answer any more.
      if (!silent && isHere()) this.options.showMessage(error.message)
      throw withoutAnswer(error)
    } finally {
      stopSpinner?.()
    }
    const hasSession = credentials !== 'basic'
    if (hasSession && headers.Authorization !== userAuthorization()) {
      const ended = withoutAnswer(new TransportError('ended'))
      // Nobody hears of a refusal any more, but it has done nothing.
      ended.mayBeDone &&= !isSessionCode((body as ApiResponse | null)?.code)
      throw ended
    }
    return this.unwrap<T>(body, hasSession, Boolean(silent))
  }

  private address(url: string) {
    const full = isFullUrl(url)
      ? url
      : (storage.get<string>('baseUrl') || requestConfig.baseUrl) + url.replace(/^(?!\/)/, '/')
    return `${full}${full.includes('?') ? '&' : '?'}appVersion=${requestConfig.appVersion}`
  }

  private async send(
    method: Method,
    url: string,
    data: Record<string, unknown>,
    headers: Record<string, string>,
  ) {
    let answer: Awaited<ReturnType<typeof fetchText>>
    try {
      const body = method === 'GET' ? undefined : encodeBody(data, headers['Content-Type'] ?? '')
      const address = method === 'GET' ? addQuery(url, data) : url
      answer = await fetchText(address, { method, headers, body }, requestConfig.timeout)
    } catch (error) {
      throw new TransportError((error as Error).name === 'TimeoutError' ? 'timeout' : 'offline')
    }
    // A gateway before the backend says in its own way that the session is over.
    if (answer.status === 401 && headers.Authorization?.startsWith('Bearer ')) return expired
    if (answer.status !== 200) throw new TransportError('status', answer.status)
    try {
      return parseJson(answer.text)
    } catch {
      throw new TransportError('format')
    }
  }

  private unwrap<T>(body: unknown, hasSession: boolean, silent: boolean): T {
    const answer = (body ?? {}) as ApiResponse<T> & { access_token?: string; refresh_token?: string }
    if (answer.access_token && answer.refresh_token) return readAnswer(answer) as T
    const succeeded = sameCode(answer.code, '000000') || sameCode(answer.code, '111111')
    if (succeeded && answer.data !== false) return readAnswer(answer.data) as T
    const refusal = new ApiError(body)
    // With a plain `false` the backend says no without a reason, whatever stands beside it.
    if (succeeded) refusal.message = ''
    refusal.isUntold =
      succeeded || this.options.silentCodes.some(silentCode => sameCode(answer.code, silentCode))
    if (!refusal.isUntold) this.report(refusal, hasSession, silent)
    throw refusal
  }

  private report({ code, message }: ApiError, hasSession: boolean, silent: boolean) {
    if (!hasSession || !isSessionCode(code)) {
      if (!silent) this.options.showMessage(message || failureText)
    } else if (sessionExpired(Number(code))) this.options.showMessage(message)
  }
}

export const http = new HttpPath({ silentCodes: ['040003', '030037'], showMessage: text => toast(text) })

/** Serves the named operation modules. */
export const namedHttp = new HttpPath({
  silentCodes: ['040003'],
  showMessage: text => toast(text, { duration: 1500 }),
})
