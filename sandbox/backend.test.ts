// @vitest-environment node
import { Hono } from 'hono'
import { beforeEach, expect, test } from 'vitest'
import { get, put, type Path } from '@/common/api/operation'
import { createBackend, type Backend } from './backend'
import { mountPath } from './paths'
import { createWorld } from './world'

let app: Hono
let backend: Backend

beforeEach(() => {
  app = new Hono().basePath(mountPath)
  backend = createBackend(app, createWorld())
})

const ask = async (path: Path, method = 'GET') => {
  const response = await app.request(mountPath + path, { method })
  return (await response.json()) as { code: string; data: unknown }
}

test('an operation is served at its own address, in whatever order the families come', async () => {
  const { serveAnyone, listen } = backend
  serveAnyone(get<string, { id: number }>('/device/{id}'), ({ sent }) => `device ${sent.id}`)
  serveAnyone(get<string, number>('/device/{arg}/parts'), ({ sent }) => `parts of ${sent.arg}`)
  serveAnyone([get<string>('/device/page'), put<string>('/device/all')], () => 'every device')
  listen()

  expect((await ask('/device/7?id=8')).data).toBe('device 7')
  expect((await ask('/device/7/parts')).data).toBe('parts of 7')
  expect((await ask('/device/page')).data).toBe('every device')
  expect((await ask('/device/all', 'PUT')).data).toBe('every device')
  expect((await ask('/device/page', 'PUT')).code).toBe('030404')
})

test('two families cannot serve one address', () => {
  backend.serve(get<string, { id: number }>('/device/{id}'), () => 'one')
  expect(() => backend.serve(get<string, number>('/device/{arg}'), () => 'other')).toThrow('/device/{arg}')
})
