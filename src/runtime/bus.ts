import { onScopeDispose } from 'vue'

type Listener<Payload> = (payload: Payload) => void

/** App-wide events with typed payloads. */
export function createBus<Events extends object>() {
  const listeners = new Map<keyof Events, Set<Listener<never>>>()

  function on<Name extends keyof Events>(name: Name, listener: Listener<Events[Name]>) {
    const all = listeners.get(name) ?? new Set()
    listeners.set(name, all.add(listener))
    return () => all.delete(listener)
  }

  return {
    on,
    emit<Name extends keyof Events>(name: Name, payload: Events[Name]) {
      for (const listener of listeners.get(name) ?? []) (listener as Listener<Events[Name]>)(payload)
    },
    /** Listens for as long as the calling component, or its effect scope, lives. */
    use<Name extends keyof Events>(name: Name, listener: Listener<Events[Name]>) {
      onScopeDispose(on(name, listener))
    },
  }
}
