import { createContext, useContext, useMemo, useSyncExternalStore } from 'react'

export type Subscribe = (listener: () => void) => () => void

/** Changes how the components inside hear of news. */
export const Hearing = createContext((subscribe: Subscribe) => subscribe)

/** React's `useSyncExternalStore`, for what a component may hear later than it happens. */
export function useFollowed<T>(subscribe: Subscribe, read: () => T): T {
  const hearing = useContext(Hearing)
  const follow = useMemo(() => hearing(subscribe), [hearing, subscribe])
  return useSyncExternalStore(follow, read, read)
}
