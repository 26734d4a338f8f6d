import { randomUUID } from 'node:crypto'
import { codes, refuse } from './envelope'
import type { User, World } from './world'

/**
 * A token names its system and user, so that a phone stays signed in when the sandbox restarts. Ended tokens are
 * remembered until then.
 */
export function createSessions(world: World) {
  const open = new Map<string, User>()
  /** With the code that says why. */
  const ended = new Map<string, string>()

  function end(token: string, code = codes.expired) {
    open.delete(token)
    ended.set(token, code)
  }

  return {
    users: () => [...new Set(open.values())],

    start(user: User) {
      const token = `${user.system}.${user.userId}.${randomUUID()}`
      open.set(token, user)
      return token
    },

    /** Who sends this `Authorization` header. */
    read(authorization = '') {
      const token = authorization.replace(/^Bearer\s*/, '')
      if (!token) refuse('请先登录', codes.signedOut)
      if (ended.has(token)) refuse('登录已过期，请重新登录', ended.get(token))
      const [system, userId] = token.split('.')
      const user = world.users.find(one => one.system === system && one.userId === Number(userId))
      if (!user?.enable) refuse('登录已失效，请重新登录', codes.signedOut)
      open.set(token, user)
      return { user, token }
    },

    end,

    endAll(user: User, code?: string) {
      for (const [token, owner] of open) if (owner === user) end(token, code)
    },
  }
}
