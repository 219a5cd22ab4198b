import { useRoute } from 'expo-router'
import { useMemo } from 'react'
import { unmarked } from './private-params'

/**
 * What the page was opened with. The router's own hook decodes it a second time: an id that holds
 * the address of a feed, with its "%E9%95%B7", would no longer name anything.
 */
export function usePageParams<Params extends object = Record<string, string>>(): Partial<Params> {
  const { params } = useRoute()
  return useMemo(() => {
    const pairs = Object.entries(params ?? {}).map(([name, value]) => [
      name,
      typeof value === 'string' ? unmarked(value) : value,
    ])
    return Object.fromEntries(pairs) as Partial<Params>
  }, [params])
}
