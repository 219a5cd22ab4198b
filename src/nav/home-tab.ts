import { DEFAULT_ROUTE, ROUTE_DEFAULT, type RouteName, TAB_ROOT_ROUTES } from './codes'

// In a browser, most pages can open in any tab of the app, and their URLs don't name one. This adds
// the page's default tab to the URL. It must be imported first, because the router reads the URL as
// soon as it is loaded.

addTab()

function addTab(): void {
  if (!globalThis.location) return
  const { pathname, search } = location
  const tab = homeTab(pathname.split('/')[1] ?? '')
  if (tab) history.replaceState(history.state, '', `/(tabs)/(${tab})${pathname}${search}`)
}

/** Returns the page's default tab, or null if it belongs to only one tab, or to none. */
function homeTab(name: string) {
  if (!Object.hasOwn(ROUTE_DEFAULT, name)) return null
  const route = name as RouteName
  return TAB_ROOT_ROUTES.has(route) ? null : DEFAULT_ROUTE[ROUTE_DEFAULT[route]].tab
}
