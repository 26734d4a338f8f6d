/*
 * Runs the sandbox backend inside the test process and hands back two ways to steer it. Starting
 * it sets up a fresh store, a fresh backend and a replaced global fetch, so code under test talks
 * to this backend without a network. signIn then fills the storage and the login store as a
 * signed-in user.
 */
import { createPinia, setActivePinia } from 'pinia'
import { vi } from 'vitest'
import type { Id, TokenAnswer } from '@/common/api'
import { storage } from '@/platform/storage'
import { useLoginStore } from '@/store/modules/loginStore'
import { createSandbox } from './app'
import { demoPassword, type System } from './world/users'

/** For tests: a sandbox of their own behind the app's operations. Stores start afresh with it. */
export function startTestSandbox() {
  // Comes first because signIn's useLoginStore() takes whichever Pinia is active.
  setActivePinia(createPinia())
  const app = createSandbox()
  storage.set('baseUrl', 'http://localhost/sandbox')
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => app.request(url, init))

  return {
    async signIn(username: string, system: System = 'company') {
      const isOperator = system === 'admin'
      // An operator signs in with another grant type and sends the password in Base64; everybody
      // else sends it plain.
      const query = new URLSearchParams({
        grant_type: isOperator ? 'systemMobile' : 'mobile',
        valid_type: 'password',
        username,
        password: isOperator ? btoa(demoPassword) : demoPassword,
      })
      const answer = await app.request(`/sandbox/authorization-server/oauth/token?${query}`, {
        method: 'POST',
        headers: { Authorization: 'Basic c2FuZGJveA==' },
      })
      const token = (await answer.json()) as TokenAnswer
      storage.set('accessToken', token.access_token)
      const { userId, tenantId } = token
      useLoginStore().setLoginInfo({ userInfo: { userId, tenantId } })
    },
    /** Plays somebody else; without an action it answers the control page. */
    async control(action?: string, fields: Record<string, Id> = {}) {
      // Without an action the filter drops the empty part, which leaves /sandbox/control with no
      // trailing slash.
      const path = ['/sandbox/control', action].filter(Boolean).join('/')
      const answer = await app.request(`${path}?${new URLSearchParams(fields as Record<string, string>)}`)
      return answer.text()
    },
  }
}
