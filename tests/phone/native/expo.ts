import { randomUUID } from 'node:crypto'

// What Expo's packages build on: objects that belong to the phone and tell of events.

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

/** What native code tells comes in a turn of its own. */
export const nextTurn = () => new Promise<void>(resolve => void setImmediate(resolve))

/** A package that asks for a module which isn't here fails as on a phone without it. */
export const expoOf = (modules: Record<string, NativeModule>) => ({
  EventEmitter,
  SharedObject,
  SharedRef,
  NativeModule,
  uuidv4: randomUUID,
  getViewConfig: () => ({ validAttributes: {}, directEventTypes: {} }),
  modules,
})
