import { Hono } from 'hono'
import { createBackend } from './backend'
import { families } from './families'
import { mountPath } from './paths'
import { createWorld } from './world'
import { demoPassword, demoPhones } from './world/users'

/** The app's test servers all lead to the one world. */
const testServer = new RegExp(`(?<=^${mountPath})/(test|development|remote|pre-release)(?=/)`)
const getPath = (request: Request) => new URL(request.url).pathname.replace(testServer, '')

/** The backend's contract, answered from memory. */
export function createSandbox() {
  const app = new Hono({ getPath }).basePath(mountPath)
  const backend = createBackend(app, createWorld())
  for (const family of families) family(backend)
  backend.listen()
  return app
}

/**
 * Answers everybody from one world. Who names another one in the header `Sandbox-World` has it for himself until he
 * deletes it.
 */
export function createSandboxes() {
  const sandboxes = new Map<string, Hono>()
  return (request: Request) => {
    const name = request.headers.get('Sandbox-World') ?? ''
    if (request.method === 'DELETE' && request.url.endsWith(`${mountPath}/`)) {
      sandboxes.delete(name)
      return new Response()
    }
    const sandbox = sandboxes.get(name) ?? createSandbox()
    sandboxes.set(name, sandbox)
    return sandbox.fetch(request)
  }
}

export { mountPath }

export const demoAccounts = [
  `  Demo accounts, password ${demoPassword}:`,
  `    ${demoPhones.company}  staff of a machine builder`,
  `    ${demoPhones.lightweight}  individual customer`,
  `    ${demoPhones.admin}  park operator`,
  `    ${demoPhones.both}  staff and operator, with a choice`,
  `  SMS codes and the other side of every order: ${mountPath}/control`,
].join('\n')
