import { DEFAULT_ROUTE, ROUTE_DEFAULT, type RouteName } from './codes'
import { tabStorage } from './tab-storage'

// In a browser most pages open in any tab, and their addresses don't say in which. So that a reload
// finds a page in its tab again, its address gets the tab before the router reads it.

const KEY = 'tavolin.tab'

/** Notes the tab on show, by the name that it has in addresses: "(subs)". */
export const keepTab = (tab: string) => tabStorage()?.setItem(KEY, tab)

/** Has to run before the router starts. */
export function restoreTab(): void {
  if (!globalThis.location) return
  const { pathname, search } = location
  const home = homeTab(pathname.split('/')[1] ?? '')
  if (!home) return
  const tab = tabStorage()?.getItem(KEY) ?? `(${home})`
  history.replaceState(history.state, '', `/(tabs)/${tab}${pathname}${search}`)
}

/** Where a page opens by itself; null for those that lie in one tab only, or in none. */
function homeTab(route: string) {
  const isShared = Object.hasOwn(ROUTE_DEFAULT, route) && !/^(today|subs|saved)$/.test(route)
  return isShared ? DEFAULT_ROUTE[ROUTE_DEFAULT[route as RouteName]].tab : null
}
