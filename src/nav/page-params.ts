import { useNavigation, useRoute } from 'expo-router'
import { useEffect, useMemo } from 'react'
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

type Navigation = { setParams(params: object): void }

const SPENT = { at: '', ref: undefined, refs: undefined, overlay: undefined, word: undefined }

/**
 * Where to begin in the page, and what to open there, is asked for once: a reload must not begin
 * there again. An empty `at` stands for the place where the user is, and is left by a page that
 * `plays` by itself in any case: it does that once, too.
 */
export function useSpentPlace(isSpent: boolean, plays = false): void {
  const navigation = useNavigation<Navigation>()
  const { at, ref } = usePageParams()
  const isLeft = isSpent && (Boolean(at || ref) || (plays && at === undefined))
  useEffect(() => {
    if (!isLeft) return
    // A stack that has just been opened writes its own state after the first effects of its page, and
    // the old address with it.
    queueMicrotask(() => navigation.setParams(SPENT))
  }, [isLeft, navigation])
}
