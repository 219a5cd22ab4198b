import { router, useNavigationContainerRef } from 'expo-router'
import { CommonActions } from 'expo-router/react-navigation'
import { useEffect } from 'react'
import { forgetPages, takePages } from './browser-history'
import { focusedPage, keepOnly, type NavRoute, type NavState } from './nav-state'

type Container = ReturnType<typeof useNavigationContainerRef>

let container: Container | null = null
let tellOfIt = () => {}
const isThere = new Promise<void>(resolve => {
  tellOfIt = resolve
})

/** Lets code outside the components see what is open. For the root layout. */
export function useAppRouter(): void {
  const ref = useNavigationContainerRef()
  useEffect(() => {
    container = ref
    tellOfIt()
    return ref.addListener('state', () => dropAnchorNote(ref))
  }, [ref])
}

/** Opens these in place of all others. They lie in the one route of the router's outermost state. */
function showPages(pages: NavState): void {
  const root = container?.getRootState()
  if (!root) return
  const routes = [{ ...root.routes[0], state: pages }]
  container?.resetRoot({ ...root, routes } as Parameters<Container['resetRoot']>[0])
}

/** `withAnchor` leaves a note among the page's own parameters, which would stay in its address. */
function dropAnchorNote(ref: Container): void {
  const page = focusedPage(ref.getRootState())
  const params: { initial?: unknown } = page?.params ?? {}
  if (params.initial === undefined) return
  ref.dispatch({ ...CommonActions.setParams({ initial: undefined }), source: page?.key })
}

// A stack that is not open yet starts with its first page below the new one.
const withAnchor = { withAnchor: true }

export const appRouter = {
  /** Resolves once there is a router. On a slow device the user's data may be there first. */
  isThere,
  push: (href: string): void => router.push(href, withAnchor),
  replace: (href: string): void => router.replace(href, withAnchor),
  /** Shows a tab as it was left. */
  navigate: (href: string): void => router.navigate(href, withAnchor),
  /** Closes the top pages of the innermost stack. */
  dismiss: (count: number): void => router.dismiss(count),
  canGoBack: (): boolean => router.canGoBack(),
  back: (): void => router.back(),
  /** Undefined until the router is ready. */
  state: (): NavState | undefined => container?.getRootState(),
  /** Also the pages of tabs that haven't been shown since a reload. */
  wholeState: (): NavState | undefined => container?.getState(),
  /** Opens the pages that a reload has closed. To be called in one go with drawing the first of them. */
  reopen(): void {
    const pages = takePages()
    if (pages) showPages(pages)
  },
  /** Closes for good all but the first page of the tab on show, and those of these names above it. */
  startAnew(kept: readonly string[]): void {
    forgetPages()
    showPages(keepOnly(kept, container?.getRootState()?.routes[0]?.state))
  },
  /** Takes one page out of a stack, wherever it lies. */
  remove(stack: NavState, page: NavRoute): void {
    const routes = stack.routes.filter(route => route.key !== page.key)
    appRouter.change({ ...stack, routes, index: routes.length - 1 })
  },
  /** Puts this in place of the stack, or the tabs, with its key. */
  change(state: NavState): void {
    container?.dispatch({
      ...CommonActions.reset(state as Parameters<typeof CommonActions.reset>[0]),
      target: state.key,
    })
  },
}
