// @vitest-environment node
import { beforeEach, expect, test, vi } from 'vitest'
import * as api from '@/common/api'
import { createSandbox } from './app'
import { demoPassword, demoPhones, type System } from './world/users'

/**
 * The wrapper around JSON answers. In these tests the code '000000' means success; other codes
 * come with a reason in mesg, and refused queries have null as data.
 */
interface Envelope<T> {
  code: string
  mesg: string
  data: T
}

let app: ReturnType<typeof createSandbox>

// Builds the app anew before each test, since the tests read messages, decide approvals and expire
// sessions.
beforeEach(() => {
  app = createSandbox()
})

/**
 * Hands the request to the app in process, with no server listening. Without a body the field
 * stays undefined, as GET requires. An empty token leaves a bare Bearer header, which the sessions
 * refuse as signed out.
 */
async function call<T>(token: string, path: string, method = 'GET', body?: object) {
  const response = await app.request(`/sandbox${path}`, {
    method,
    headers: { Authorization: `Bearer ${token}` },
    body: body && JSON.stringify(body),
  })
  // The cast checks nothing at run time, and the HTTP status is ignored, so tests must look at
  // code or mesg.
  return (await response.json()) as Envelope<T>
}

/** The admin system receives passwords and codes in Base64. */
async function requestToken(phone: string, system: System, secret = demoPassword, validType = 'password') {
  // URLSearchParams escapes the +, / and = that Base64 can contain, so the secret arrives
  // unchanged.
  const query = new URLSearchParams({
    grant_type: system === 'company' ? 'mobile' : 'systemMobile',
    valid_type: validType,
    username: phone,
    password: system === 'company' ? secret : btoa(secret),
  })
  const response = await app.request(`/sandbox/authorization-server/oauth/token?${query}`, {
    method: 'POST',
    headers: { Authorization: 'Basic c2FuZGJveA==' },
  })
  // An answer holds either the token fields or a refusal's code and mesg, so each field is
  // optional here.
  return (await response.json()) as Partial<api.TokenAnswer & Envelope<null>>
}

/**
 * The ! only quiets the compiler. After a refused sign-in the token is undefined, and later calls
 * send "Bearer undefined", which matches no user and is refused as signed out.
 */
const signIn = async (phone: string, system: System = 'company') =>
  (await requestToken(phone, system)).access_token!

/**
 * Sent with an empty token, because a code is asked for before anyone is signed in.
 */
const sendCode = (phone: string) =>
  call<string>('', `/authorization-server/admin/sms/sendCode?phone=${phone}`)

// The last two values are the userType expected from each system; undefined marks the system that
// must refuse the account.
test.each([
  ['a company user', demoPhones.company, '1', undefined],
  ['a lightweight user', demoPhones.lightweight, '2', undefined],
  ['a park operator', demoPhones.admin, undefined, '1'],
  ['a user of both systems', demoPhones.both, '1', '1'],
])('%s signs in where the account is valid', async (_, phone, company, admin) => {
  const answers = { company: await requestToken(phone, 'company'), admin: await requestToken(phone, 'admin') }
  expect(answers.company.userType).toBe(company)
  expect(answers.admin.userType).toBe(admin)
  // The app passes over this refusal in silence, since the other system lets the user in.
  if (!company) expect(answers.company.code).toBe('040003')
  if (!admin) expect(answers.admin.code).toBe('040003')

  // Tried on a system where the account is valid, so that the refusal concerns the password and
  // not the system.
  expect(await requestToken(phone, company ? 'company' : 'admin', 'Wrong@2026')).toMatchObject({
    code: '030001',
    mesg: '账号或密码错误',
  })
})

test('one SMS code signs in to both systems, until the next code', async () => {
  const { data: code } = await sendCode(demoPhones.both)
  expect((await requestToken(demoPhones.both, 'company', code, 'sms')).access_token).toBeTruthy()
  // Checking a code does not use it up, so the second sign-in works with the same one.
  expect((await requestToken(demoPhones.both, 'admin', code, 'sms')).access_token).toBeTruthy()

  // checkCode looks only at the newest message with a code for this phone, so sending another
  // makes the first invalid.
  expect((await sendCode(demoPhones.both)).data).not.toBe(code)
  expect((await requestToken(demoPhones.both, 'company', code, 'sms')).mesg).toBe('验证码错误或已失效')
})

test('a session that expires is refused as such, and no other', async () => {
  // Two users are signed in, to show that expiring the sessions of one leaves the other's alone.
  const [token, other] = [await signIn(demoPhones.company), await signIn(demoPhones.both)]
  const currentUser = '/user/api/user/query/curUser'
  // No token at all gives 040001, signed out, whereas an expired token below gives 040002.
  expect((await call('', currentUser)).code).toBe('040001')

  await app.request(`/sandbox/control/sessions/expire?phone=${demoPhones.company}`)
  expect((await call(token, currentUser)).code).toBe('040002')
  expect((await call(other, currentUser)).code).toBe('000000')
  // A new sign-in gets a token with a fresh random part, which is not among the ended ones.
  expect((await call(await signIn(demoPhones.company), currentUser)).code).toBe('000000')
})

