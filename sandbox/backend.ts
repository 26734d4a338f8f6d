import type { Context, Hono, HonoRequest } from 'hono'
import { apiConfig, type ApiKey } from '../src/common/api/apiConfig'
import { createControlPage } from './controlPage'
import { codes, envelope, fail, Refusal } from './envelope'
import { createSessions } from './sessions'
import { mountPath, ownFiles } from './paths'
import type { User, World } from './world'

/** A server operation of the app: what it sends and reads is what its route takes and answers. */
type Action = (...args: never[]) => Promise<unknown>
type AnyAction = (sent: Record<string, string>) => Promise<unknown>
type Answer<O extends Action> = Awaited<ReturnType<O>>
/** A bare argument fills the path as `arg`. */
type Sent<O extends Action, P = NonNullable<Parameters<O>[0]>> = P extends object ? P : { arg: P }

/** Values of a query arrive as text. */
type Query<P> = { [K in keyof P]?: string }

interface Call<S> {
  /** Path, query and body in one record, or the body alone when it is a list. */
  sent: S
  request: HonoRequest
}

interface UserCall<S> extends Call<S> {
  user: User
  token: string
}

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE'
type Address = ApiKey | `/${string}`
type Handler = (call: UserCall<never>) => unknown

const ownAddress = (request: HonoRequest) => `${new URL(request.url).origin}${mountPath}/`

function toRoute(address: Address) {
  const template = address.startsWith('/') ? address : apiConfig[address as ApiKey]
  return template
    .split('?')[0]
    .replace(/\{(\+?)(\w+)\}/g, (_, several, name) => `:${name}${several && '{.+}'}`)
}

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

async function reply(context: Context, run: () => Promise<unknown>) {
  let answer: unknown
  try {
    answer = envelope(await run())
  } catch (error) {
    if (!(error instanceof Refusal)) console.error(error)
    answer = fail(error instanceof Refusal ? error : new Refusal('沙箱出错，详情见服务端日志'))
  }
  const text = JSON.stringify(answer).replaceAll(ownFiles, ownAddress(context.req))
  return context.body(text, 200, { 'Content-Type': 'application/json;charset=UTF-8' })
}

/**
 * What a family of operations needs to take its part in the backend. `get<typeof api.getDeviceList>(…)` declares the
 * route of an operation: its handler sees what the operation sends and returns what the app reads; the envelope, the
 * refusals and the check of the token are added here.
 */
export function createBackend(app: Hono, world: World) {
  const sessions = createSessions(world)

  function declare(method: Method, address: Address, handler: Handler, needsUser = true) {
    app.on(method, toRoute(address), context =>
      reply(context, async () => {
        const session = needsUser ? sessions.read(context.req.header('Authorization')) : undefined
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

  return {
    app,
    /** Some of its lists are replaced as they change: read them when a request comes, not before. */
    world,
    sessions,
    control: createControlPage(app),
    get<O extends Action = AnyAction>(
      address: Address,
      handler: (call: UserCall<Query<Sent<O>>>) => Answer<O>,
    ) {
      declare('GET', address, handler as Handler)
    },
    post<O extends Action = AnyAction>(address: Address, handler: (call: UserCall<Sent<O>>) => Answer<O>) {
      declare('POST', address, handler as Handler)
    },
    put<O extends Action = AnyAction>(address: Address, handler: (call: UserCall<Sent<O>>) => Answer<O>) {
      declare('PUT', address, handler as Handler)
    },
    del<O extends Action = AnyAction>(address: Address, handler: (call: UserCall<Sent<O>>) => Answer<O>) {
      declare('DELETE', address, handler as Handler)
    },
    /** A route that needs no signed-in user. */
    open<O extends Action>(method: Method, address: Address, handler: (call: Call<Sent<O>>) => Answer<O>) {
      declare(method, address, handler as Handler, false)
    },
  }
}

export type Backend = ReturnType<typeof createBackend>
