import { useDemo } from '@/scenes/demo'
import { SearchPage } from '../SearchPage'
import { useSearchState } from '../search-state'
import { subscribeDemoShow, useDemoSearch } from './demo-search'

/** The search as designed, with the results for one word. */
export function DemoSearch() {
  const query = useSearchState(state => state.query) ?? useDemo.getState().search.query
  return (
    <SearchPage query={query} view={useDemoSearch(query.trim())} onSubscribe={subscribeDemoShow} />
  )
}
