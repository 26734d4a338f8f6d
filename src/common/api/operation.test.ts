/*
 * Checks the declared operations down to the `fetch` call, which is replaced by a mock, so
 * everything between a module's function and the network really runs. The first group looks at
 * what is sent, the second at how an answer becomes a result, an error, a message or the end of
 * the session, and the last test at the spinner. The tests share the mock, the storage and the
 * `feedback` state, so the hooks set these up before each test and clear the timers and the
 * storage after it. A test first chooses the answer, then makes the call, then inspects the last
 * request or the toast.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { storage } from '@/platform/storage'
import { feedback } from '@/runtime/feedback'
import { ApiError, http, onSessionExpired, TransportError } from './http'
import { clearAdminAllMesg, readAdminMesg } from './modules/adminMessage'
import { feedBack, getAppVersion, getMyFailureList, getTempTaskId } from './modules/common'
import { getAssetInfo, getDeviceInfo, getDeviceList } from './modules/device'
import { inspections } from './modules/inspections'
import { inHouse, type RepairOrderForm } from './modules/repair'
import { login, loginAdmin, postResetPassword, sendSmsCode, unicloudLogin } from './modules/user'
import { getCollectorType } from './modules/warn'
import { get, namedGet, quiet } from './operation'

const backend = 'https://backend.test'
const request = vi.fn<typeof fetch>()

/**
 * Each call builds a new Response, because the body of a Response can be read only once and many
 * tests call twice after one `answer`. A string goes out as it is, so "<html>" arrives as a body
 * that is no JSON.
 */
const answer = (body: unknown, status = 200) =>
  request.mockImplementation(
    async () => new Response(typeof body === 'string' ? body : JSON.stringify(body), { status }),
  )

/**
 * Reads the latest request only, so it must be called before the next operation. The app version
 * goes with each request and is cut out to keep the expected lines short: "?id=5&appVersion=3.9.0"
 * becomes "?id=5&" and then "?id=5", and a query with nothing else disappears with its question
 * mark.
 */
function sent() {
  const [url, { method, body, headers }] = request.mock.lastCall as [string, RequestInit]
  const path = url.replace(backend, '').replace('appVersion=3.9.0', '')
  return {
    line: `${method} ${path.replace('?&', '?').replace(/[?&]$/, '')}`,
    body,
    headers: headers as Record<string, string>,
  }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', request)
  setActivePinia(createPinia())
  storage.set('baseUrl', backend)
  storage.set('accessToken', 'token-1')
  storage.set('userInfo', { userId: 15 })
  // Also replaces what an earlier test left on the shared mock, such as a rejection.
  answer({ code: '000000', data: 'done' })
})

afterEach(() => {
  // Must run before the real timers return: a toast leaves `feedback` by a timer, and one still
  // standing would show up in the next test.
  vi.runAllTimers()
  vi.useRealTimers()
  storage.clear()
})

