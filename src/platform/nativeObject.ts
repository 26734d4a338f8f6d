import { findPlugin } from './findPlugin'

/**
 * A native plugin with synchronous calls. Capacitor's own calls are always asynchronous; they only set this channel up.
 *
 * `open` puts an object into the page, below the name that it gives: on Android by `addJavascriptInterface`, on an iPhone
 * by a script whose `call` is a `prompt()` that the plugin answers from the web view's delegate, handing all others on to
 * Capacitor. Android puts such an object into every frame, also those of outside pages. So each call carries the `key`,
 * and the plugin refuses every other one: only the app's own page can ask for it.
 *
 * `open` also ends the callbacks of the page that was there before. Events and callbacks reach the page in the order in
 * which they were raised.
 */
interface SynchronousPlugin {
  open(): Promise<{ object: string; key: string }>
  addListener(name: 'vesk-event', listener: (event: { args: unknown[] }) => void): unknown
  addListener(name: 'callback', listener: (answer: CallbackAnswer) => void): unknown
}

interface CallbackAnswer {
  /** Which function: the number of its call, and its place among the arguments. */
  call: number
  argument: number
  values: unknown[]
  /** No function of this call will be called again. */
  isLast: boolean
}

interface NativeObject {
  /**
   * Takes the arguments as a JSON list, in which a function stands as `{"call": 7, "argument": 5}`. Answers with
   * `{"value": …}` or `{"error": "…"}`.
   */
  call(key: string, name: string, args: string): string
}

/** Opens a plugin with synchronous calls; nothing where the app was built without it. */
export async function openNative<Calls extends object>(id: string) {
  const plugin = findPlugin<SynchronousPlugin>(id)
  if (!plugin) return

  const waiting = new Map<number, unknown[]>()
  plugin.addListener('callback', ({ call, argument, values, isLast }) => {
    const callback = waiting.get(call)?.[argument]
    if (isLast) waiting.delete(call)
    if (typeof callback === 'function') callback(...values)
  })
  // Also before anybody listens: an event without a listener on this side is lost.
  const listeners: ((event: { args: unknown[] }) => void)[] = []
  plugin.addListener('vesk-event', event => {
    for (const listener of listeners) listener(event)
  })
  const { object, key } = await plugin.open()
  const native = (globalThis as unknown as Record<string, NativeObject>)[object]!

  let lastCall = 0
  function invoke(name: string, args: unknown[]) {
    const call = ++lastCall
    const json = JSON.stringify(
      args.map((value, argument) => (typeof value === 'function' ? { call, argument } : value)),
    )
    // An answer may be on its way before the call has returned.
    if (args.some(value => typeof value === 'function')) waiting.set(call, args)
    const { value, error } = JSON.parse(native.call(key, name, json)) as { value?: unknown; error?: string }
    if (error === undefined) return value
    waiting.delete(call)
    throw new Error(`${id}: ${name}: ${error}`)
  }

  return {
    calls: new Proxy({} as Calls, {
      get:
        (_, name: string) =>
        (...args: unknown[]) =>
          invoke(name, args),
    }),
    listen: (listener: (event: { args: unknown[] }) => void) => void listeners.push(listener),
  }
}
