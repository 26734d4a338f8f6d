import { Hono } from 'hono'
import { createBackend } from './backend'
import { families } from './families'
import { mountPath } from './paths'
import { createWorld } from './world'
import { demoPassword, demoPhones } from './world/users'

/** The backend's contract, answered from memory. */
export function createSandbox() {
  const app = new Hono().basePath(mountPath)
  const backend = createBackend(app, createWorld())
  for (const family of families) family(backend)
  return app
}

export { mountPath }

export const demoAccounts = [
  `  Demo accounts, password ${demoPassword}:`,
  `    ${demoPhones.company}  company user`,
  `    ${demoPhones.lightweight}  lightweight user`,
  `    ${demoPhones.admin}  park operator`,
  `    ${demoPhones.both}  both systems`,
  `  SMS codes and the other side of every order: ${mountPath}/control`,
].join('\n')
