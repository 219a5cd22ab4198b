import { create, type StateCreator, type StoreApi, type UseBoundStore } from 'zustand'

export type Store<T> = UseBoundStore<StoreApi<T>>

const resets = new Map<string, () => void>()

/**
 * A store under a key of its own. `init` makes the first state, actions included, and makes it
 * again at every reset.
 */
export function createStore<T>(key: string, init: StateCreator<T>): Store<T> {
  const store = create<T>(init)
  resets.set(key, () => store.setState(init(store.setState, store.getState, store), true))
  return store
}

export function resetAllStores(): void {
  for (const reset of resets.values()) reset()
}
