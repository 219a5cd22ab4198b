import type { NavState } from './nav-state'
import { tabStorage } from './tab-storage'

// What the router keeps beside the browser's own history: what was open at each page it has shown.
// This takes the place of the router's own module of that name (see metro.config.cjs), which gives a
// step back a tenth of a second. On a busy phone the browser needs longer, and then the step counted
// as the user's own, and one more page was closed. This one also outlives a reload.

type Entry = { id: string; path: string; pages: NavState | undefined }
type Move = { path: string; state: NavState }

/** A step that the browser doesn't take after all must not hold up the router for good. */
const GIVE_UP_MS = 5000
const KEY = 'tavolin.pages'
const MOST_KEPT = 50

let made = 0
const newId = () => `${Date.now().toString(36)}-${++made}`
const idOnShow = (): string | undefined => globalThis.history?.state?.id

let entries: readonly Entry[] = keptEntries()
/** The router's outermost state, which is another one after a reload. All pages lie in its one route. */
let root: NavState | undefined
/** While the browser is on its way to another page. */
let arriving: Promise<void> | null = null
/** Ends that wait. */
let arrive: (() => void) | null = null
let isStartingAnew = false
/** What was open before a reload, until it is open again. Another reload may come first. */
let toReopen = entries[indexOnShow()]?.pages

function keptEntries(): Entry[] {
  const kept: Entry[] = JSON.parse(tabStorage()?.getItem(KEY) ?? '[]')
  return kept.some(({ id }) => id === idOnShow()) ? kept : []
}

function keep(next: readonly Entry[]): void {
  entries = next
  // Before any tab was open, a reload loses nothing.
  if (!next.some(({ pages }) => pages?.routes.some(({ name }) => name === '(tabs)'))) return
  const kept = next
    .slice(-MOST_KEPT)
    .map(entry => ({ ...entry, pages: withoutOrders(entry.pages) }))
  try {
    tabStorage()?.setItem(KEY, JSON.stringify(kept))
  } catch (error) {
    // It costs the way back after a reload. Thrown on, it would end the router's own steps.
    console.warn('[Tavolin] 打开的页没记上：', error)
  }
}

/** What a page with pages of its own was opened with is done; after a reload it would be done again. */
const withoutOrders = (pages: NavState | undefined): NavState | undefined =>
  pages && {
    ...pages,
    routes: pages.routes.map(({ params, state, ...page }) =>
      state ? { ...page, state: withoutOrders(state) } : { ...page, params },
    ),
  }

function indexOnShow(): number {
  return Math.max(
    entries.findIndex(({ id }) => id === idOnShow()),
    0,
  )
}

/** What was open before a reload. To be asked once, by whoever opens it again. */
export function takePages(): NavState | undefined {
  const pages = toReopen
  toReopen = undefined
  return pages
}

/** Nothing that was open so far can be gone back to, and the page shown next is the first. */
export function forgetPages(): void {
  isStartingAnew = entries.length > 0
  toReopen = undefined
}

/** Goes as far as the router's own pages reach, and resolves when the browser is there. */
function go(steps: number): Promise<void> | undefined {
  if (arriving) return arriving.then(() => go(steps))
  const index = indexOnShow()
  const target = isStartingAnew ? 0 : Math.min(Math.max(index + steps, 0), entries.length - 1)
  if (target === index) return
  arriving = new Promise(resolve => {
    const giveUp = setTimeout(() => arrive?.(), GIVE_UP_MS)
    arrive = () => {
      clearTimeout(giveUp)
      arrive = null
      arriving = null
      resolve()
    }
    window.history.go(target - index)
  })
  return arriving
}

const whenThere = (write: () => void) => void (arriving ? arriving.then(write) : write())

function push({ path, state }: Move): void {
  const id = newId()
  root = state
  keep([...entries.slice(0, indexOnShow() + 1), { id, path, pages: state.routes[0]?.state }])
  window.history.pushState({ id }, '', path)
}

function replace({ path, state }: Move): void {
  const id = idOnShow() ?? newId()
  const index = entries.findIndex(entry => entry.id === id)
  const isSamePage = index < 0 || entries[index]!.path === path
  const entry = { id, path, pages: toReopen ?? state.routes[0]?.state }
  root = state
  keep(index < 0 ? [entry] : entries.with(index, entry))
  const hash = isSamePage && !path.includes('#') ? window.location.hash : ''
  window.history.replaceState({ id }, '', path + hash)
}

function startAnew(move: Move): void {
  // The router has gone there before, if it saw pages closed.
  const there = go(0)
  isStartingAnew = false
  entries = []
  if (there) there.then(() => replace(move))
  else replace(move)
}

export const createMemoryHistory = () => ({
  get index(): number {
    return indexOnShow()
  },
  /** The router also asks whether there is one so many steps back. */
  get(index: number): { path: string; state: NavState | undefined } | undefined {
    const entry = entries.at(index)
    if (!entry || !root || !entry.pages) return entry && { path: entry.path, state: undefined }
    const routes = [{ ...root.routes[0]!, state: entry.pages }]
    return { path: entry.path, state: { ...root, routes } }
  },
  /** The nearest page before this one that has the path, or -1. */
  backIndex: ({ path }: { path: string }): number =>
    entries.slice(0, indexOnShow()).findLastIndex(entry => entry.path === path),

  push: (move: Move) => whenThere(() => push(move)),
  replace: (move: Move) => whenThere(() => (isStartingAnew ? startAnew : replace)(move)),
  go,

  /** Tells of the user's own steps only. */
  listen(listener: () => void): () => void {
    const onPopState = () => (arrive ? arrive() : listener())
    window.addEventListener('popstate', onPopState)
    return () => window.removeEventListener('popstate', onPopState)
  },
})
