import type { SourceKey } from '@/core/db/keys'
import { createUserStore } from '@/core/state/create-store'

type Search = {
  /** Text in the search field; null until the user edits it. */
  query: string | null
  /**
   * Sources by the keys of shows that were subscribed here; null while a subscription is running.
   */
  subscribed: Readonly<Record<string, SourceKey | null>>
  /** Only lists shows on this platform; null for all. */
  platform: string | null
}

export type SearchState = Search & {
  setQuery(query: string): void
  setPlatform(platform: string | null): void
  markSubscribed(show: string, source: SourceKey | null): void
  unmarkSubscribed(show: string): void
}

/** Kept until the app ends, for users who return to the page. */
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
