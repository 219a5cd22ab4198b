import { useDemo } from '@/scenes/demo'
import { SearchPage } from '../SearchPage'
import { useSearchState } from '../search-state'
import { subscribeDemoShow, useDemoSearch } from './demo-search'

export function DemoFound() {
  const query = useSearchState(state => state.query) ?? useDemo.getState().search.query
  return (
    <SearchPage query={query} view={useDemoSearch(query.trim())} onSubscribe={subscribeDemoShow} />
  )
}