describe('what an operation sends', () => {
  // Each row holds a name, the call, the expected method with path and query, and the expected
  // body. A GET has no fourth entry, as its fields go into the query.
  it.each<[string, () => Promise<unknown>, string, unknown?]>([
    ['no parameters', () => getDeviceList(), 'GET /device/api/deviceAsset/query/page'],
    ['an empty body', () => getCollectorType(), 'POST /vibration/vibration/getCollectorType', {}],
    [
      'a field in the path only',
      () => getAssetInfo({ id: 'a/b?c' }),
      'GET /device/api/deviceAsset/query/serviceId/a%2Fb%3Fc',
    ],
    ['a field in path and query', () => getDeviceInfo({ id: 5 }), 'GET /device/api/deviceAsset/query/5?id=5'],
    [
      'a field in path and body',
      () => inHouse.repair.delete({ id: 9 }),
      'DELETE /repair/api/repair/deleteById/9',
      { id: 9 },
    ],
    ['a bare argument', () => inspections.check.verification(7), 'GET /check/api/check/7/execute/check'],
    [
      'a bare argument, posted',
      () => inspections.preserve.verification(7),
      'POST /preserve/api/preservePlan/execute/7',
      {},
    ],
    [
      'two segments',
      () => inspections.check.getTempList({ id: '12/5' }),
      'GET /check/api/check/12/5/query/execute/temp/detail/list',
    ],
    [
      'two fields',
      () => getAppVersion({ appType: 1, appVersion: '4.0.3' }),
      'GET /user/api/appVersion/check/1/4.0.3',
    ],
    ['nothing', () => getTempTaskId({ type: 4 }), 'GET /patrol/api/plan/uid'],
    ['the reporter', () => getMyFailureList(), 'GET /device/api/faultRecord/query/page?reportUserId=15'],
    [
      'another reporter',
      () => getMyFailureList({ reportUserId: 8 }),
      'GET /device/api/faultRecord/query/page?reportUserId=8',
    ],
    [
      'its own purpose',
      () => postResetPassword(Object.assign({ phone: '138', code: '123456' }, { plat: 9, type: 9 })),
      'POST /user/api/open/reset/password',
      { phone: '138', code: 123456, plat: 2, type: 2 },
    ],
    [
      'all digits of a code',
      () => postResetPassword({ phone: '138', code: '012345' }),
      'POST /user/api/open/reset/password',
      { phone: '138', code: '012345', plat: 2, type: 2 },
    ],
  ])('%s', async (_, call, line, body) => {
    await call()
    expect(sent().line).toBe(line)
    // Compares text, so the order of the fields counts too, and a row without a body demands
    // `undefined`. In the password rows the caller's `plat` 9 gives way to 2, and "123456" goes
    // out as a number while "012345" stays text, since a number would lose the leading zero.
    expect(sent().body).toBe(body && JSON.stringify(body))
    expect(sent().headers).toMatchObject({
      Authorization: 'Bearer token-1',
      'Content-Type': 'application/json;charset=UTF-8',
    })
  })

  it('puts credentials unharmed into the query of a token request', async () => {
    const token = 'POST /authorization-server/oauth/token?scope=read&grant_type='
    // The password holds the characters that would break a query: a bare "&" would end the value,
    // and a bare "+" could be read as a space.
    await login({ username: '138', password: 'a&b+c=d 密' })
    expect(sent()).toMatchObject({
      line: `${token}mobile&valid_type=password&username=138&password=a%26b%2Bc%3Dd%20%E5%AF%86`,
      body: '{}',
    })
    // The stored token is still there, yet these requests must carry the client credentials in its
    // place.
    expect(sent().headers.Authorization).toMatch(/^Basic \w+/)
    await loginAdmin({ username: '138', password: 'x' })
    expect(sent().line).toBe(`${token}systemMobile&valid_type=password&username=138&password=x`)
    await unicloudLogin({ access_token: 't/1', openid: 'o' })
    expect(sent().line).toBe(`${token}mobile&valid_type=unicloud&appid=sandbox&access_token=t%2F1&openid=o`)
    await sendSmsCode({ phone: '138' })
    expect(sent().line).toBe(
      'GET /authorization-server/admin/sms/sendCode?phone=138&grant_types=mobile%2CsystemMobile',
    )
    expect(sent().headers.Authorization).toMatch(/^Basic /)
  })

  it('encodes the body as the operation demands, whatever the caller asks for', async () => {
    await readAdminMesg({ id: 3 })
    expect(sent()).toMatchObject({
      body: 'id=3',
      headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
    })
    // A form without fields is an empty string, not "{}".
    await clearAdminAllMesg()
    expect(sent().body).toBe('')
    // The caller's content type loses to the one the operation fixes, while a header the operation
    // doesn't fix, `X-Own`, gets through.
    await inHouse.maintenance.put({} as RepairOrderForm, {
      'Content-Type': 'text/plain',
      'X-Own': '1',
    })
    expect(sent().headers).toMatchObject({ 'Content-Type': 'application/json', 'X-Own': '1' })
  })

  it('keeps full addresses and completes relative ones', async () => {
    await get('/full')()
    expect(request.mock.lastCall![0]).toBe(`${backend}/full?appVersion=3.9.0`)
    // The version is joined with "&" here because the address already has a query.
    await http.request({ method: 'GET', url: 'https://other.test/a?b=1' })
    expect(request.mock.lastCall![0]).toBe('https://other.test/a?b=1&appVersion=3.9.0')
    await http.request({ method: 'GET', url: 'relative' })
    expect(request.mock.lastCall![0]).toBe(`${backend}/relative?appVersion=3.9.0`)
  })
})

/**
 * The same kind of GET on both request paths, `http` and `namedHttp`; they differ in which
 * refusals they report.
 */
const first = get<unknown>('/first')
const named = namedGet<unknown>('/named')

