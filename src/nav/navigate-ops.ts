import { createStore } from '@/core/state/create-store'
import { appRouter } from './app-router'
import {
  DEFAULT_ROUTE,
  ID_ROUTES,
  ROUTE_OF,
  type RouteName,
  type ScreenCode,
  TAB_ROOT_ROUTES,
  type TabName,
} from './codes'
import { type GivenParams, hrefOf, itemOf, PARENT_HREF, tabHref } from './href'
import {
  focusedIndex,
  focusedPage,
  focusedTab,
  hasRoot,
  innermostStack,
  type NavRoute,
  onboardingBelow,
  tabsOverOnboarding,
  tabsWithRoot,
} from './nav-state'
import { unmarked } from './private-params'
import { useScreen } from './screen-store'

// Screens move by code. The hint tells a screen that is being opened which code is meant, a switch
// request tells one that is already open.

/** A second tap on the same control within this time belongs to the first. */
const SAME_TAP_MS = 400

/** `at` is on the clock that never runs back. */
type LastGo = { key: string | null; at: number }

const useLastGo = createStore<LastGo>('nav.lastGo', () => ({ key: null, at: 0 }))

const setHint = (code: ScreenCode | null) => useScreen.getState().setHint(code)
const tabOf = (code: ScreenCode): TabName => DEFAULT_ROUTE[code].tab ?? 'today'

function currentRoute(): RouteName {
  const { page } = useScreen.getState()
  return page ? ROUTE_OF[page.code] : 'today'
}

export function requestSwitch(code: ScreenCode, from: ScreenCode | null = null): void {
  useScreen.setState({ switchTo: { code, from } })
}

/** Opens a code as a new page. */
export function go(code: ScreenCode, params: GivenParams = {}): void {
  const key = `${code} ${JSON.stringify(params)}`
  const now = performance.now()
  const last = useLastGo.getState()
  if (last.key === key && now - last.at < SAME_TAP_MS) return
  useLastGo.setState({ key, at: now })
  setHint(code)
  // Onboarding lies outside the tabs: no tab is open that could take the page.
  const tab = currentRoute() === 'onboarding' ? tabOf(code) : null
  appRouter.push(hrefOf(code, params, { tab }))
}

/** Opens a code in place of the current page. */
export function replaceTo(code: ScreenCode, params?: GivenParams): void {
  setHint(code)
  appRouter.replace(hrefOf(code, params))
}

/** Goes back to an earlier page of the code's route, or opens the code. */
export function returnTo(code: ScreenCode, params?: GivenParams): void {
  const stack = innermostStack(appRouter.state())
  const index = stack ? focusedIndex(stack) : 0
  const below = stack?.routes.slice(0, index) ?? []
  const found = below.findLastIndex(page => shows(page, code, params))
  // After a reload no earlier page is there. Left below the one that it leads back to, the page on
  // show would come again and again.
  const alone = tabToComplete()
  if (found >= 0) {
    setHint(null)
    appRouter.dismiss(index - found)
  } else if (TAB_ROOT_ROUTES.has(ROUTE_OF[code])) {
    if (alone) openRoot(alone)
    else if (index > 0) appRouter.dismiss(index)
    toRoot(code)
  } else {
    setHint(code)
    const open = alone ? appRouter.replace : appRouter.push
    open(hrefOf(code, params))
  }
}

/** The same, unless the page is on show already. */
export function comeTo(code: ScreenCode, params: GivenParams): void {
  const page = focusedPage(appRouter.state())
  if (!page || !shows(page, code, params)) returnTo(code, params)
}

function shows(page: NavRoute, code: ScreenCode, params?: GivenParams): boolean {
  const route = ROUTE_OF[code]
  if (!ID_ROUTES.has(route)) return page.name === route
  const shown = (page.params as { id?: string } | undefined)?.id
  return (
    page.name === `${route}/[id]` && shown !== undefined && unmarked(shown) === itemOf(code, params)
  )
}

/** Shows a code on the first page of its tab, and closes what was left open above it. */
export function toFirstPage(code: ScreenCode): void {
  const tab = tabOf(code)
  const isOnShow = focusedTab(appRouter.state())?.name === `(${tab})`
  const tabs = isOnShow ? null : tabsWithRoot(appRouter.wholeState(), tab)
  if (tabs) appRouter.change(tabs)
  toRoot(code)
}

