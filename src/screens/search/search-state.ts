import type { SourceKey } from '@/core/db/keys'
import { createUserStore } from '@/core/state/create-store'

type Search = {
  /** What is in the search field; null until it is first edited. */
  query: string | null
  /** By the keys of shows that were subscribed to from here; null while it isn't done. */
  subscribed: Readonly<Record<string, SourceKey | null>>
  /** Only shows on this platform are listed; null for all. */
  platform: string | null
}

export type SearchState = Search & {
  setQuery(query: string): void
  setPlatform(platform: string | null): void
  markSubscribed(show: string, source: SourceKey | null): void
  unmarkSubscribed(show: string): void
}

/** Stays until the app ends, for who comes back to the page. */
export const useSearchState = createUserStore<SearchState>('search', set => ({
  query: null,
  subscribed: {},
  platform: null,
  setQuery: query => set({ query, platform: null }),
  setPlatform: platform => set({ platform }),
  markSubscribed: (show, source) =>
    set(({ subscribed }) => ({ subscribed: { ...subscribed, [show]: source } })),
  unmarkSubscribed: show => set(({ subscribed: { [show]: _, ...subscribed } }) => ({ subscribed })),
}))
