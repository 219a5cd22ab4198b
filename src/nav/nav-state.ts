/** What is open, as the router tells it: a tree of stacks and tabs, each with its pages. */
export type NavState = {
  /** A missing type stands for a stack. */
  type?: string
  key?: string
  /** The page on show; the last one when missing. */
  index?: number
  routes: readonly NavRoute[]
  /** The tabs in the order in which they were shown. */
  history?: readonly unknown[]
}

export type NavRoute = { name: string; key?: string; params?: object; state?: NavState }

export const focusedIndex = (state: NavState): number => state.index ?? state.routes.length - 1
const focusedRoute = (state: NavState) => state.routes[focusedIndex(state)]

/** The stacks and tabs from the root down to the page on show. */
export function focusedPath(root: NavState | undefined): NavState[] {
  const path: NavState[] = []
  for (let state = root; state; state = focusedRoute(state)?.state) path.push(state)
  return path
}

export function focusedPage(root: NavState | undefined): NavRoute | undefined {
  const innermost = focusedPath(root).at(-1)
  return innermost && focusedRoute(innermost)
}

export const innermostStack = (root: NavState | undefined): NavState | undefined =>
  focusedPath(root).findLast(state => state.type !== 'tab')

const tabsOf = (root: NavState | undefined) => focusedPath(root).find(state => state.type === 'tab')

/** The tab on show, with its stack of pages. */
export function focusedTab(root: NavState | undefined): NavRoute | undefined {
  const tabs = tabsOf(root)
  return tabs && focusedRoute(tabs)
}

/** The tabs, with one that isn't on show at its first page; null if nothing else is open there. */
export function tabsWithRoot(root: NavState | undefined, tab: string): NavState | null {
  const tabs = tabsOf(root)
  const left = tabs?.routes.find(({ name }) => name === `(${tab})`)
  if (!tabs || !left?.state) return null
  const first = left.state.routes.find(({ name }) => name === tab) ?? { name: tab, key: tab }
  const atRoot = { ...left, state: { ...left.state, index: 0, routes: [first] } }
  return { ...tabs, routes: tabs.routes.map(other => (other === left ? atRoot : other)) }
}

/** A tab's first page has the tab's name. After a reload only the page on show is there. */
export const hasRoot = (tab: NavRoute): boolean =>
  !tab.state || `(${tab.state.routes[0]?.name})` === tab.name

/** Onboarding, as long as the tabs lie over it, with the stack that holds both. */
export function onboardingBelow(root: NavState | undefined) {
  const stack = focusedPath(root).find(state => focusedRoute(state)?.name === '(tabs)')
  const page = stack?.routes[focusedIndex(stack) - 1]
  return stack && page?.name === 'onboarding' ? { stack, page } : null
}

/**
 * The tabs lie over onboarding, opened by a single page of theirs: the stack and the page in it
 * that closes both. Below that page lies the first page of its tab, which nobody asked for.
 */
export function tabsOverOnboarding(root: NavState | undefined) {
  const stack = onboardingBelow(root)?.stack
  const innermost = innermostStack(root)
  if (!stack || !innermost || innermost === stack || focusedIndex(innermost) !== 1) return null
  return { stack, page: focusedRoute(stack)! }
}

const HOME: NavState = {
  routes: [
    {
      name: '(tabs)',
      state: { routes: [{ name: '(today)', state: { routes: [{ name: 'today' }] } }] },
    },
  ],
}

/**
 * Of all that is open only the tab on show, with those pages above its first one that have these
 * names. The first one begins anew: a new key lets it forget how far it was scrolled.
 */
export function keepOnly(names: readonly string[], open: NavState | undefined): NavState {
  const tabs = open?.routes.find(({ name }) => name === '(tabs)')
  const tab = tabs?.state && focusedRoute(tabs.state)
  if (!tabs?.state || !tab?.state) return HOME
  const name = tab.name.slice(1, -1)
  const first = { name, key: `${name} ${Date.now()}` }
  const routes = [first, ...tab.state.routes.filter(page => names.includes(page.name))]
  const left = { ...tab, state: { ...tab.state, index: routes.length - 1, routes } }
  const state = {
    ...tabs.state,
    history: tabs.state.history?.slice(-1),
    routes: tabs.state.routes.map(other => (other === tab ? left : withoutPages(other))),
  }
  return { ...open, index: 0, routes: [{ ...tabs, state }] }
}

const withoutPages = ({ name, key }: NavRoute): NavRoute => ({ name, key })
