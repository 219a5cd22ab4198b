import { useDemo } from '@/scenes/demo'
import { SearchPage } from '../SearchPage'
import { useSearchState } from '../search-state'
import { subscribeDemoShow, useDemoSearch } from './demo-search'

/** The search as it was designed, with what one word finds. */
export function DemoSearch() {
  const query = useSearchState(state => state.query) ?? useDemo.getState().search.query
  return (
    <SearchPage query={query} view={useDemoSearch(query.trim())} onSubscribe={subscribeDemoShow} />
  )
}