test('reading a message lowers the count; the messages of others stay closed', async () => {
  const token = await signIn(demoPhones.company)
  const box = '/message/api/app/dmpMessage'
  const count = async () => (await call<number>(token, `${box}/queryUnreadMsgNumById`)).data
  const unread = await call<api.PageResult<api.InboxMessage>>(
    token,
    `${box}/query/page?status=0&current=1&size=10`,
  )
  const { id } = unread.data.records[0]
  const before = await count()
  // The count and the total of the page filtered by status=0 come from different endpoints and
  // must agree.
  expect(before).toBe(unread.data.total)

  // Another user's attempt must be refused and must also leave the owner's count as it was.
  expect((await call(await signIn(demoPhones.both), `${box}/read/${id}`, 'PUT', {})).code).toBe('030001')
  expect(await count()).toBe(before)
  await call(token, `${box}/read/${id}`, 'PUT', {})
  expect(await count()).toBe(before - 1)
})

test('an uploaded file comes back, and only a signed upload is taken', async () => {
  const { data: signature } = await call<api.UploadSignature>(
    await signIn(demoPhones.company),
    '/minio/minio/oss/getToken',
  )
  // Both uploads carry the same signature, so only the key decides whether the file is taken.
  const upload = (key: string) => {
    const form = new FormData()
    form.set('Key', key)
    form.set('Signature', signature.signature)
    // The bytes 200, 0 are not valid UTF-8. A store that passed the file through text would change
    // them, and the comparison below would fail.
    form.set('file', new File([new Uint8Array([1, 200, 0, 7])], 'photo.png', { type: 'image/png' }))
    return app.request(signature.host, { method: 'POST', body: form })
  }
  const key = `${signature.dir}/1.png`
  expect((await upload(key)).status).toBe(200)
  const stored = await app.request(`${signature.host}/${key}`)
  expect(stored.headers.get('Content-Type')).toBe('image/png')
  expect(new Uint8Array(await stored.arrayBuffer())).toEqual(new Uint8Array([1, 200, 0, 7]))

  // This key lies outside the signed dir, so the signature does not cover it.
  expect((await upload('upload/elsewhere/1.png')).status).toBe(403)
})

test('a company sees its own records only', async () => {
  const [owner, stranger] = [await signIn(demoPhones.company), await signIn(demoPhones.lightweight)]
  const ledger = '/device/api/deviceAsset/query'
  const { data } = await call<api.PageResult<api.DeviceAsset>>(
    owner,
    `${ledger}/page?state=13&current=1&size=10`,
  )
  // At 10 to a page, more than two pages means at least 21 assets.
  expect(data.pages).toBeGreaterThan(2)
  const path = `${ledger}/${data.records[0].id}`

  expect((await call<api.DeviceAsset>(owner, path)).data.deviceName).toBe(data.records[0].deviceName)
  // Asking for a foreign record by id is refused, while the stranger's list is simply empty.
  expect(await call(stranger, path)).toMatchObject({ code: '030001', data: null })
  expect((await call<api.PageResult<api.DeviceAsset>>(stranger, `${ledger}/page`)).data.total).toBe(0)
})

test.each([
  ['staff', demoPhones.company, 'company'],
  ['a customer', demoPhones.lightweight, 'company'],
  ['an operator', demoPhones.admin, 'admin'],
] as const)('no question of %s breaks the sandbox, though nothing has that id', async (_, phone, system) => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const token = await signIn(phone, system)
  const families = [...Object.values(api.inspections), ...Object.values(api.inHouse)]
  // Collects the GET endpoints by the path and method they carry. The families are added because
  // their endpoints sit one level deeper than the api's own exports. The in operator throws on a
  // primitive, so the values must be objects or functions.
  const questions = [api, ...families]
    .flatMap(family => Object.values<object>(family))
    .filter(one => 'path' in one && 'method' in one && one.method === 'GET') as { path: string }[]
  // Without this, a filter that matched nothing would leave the loop empty and the test would
  // pass.
  expect(questions.length).toBeGreaterThan(200)
  for (const { path } of questions) {
    // Each placeholder becomes 0, so "/a/{id}/b/{no}" is asked as "/a/0/b/0". The lazy match keeps
    // the two apart.
    const { mesg } = await call(token, path.replace(/\{.+?\}/g, '0'))
    // A refusal is a fine answer; only the text of an internal error fails, and the path is given
    // so that the failure names it.
    expect(mesg, path).not.toContain('沙箱出错')
  }
})

