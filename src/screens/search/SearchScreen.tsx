import { useState } from 'react'
import { restoreAfterReload, usePersistAcrossReload } from '@/nav/across-reload'
import { usePageParams } from '@/nav/page-params'
import { BottomFade } from '@/ui/kit/screen'
import { BOTTOM_INSET, SearchPage } from './SearchPage'
import { useSearchState } from './search-state'
import { subscribeShow, useLiveSearch } from './use-live-search'

/** Searches the user's library and the podcast directory. */
export function SearchScreen() {
  const [reloaded] = useState(() => restoreAfterReload<string>('search'))
  const query = useSearchState(state => state.query) ?? reloaded ?? ''
  usePersistAcrossReload('search', query)
  const { country } = usePageParams<{ country: string }>()
  return (
    <SearchPage
      query={query}
      {...useLiveSearch(query.trim(), country)}
      onSubscribe={subscribeShow}
      chrome={<BottomFade height={BOTTOM_INSET} />}
    />
  )
}