/** Shows a code on the first page of its tab. Another tab than the one on show is as it was left. */
export function toRoot(code: ScreenCode): void {
  const tab = tabOf(code)
  const state = appRouter.state()
  const onShow = focusedTab(state)
  // Who gets there has left onboarding, and back must not lead to it.
  const onboarding = onboardingBelow(state)
  if (onboarding) appRouter.remove(onboarding.stack, onboarding.page)
  setHint(onShow?.name === `(${tab})` ? null : code)
  requestSwitch(code)
  if (onShow) showTab(tab, onShow)
  else appRouter.replace(hrefOf(code, {}, { tab }))
}

/** Shows a tab as it was left. The one on show goes back to its first page. */
export function tab(tab: TabName): void {
  setHint(null)
  showTab(tab, focusedTab(appRouter.state()))
}

function showTab(tab: TabName, onShow: NavRoute | undefined): void {
  if (onShow?.name !== `(${tab})`) {
    leaveMe()
    appRouter.navigate(tabHref(tab))
    return
  }
  const above = onShow.state ? focusedIndex(onShow.state) : 0
  if (above > 0) appRouter.dismiss(above)
  if (!hasRoot(onShow)) openRoot(onShow)
}

/** In place of the page on show. */
const openRoot = (tab: NavRoute) =>
  appRouter.replace(`/(tabs)/${tab.name}/${tab.name.slice(1, -1)}`)

/** Goes back one page. */
export function back(): void {
  setHint(null)
  // Whoever opens the page again right after leaving it means a new one.
  useLastGo.setState({ key: null })
  const opened = tabsOverOnboarding(appRouter.state())
  const tab = tabToComplete()
  if (opened) appRouter.remove(opened.stack, opened.page)
  else if (tab) openRoot(tab)
  else if (appRouter.canGoBack()) appRouter.back()
  else appRouter.replace(PARENT_HREF[currentRoute()])
}

/** These show nothing of a user but who is signed in. */
const WITHOUT_DATA: readonly RouteName[] = ['settings', 'account', 'login', 'login-code']

/** Closes for good all pages that show what is a user's. */
export function closeUsersPages(): void {
  setHint(null)
  appRouter.startAnew(WITHOUT_DATA)
}

/** Goes back to what was there before the pages of these routes, if one of them is on show. */
export function backBefore(routes: readonly RouteName[]): void {
  const state = appRouter.state()
  // Who gets past these pages has left onboarding.
  if (onboardingBelow(state)) {
    appRouter.startAnew([])
    return
  }
  const stack = innermostStack(state)
  const index = stack ? focusedIndex(stack) : 0
  const pages = stack?.routes.slice(0, index + 1) ?? []
  const above = index - pages.findLastIndex(({ name }) => !routes.some(route => route === name))
  if (above === 0) return
  // With nothing before them, the first of them is left as any first page is.
  const isWhole = above > index
  const tab = focusedTab(state)
  if (above > 1) appRouter.dismiss(isWhole ? index : above)
  // The dismissed pages are still in the router's state.
  if (isWhole && tab && !hasRoot(tab)) openRoot(tab)
  else if (isWhole || above <= 1) back()
}

/** Whether the phone's back button leads to another page of the app. */
export const canGoBack = (): boolean => appRouter.canGoBack() || tabToComplete() !== undefined

/** The tab on show, if back leads to a first page that isn't there. */
function tabToComplete(): NavRoute | undefined {
  const tab = focusedTab(appRouter.state())
  return tab?.state && !hasRoot(tab) && focusedIndex(tab.state) === 0 ? tab : undefined
}

/** Shows the settings page. */
export function me(): void {
  const above = pagesAboveSettings()
  if (above === null) {
    go('H11')
    return
  }
  setHint(null)
  if (above > 0) appRouter.dismiss(above)
}

/** A tab that is left drops its settings page, unless that is its first. */
function leaveMe(): void {
  const stack = innermostStack(appRouter.state())
  const above = pagesAboveSettings()
  if (stack && above !== null && above < focusedIndex(stack)) appRouter.dismiss(above + 1)
}

function pagesAboveSettings(): number | null {
  const stack = innermostStack(appRouter.state())
  if (!stack) return null
  const settings = stack.routes.findIndex(page => page.name === 'settings')
  const above = focusedIndex(stack) - settings
  return settings < 0 || above < 0 ? null : above
}