describe('what becomes of an answer', () => {
  // This code is refused in the table of rejections below; with tokens beside it, the whole body
  // is the result.
  const token = { code: '040003', access_token: 'a', refresh_token: 'r' }

  // With a success code the result is `data` alone, and null stays null because the path holds no
  // "/page". The number 0 is a success, but the text "0" is not, as the rejections show.
  it.each([
    [{ code: '000000', data: [1] }, [1]],
    [{ code: 0, data: 'number' }, 'number'],
    [{ code: '111111', data: null }, null],
    [token, token],
  ])('%j resolves', async (body, result) => {
    answer(body)
    expect(await first()).toEqual(result)
    expect(await named()).toEqual(result)
  })

  it('is an empty page also where it is nothing', async () => {
    answer({ code: '000000', data: null })
    expect(await getDeviceList()).toEqual({ records: [], total: 0, pages: 0 })
  })

  // The last two entries are the toasts expected from `first` and from `named`; `undefined` means
  // that the refusal stays silent. 40000 and 40100 lie just outside the session codes 40001 to
  // 40099, and `data: false` is refused even under a success code.
  it.each([
    [{ code: '000000', data: false }, undefined, undefined],
    [{ code: '040003', mesg: 'silent' }, undefined, undefined],
    [{ code: 40003, mesg: 'silent' }, undefined, undefined],
    [{ code: '030037', mesg: 'told once' }, undefined, 'told once'],
    [{ code: '0', mesg: 'no success' }, 'no success', 'no success'],
    [{ code: 40000, mesg: 'below the session codes' }, 'below the session codes', 'below the session codes'],
    [{ code: 40100, msg: 'above them' }, 'above them', 'above them'],
    [{ error: 'without a code' }, '操作失败，请稍后重试', '操作失败，请稍后重试'],
  ])('%j rejects', async (body, firstMessage, namedMessage) => {
    answer(body)
    const expired = vi.fn(() => true)
    onSessionExpired(expired)
    for (const [call, message] of [
      [first, firstMessage],
      [named, namedMessage],
    ] as const) {
      // Turns the rejection into a value; a call that resolved by mistake would fail the next
      // check.
      const refusal = await call().catch(error => error)
      expect(refusal).toBeInstanceOf(ApiError)
      expect(refusal).toMatchObject(body)
      expect(feedback.toast?.text).toBe(message)
      // Lets the first toast expire, so that the one read in the second round can only come from
      // `named`.
      vi.runAllTimers()
    }
    expect(expired).not.toHaveBeenCalled()
  })

  // Takes both ends of the range 40001 to 40099 and two codes beyond it. The error keeps the code
  // as it came, while the handler gets a number: "050100" arrives as 50100.
  it.each([40001, '40099', '050100', 51200])('code %s ends the session', async code => {
    const expired = vi.fn(() => true)
    onSessionExpired(expired)
    answer({ code, msg: 'sign in again' })
    await expect(first()).rejects.toMatchObject({ code })
    expect(expired).toHaveBeenCalledWith(Number(code))
    expect(feedback.toast?.text).toBe('sign in again')

    vi.runAllTimers()
    // A handler that answers false suppresses the message; the earlier toast has to be gone first
    // for this to be visible.
    expired.mockReturnValue(false)
    await expect(named()).rejects.toMatchObject({ code })
    expect(feedback.toast).toBeUndefined()
  })

  it('takes the refusal of a gateway for the end of the session, but not that of a sign-in', async () => {
    const expired = vi.fn(() => true)
    onSessionExpired(expired)
    answer('<html>', 401)
    await expect(feedBack({ content: '' })).rejects.toBeInstanceOf(ApiError)
    expect(expired).toHaveBeenCalledExactlyOnceWith(40001)
    expect(feedback.toast?.text).toBe('登录已过期，请重新登录')
    // The same 401 answers a sign-in, where no session can have ended: it is a plain failure of
    // the status, and the handler's count stays at 1.
    await expect(login({ username: '138', password: 'x' })).rejects.toMatchObject({
      kind: 'status',
      mayBeDone: false,
    })
    expect(expired).toHaveBeenCalledTimes(1)
  })

  it('spares a session that began after the request', async () => {
    const expired = vi.fn(() => true)
    onSessionExpired(expired)
    answer({ code: 40001 })
    // Deliberately not awaited: the request leaves with "token-1", and the token changes before
    // the answer is dealt with. Awaiting here would end the current session instead.
    const late = first()
    storage.set('accessToken', 'token-2')
    await expect(late).rejects.toMatchObject({ kind: 'ended' })
    expect(expired).not.toHaveBeenCalled()
  })

  // The status 502 counts even though its body claims success, and "format" is a status of 200
  // whose body can't be parsed.
  it.each([
    ['offline', () => request.mockRejectedValue(new TypeError('Failed to fetch'))],
    ['timeout', () => request.mockRejectedValue(new DOMException('', 'TimeoutError'))],
    ['status', () => answer({ code: '000000' }, 502)],
    ['format', () => answer('<html>')],
  ])('a failure of the kind %s reaches the person', async (kind, fail) => {
    fail()
    const failure = (await first().catch(error => error)) as TransportError
    expect(failure).toBeInstanceOf(TransportError)
    expect(failure.kind).toBe(kind)
    expect(feedback.toast?.text).toBe(failure.message)
    expect(failure.message).toMatch(/请/)
  })
})

it('shows the spinner for changes, unless the caller waits in his own way', async () => {
  let finish = () => {}
  // Holds the answer back until `finish` is called. `finish` is set anew by each request, so it
  // works only after the call has reached `fetch`.
  request.mockImplementation(
    () => new Promise(resolve => (finish = () => resolve(new Response('{"code":"000000"}')))),
  )
  // In order: a read, a change, a change whose caller passes `quiet`, and a POST declared with
  // `quiet`. Only the second may show a spinner.
  for (const [call, shown] of [
    [() => first(), 0],
    [() => feedBack({ content: '' }), 1],
    [() => feedBack({ content: '' }, quiet), 0],
    [() => getCollectorType(), 0],
  ] as const) {
    const answered = call()
    vi.advanceTimersByTime(800)
    expect(feedback.loadings).toHaveLength(shown)
    finish()
    await answered
    // The spinner must go with the answer, or it would be counted in the next round.
    expect(feedback.loadings).toEqual([])
  }
})
