import { useEffect, useState } from 'react'
import { useSubscribedSources } from '@/core/db/live-queries'
import { db } from '@/core/db/open'
import { appleRegionNow } from '@/core/lang/current'
import { logReason } from '@/core/net/net-error'
import { subscribePreview } from '@/feeds/source/actions'
import { noticeSubscribeFailure } from '@/feeds/subscribe/failure-text'
import { type Found, runSearch } from './run-search'
import { useSearchState } from './search-state'
import { type SearchShow, type SearchView, searchView } from './search-view'

/** What the library and the directory have for the text in the search field. */
export function useLiveSearch(query: string): SearchView {
  const region = useSearchState(state => state.region)
  const subscribed = useSearchState(state => state.subscribed)
  const sources = useSubscribedSources()
  const [answer, setAnswer] = useState<{ query: string; found: Found }>({ query: '', found: {} })

  useEffect(() => {
    if (query === '') return
    const country = region === undefined ? appleRegionNow() : region
    const onFound = (part: Found) =>
      setAnswer(last => ({
        query,
        found: { ...(last.query === query && last.found), ...part },
      }))
    return runSearch(db, { query, country, onFound })
  }, [query, region])

  return searchView(query, answer.query === query ? answer.found : {}, sources, subscribed)
}

/** The row shows it as done at once, and takes that back if it fails. */
export async function subscribeShow({ key, title, feedUrl }: SearchShow): Promise<void> {
  const { markSubscribed, unmarkSubscribed } = useSearchState.getState()
  markSubscribed(key, null)
  try {
    markSubscribed(key, await subscribePreview(key))
  } catch (error) {
    unmarkSubscribed(key)
    noticeSubscribeFailure(error, feedUrl)
    console.warn('[Tavolin] 订阅没成：', title, logReason(error))
  }
}
