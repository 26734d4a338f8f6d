import { expect, it, vi } from 'vitest'
import { openNative } from './nativeObject'

interface Calls {
  getName(id: string): string
  send(text: string, prepared: (id: number) => void, done: (uid: string) => void): void
  fail(done: () => void): void
}

const listeners: Record<string, (event: never) => void> = {}

vi.mock('./findPlugin', () => ({
  findPlugin: (id: string) =>
    id === 'chat'
      ? {
          open: () => Promise.resolve({ object: 'nativeChat', key: 'secret' }),
          addListener: (name: string, listener: (event: never) => void) => (listeners[name] = listener),
        }
      : undefined,
}))

it('calls a plugin that answers at once, and hears its callbacks and events', async () => {
  const asked: unknown[][] = []
  vi.stubGlobal('nativeChat', {
    call(key: string, name: string, args: string) {
      if (key !== 'secret') return '{"error":"forbidden"}'
      asked.push([name, JSON.parse(args)])
      return name === 'fail' ? '{"error":"no such call"}' : name === 'send' ? '{}' : '{"value":"周启衡"}'
    },
  })
  const { calls, listen } = (await openNative<Calls>('chat'))!
  const events: unknown[] = []
  listen(({ args }) => void events.push(args))

  expect(calls.getName('1001-1')).toBe('周启衡')
  calls.send(
    '好',
    id => void events.push(id),
    uid => void events.push(uid),
  )
  const [, [, prepared, done]] = asked.at(-1) as [
    string,
    [string, { call: number; argument: number }, object],
  ]
  const answer = (to: object, values: unknown[], isLast: boolean) =>
    listeners.callback!({ ...to, values, isLast } as never)
  answer(prepared, [7], false)
  listeners['vesk-event']!({ args: ['onSendSuccess'] } as never)
  answer(done, ['75735276990792721'], true)
  // The call is over: whatever comes now is no answer to it.
  answer(prepared, [8], false)
  expect(events).toEqual([7, ['onSendSuccess'], '75735276990792721'])
  expect(() => calls.fail(() => {})).toThrow('no such call')
})

it('finds no plugin where the app was built without it', async () => {
  expect(await openNative('other')).toBeUndefined()
})
