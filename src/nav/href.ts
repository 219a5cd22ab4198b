import {
  DEFAULT_ROUTE,
  ID_ROUTES,
  ROUTE_DEFAULT,
  ROUTE_OF,
  type RouteName,
  type RouteParams,
  SCREEN_CODES,
  type ScreenCode,
  type TabName,
} from './codes'
import { markPrivate } from './private-params'

/** What callers pass on; a missing value counts as not given. */
export type GivenParams = Readonly<Record<string, string | null | undefined>>

export const tabHref = (tab: TabName): string => `/(tabs)/(${tab})`

/**
 * The address that opens a code. The code's own parameters come along unless the caller passes
 * others, so who opens a user's item at no place in particular passes an empty `at`.
 */
export function hrefOf(
  code: ScreenCode,
  params: GivenParams = {},
  { tab }: { tab?: TabName | null } = {},
): string {
  const route = ROUTE_OF[code]
  const { id, ...query } = withDefaults(code, params)
  if (ID_ROUTES.has(route) && id === undefined) throw new Error(`${code}（${route}）要给 id`)

  const root = tab && route !== 'onboarding' ? tabHref(tab) : ''
  const item = ID_ROUTES.has(route) ? `/${inAddress(id!)}` : ''
  const pairs = Object.entries(query).map(pair => pair.map(inAddress).join('='))
  return `${root}/${route}${item}${pairs.length ? `?${pairs.join('&')}` : ''}`
}

const inAddress = (value: string) => encodeURIComponent(markPrivate(value))

/** A code's own parameters first, in their order, then the caller's others. */
function withDefaults(code: ScreenCode, params: GivenParams): RouteParams {
  const given = Object.entries(params).filter((pair): pair is [string, string] => pair[1] != null)
  return { ...DEFAULT_ROUTE[code].params, ...Object.fromEntries(given) }
}

export const DEFAULT_HREF = Object.fromEntries(
  SCREEN_CODES.map(code => [code, hrefOf(code, {}, { tab: DEFAULT_ROUTE[code].tab })]),
) as Readonly<Record<ScreenCode, string>>

/** Where a page leads back to when none lies below it: the first page of its tab. */
export const PARENT_HREF = Object.fromEntries(
  Object.entries(ROUTE_DEFAULT).map(([route, code]) => {
    const tab = DEFAULT_ROUTE[code].tab ?? 'today'
    return [route, hrefOf(ROUTE_DEFAULT[tab], {}, { tab })]
  }),
) as Readonly<Record<RouteName, string>>
