import type { Context, Hono, HonoRequest } from 'hono'
import type { Operation } from '@/common/api'
import { createControlPage } from './controlPage'
import { codes, envelope, fail, refuse, Refusal } from './envelope'
import { createSessions } from './sessions'
import { mountPath, ownFiles } from './paths'
import type { User, World } from './world'

/*
 * A family answers server operations of the app, which know their own method and path:
 *
 *   serve(api.getDeviceInfo, ({ user, sent }) => find(user, sent.id))
 *
 * `sent` has what the app sends, in one record: path, query and body. What the handler returns is what the app reads;
 * `refuse('…')` is what the person is told instead. Operations that are answered alike share a handler in a list.
 */

type Declared = Operation<unknown, never>
type Answer<O extends Declared> = Awaited<ReturnType<O>>

/** A bare argument fills the path as `arg`. */
type Given<O extends Declared, P = NonNullable<Parameters<O>[0]>> = P extends object ? P : { arg: P }
/** Values of a query arrive as text. */
type Query<P> = { [K in keyof P]: string }
type Sent<O extends Declared> = O extends Operation<unknown, never, 'GET'> ? Query<Given<O>> : Given<O>

interface Call<S> {
  /** The body alone when it is a list. */
  sent: S
  request: HonoRequest
}

interface UserCall<S> extends Call<S> {
  user: User
  token: string
}

type Handler = (call: UserCall<never>) => unknown

export const ownAddress = (request: HonoRequest) => `${new URL(request.url).origin}${mountPath}/`

async function readBody(request: HonoRequest): Promise<unknown> {
  if (request.header('Content-Type')?.startsWith('application/x-www-form-urlencoded'))
    return request.parseBody()
  const text = await request.text()
  try {
    return text ? JSON.parse(text) : {}
  } catch {
    throw new Refusal('请求数据格式有误')
  }
}

async function readSent(request: HonoRequest) {
  const body = request.method === 'GET' ? {} : await readBody(request)
  return Array.isArray(body) ? body : { ...request.query(), ...(body as object), ...request.param() }
}

/** What is in the path of a question that only the operators of the park may ask. */
const operatorsOnly = [
  '/api/back/',
  '/app/back/',
  '/pc/back/',
  '/purchase/back/',
  '/repairer/back/',
  '/sysBack/',
  '/app/overview/',
  '/app/parks/query/',
  '/api/authorization/',
  '/system-backstage/api/company/query/',
  '/personalCompany/query/',
  '/outRepair/team/',
  '/system-backstage/api/user/',
  '/out_repair_help_order/',
  '/to/do/list/query/page/scope',
  '/to/do/list/statistic/scope',
  '/cameras/',
  '/video/',
]
const mayAsk = (user: User, path: string) =>
  user.system === 'admin' || !operatorsOnly.some(part => path.includes(part))

/** Fields without a value are there all the same. */
const withNulls = (_key: string, value: unknown) => (value === undefined ? null : value)

async function reply(context: Context, run: () => Promise<unknown>) {
  let answer: unknown
  try {
    answer = envelope(await run())
  } catch (error) {
    if (!(error instanceof Refusal)) console.error(error)
    answer = fail(error instanceof Refusal ? error : new Refusal('沙箱出错，详情见服务端日志'))
  }
  const text = JSON.stringify(answer, withNulls).replaceAll(ownFiles, ownAddress(context.req))
  return context.body(text, 200, { 'Content-Type': 'application/json;charset=UTF-8' })
}

/** What a family of operations needs to take its part in the backend. */
export function createBackend(app: Hono, world: World) {
  const sessions = createSessions(world)
  /** By method and path, where every brace is the same character, which sorts behind all others. */
  const routes = new Map<string, { method: string; path: string; handler: Handler; needsUser: boolean }>()

  function declare(operations: Declared | readonly Declared[], handler: Handler, needsUser: boolean) {
    for (const operation of [operations].flat() as Declared[]) {
      const { method } = operation
      const [path] = operation.path.split('?')
      const key = `${method} ${path.replace(/\{.+?\}/g, '\uffff')}`
      const other = routes.get(key)
      if (other && other.handler !== handler) throw new Error(`${method} ${path} is served twice`)
      routes.set(key, { method, path, handler, needsUser })
    }
  }

  return {
    app,
    /** Some of its lists are replaced as they change: read them when a request comes, not before. */
    world,
    sessions,
    control: createControlPage(app),

    serve<O extends Declared>(operations: O | readonly O[], handler: (call: UserCall<Sent<O>>) => Answer<O>) {
      declare(operations, handler as Handler, true)
    },
    /** The same for operations that need no signed-in user. */
    serveAnyone<O extends Declared>(
      operations: O | readonly O[],
      handler: (call: Call<Sent<O>>) => Answer<O>,
    ) {
      declare(operations, handler as Handler, false)
    },

    /** Called when every family has declared what it serves. */
    listen() {
      // Sorted, `query/page` comes before `query/{id}`, whichever family serves it.
      for (const key of [...routes.keys()].toSorted()) {
        const { method, path, handler, needsUser } = routes.get(key)!
        const route = path.replace(/\{(\+?)(\w+)\}/g, (_, several, name) => `:${name}${several && '{.+}'}`)
        app.on(method, route, context =>
          reply(context, async () => {
            const session = needsUser ? sessions.read(context.req.header('Authorization')) : undefined
            if (session && !mayAsk(session.user, path)) refuse('无权访问管理后台')
            const sent = await readSent(context.req)
            return handler({ ...session, sent, request: context.req } as UserCall<never>)
          }),
        )
      }
      app.notFound(context =>
        reply(context, async () => {
          const route = `${context.req.method} ${context.req.path.slice(mountPath.length)}`
          console.warn(`[sandbox] no route for ${route}`)
          throw new Refusal(`沙箱暂无此接口：${route}`, codes.unknownRoute)
        }),
      )
    },
  }
}

export type Backend = ReturnType<typeof createBackend>