test.each([
  '/out-repair/api/back/trail/query/trails/7001?trailDate=2026-03-04',
  '/repair/api/app/back/repairOrder/query/page',
  '/system-backstage/api/company/query/page',
  '/system-backstage/api/app/parks/query/list',
])('only an operator may ask %s', async path => {
  expect(await call(await signIn(demoPhones.company), path)).toMatchObject({ code: '030001', data: null })
  expect((await call(await signIn(demoPhones.lightweight), path)).code).toBe('030001')
  expect((await call(await signIn(demoPhones.admin, 'admin'), path)).code).toBe('000000')
})

test('an approval is for approvers, and changes document, to-dos, history and messages together', async () => {
  const manager = await signIn(demoPhones.company)
  const worker = await signIn('13800000103')
  const todos = async () =>
    (
      await call<api.PageResult<api.TodoApproval>>(
        manager,
        '/backlog/app/api/to/do/list/query/page?typeIds=2',
      )
    ).data
  const { records, total } = await todos()
  const { toDoId } = records[0]
  // The angle brackets test escaping: the history must return the remark as written, the message
  // must carry it as &lt; and &gt;.
  const decision = { id: toDoId, approveStatus: 300, remark: '检定期间<停产>' }
  const audit = (token: string) => call(token, '/verification/api/verifyPlan/audit', 'PUT', decision)

  // The order matters: the worker's refused attempt must leave the approval open for the manager,
  // whose second attempt then finds it already decided.
  expect((await audit(worker)).mesg).toBe('您不是当前审批人')
  expect((await audit(manager)).code).toBe('000000')
  expect((await audit(manager)).mesg).toContain('已处理')
  expect((await todos()).total).toBe(total - 1)
  const history = `/dmp-flowable/api/dmpFlow/audit/query/history/2/${toDoId}`
  const flows = (await call<api.PageResult<api.ApprovalFlowItem>>(manager, history)).data
  expect(flows.records[0]).toMatchObject({ approveStatus: 300, comments: decision.remark })
  expect(flows.pages).toBeGreaterThan(1)

  // The person who applied hears of the rejection, as the first of the unread messages.
  const applicant = await signIn('13800000139')
  const box = '/message/api/app/dmpMessage/query/page?status=0'
  const [message] = (await call<api.PageResult<api.InboxMessage>>(applicant, box)).data.records
  expect(message).toMatchObject({ title: '审批拒绝通知', appRoute: 'verificationApprove' })
  expect(message.message).toContain('检定期间&lt;停产&gt;')
})

test('approvers can be urged once a day', async () => {
  const token = await signIn(demoPhones.company)
  const step = { insId: 5, nodeId: 7 }
  const canUrge = async () =>
    (await call<{ urgeEnable: boolean }>(token, '/dmp-flowable/api/backFlow/v2/query/urge?insId=5&nodeId=7'))
      .data
  const urge = () =>
    call(token, '/dmp-flowable/api/backFlow/v2/urge', 'POST', {
      ...step,
      billId: 1,
      billTypeId: 16,
      approvedUsers: '',
    })
  // Asking whether urging is possible must not use up the day's one chance, so the urge after it
  // still succeeds.
  expect(await canUrge()).toEqual({ urgeEnable: true })
  expect((await urge()).code).toBe('000000')
  expect(await canUrge()).toEqual({ urgeEnable: false })
  expect((await urge()).mesg).toBe('一天只能催办1次！')
})

test('an order and the tasks of a plan go to the person they are handed to', async () => {
  const manager = await signIn(demoPhones.company)
  const tasksOf = async (phone: string) => {
    const path = '/backlog/app/api/to/do/task/query/page?size=99'
    const { data } = await call<api.PageResult<api.TodoTask>>(await signIn(phone), path)
    // The type is part of the key, so an equal taskId of another type cannot pass for the expected
    // task.
    return data.records.map(task => `${task.typeId}-${task.taskId}`)
  }
  const todos = `/backlog/app/api/to/do/list/query/page?size=99`
  const { records } = (await call<api.PageResult<api.TodoApproval>>(manager, todos)).data
  const order = records.find(({ typeId, state }) => typeId === 6 && state === 3)!
  // A transfer is recognised by the applicantId in its extJson, which also holds the taskItemIds
  // that the decision sends back.
  const transfer = records.find(({ extJson }) => extJson?.applicantId)!

  const assignment = { id: order.toDoId, repUserId: 1011, repUserName: '方志衡' }
  expect((await call(manager, '/repair/api/repair/assign', 'POST', assignment)).code).toBe('000000')
  expect((await call(manager, '/repair/api/repair/assign', 'POST', assignment)).mesg).toContain('已分配')

  const { taskItemIds } = transfer.extJson!
  const decision = { id: transfer.toDoId, userId: 1011, approveStatus: 400, taskItemIds }
  expect((await call(manager, '/check/api/check/transfer/audit', 'PUT', decision)).code).toBe('000000')
  // He may have other tasks already, so the list only has to contain these two, in whatever order.
  expect(await tasksOf('13800000101')).toEqual(
    expect.arrayContaining([`6-${order.toDoId}`, `${transfer.typeId}-${transfer.toDoId}`]),
  )
})
