import { useNavigation, useRoute } from 'expo-router'
import { useEffect, useMemo } from 'react'
import { unmaskSecret } from './private-params'

/**
 * Returns the page's URL parameters. The router's own hook decodes them a second time, which
 * corrupts ids that contain a feed's URL with escapes such as "%E9%95%B7".
 */
export function usePageParams<Params extends object = Record<string, string>>(): Partial<Params> {
  const { params } = useRoute()
  return useMemo(() => {
    const pairs = Object.entries(params ?? {}).map(([name, value]) => [
      name,
      typeof value === 'string' ? unmaskSecret(value) : value,
    ])
    return Object.fromEntries(pairs) as Partial<Params>
  }, [params])
}

type Navigation = { setParams(params: object): void }

const WITHOUT_START = {
  at: '',
  ref: undefined,
  refs: undefined,
  overlay: undefined,
  word: undefined,
}

/**
 * Removes the start position (`at`, `ref`) from the URL once it has been used, so that a reload
 * doesn't jump there again. A page that starts playing by itself (`plays`) does so only once: it
 * also gets an empty `at`, which means "where the user left off".
 */
export function useClearStartParams(isUsed: boolean, plays = false): void {
  const navigation = useNavigation<Navigation>()
  const { at, ref } = usePageParams()
  const needsUpdate = isUsed && (Boolean(at || ref) || (plays && at === undefined))
  useEffect(() => {
    if (!needsUpdate) return
    // A newly opened stack restores the old URL after the page's first effects.
    queueMicrotask(() => navigation.setParams(WITHOUT_START))
  }, [needsUpdate, navigation])
}
