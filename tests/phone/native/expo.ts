import { randomUUID } from 'node:crypto'

// The base classes of Expo's packages: native objects that emit events.

type Listener = (...args: unknown[]) => void

class EventEmitter {
  #listeners = new Map<string, Set<Listener>>()

  addListener(event: string, listener: Listener) {
    const listeners = this.#listeners.get(event) ?? new Set()
    this.#listeners.set(event, listeners.add(listener))
    return { remove: () => this.removeListener(event, listener) }
  }
  removeListener(event: string, listener: Listener) {
    this.#listeners.get(event)?.delete(listener)
  }
  listenerCount(event: string) {
    return this.#listeners.get(event)?.size ?? 0
  }
  removeAllListeners(event: string) {
    this.#listeners.delete(event)
  }
  emit(event: string, ...args: unknown[]) {
    for (const listener of [...(this.#listeners.get(event) ?? [])]) listener(...args)
  }
}

export class SharedObject extends EventEmitter {
  release() {}
}
export class SharedRef extends SharedObject {}
class NativeModule extends EventEmitter {
  removeListeners() {}
}

export const moduleOf = <T extends object>(parts: T) => Object.assign(new NativeModule(), parts)

/** Resolves in the next turn of the event loop, in which events from native code arrive. */
export const nextTurn = () => new Promise<void>(resolve => void setImmediate(resolve))

/**
 * Returns Expo's global object. A package that asks for a missing module fails as on a phone
 * without it.
 */
export const expoOf = (modules: Record<string, NativeModule>) => ({
  EventEmitter,
  SharedObject,
  SharedRef,
  NativeModule,
  uuidv4: randomUUID,
  getViewConfig: () => ({ validAttributes: {}, directEventTypes: {} }),
  modules,
})
