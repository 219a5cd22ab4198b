import { DEFAULT_ROUTE, ROUTE_DEFAULT, type RouteName, TAB_ROOT_ROUTES } from './codes'

// In a browser most pages open in any tab, and their addresses don't say in which. One that is opened
// by its address gets the tab where it lies by itself. The router reads the address as soon as its
// code is loaded, so this module has to come first.

addTab()

function addTab(): void {
  if (!globalThis.location) return
  const { pathname, search } = location
  const tab = homeTab(pathname.split('/')[1] ?? '')
  if (tab) history.replaceState(history.state, '', `/(tabs)/(${tab})${pathname}${search}`)
}

/** Null for pages that lie in one tab only, or in none. */
function homeTab(name: string) {
  if (!Object.hasOwn(ROUTE_DEFAULT, name)) return null
  const route = name as RouteName
  return TAB_ROOT_ROUTES.has(route) ? null : DEFAULT_ROUTE[ROUTE_DEFAULT[route]].tab
}
