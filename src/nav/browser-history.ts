import { callListeners, followWhatIsOpen, isAnythingOpen } from '@/platform/back-press/listeners'
import type { NavState } from './nav-state'
import { tabStorage } from './tab-storage'

// Replaces the router's own module for browser history (see metro.config.cjs), and remembers which
// pages were open at each history entry. The original assumes that going back takes the browser at
// most 100 ms. On a busy phone it takes longer; the router then mistook its own step for the user's
// and closed one page too many. This version also survives a reload.
//
// While anything is open on a page, such as a sheet, the browser's history has one extra entry, so
// that going back closes the sheet. That entry has the page's own id and URL, so the router doesn't
// notice it. In this file, "step" means that entry.

type Entry = {
  id: string
  path: string
  pages: NavState | undefined
  /** Whether the browser's history has the extra entry for this page, current or not. */
  hasStep: boolean
}
type Move = { path: string; state: NavState }

/** Unblocks the router if the browser never reports that it has moved. */
const GIVE_UP_MS = 5000
const KEY = 'tavolin.pages'
const MAX_KEPT = 50

let made = 0
const newId = () => `${Date.now().toString(36)}-${++made}`

/** What `history.state` holds: a page's id, and whether this is the page's extra entry. */
type Spot = { id?: string; isStep?: boolean }
const spotOnShow = (): Spot => globalThis.history?.state ?? {}
const idOnShow = () => spotOnShow().id
const isOnStep = () => spotOnShow().isStep === true

let entries: readonly Entry[] = keptEntries()
/** The router's outermost state, a new one after a reload. All pages are in its only route. */
let root: NavState | undefined
/** Pending while the browser is moving to another history entry. */
let arriving: Promise<void> | null = null
/** Resolves `arriving`. */
let arrive: (() => void) | null = null
/** Id of the page that the browser is moving to. */
let goal: string | undefined
/** The browser's position before the user went back or forward. */
let lastSpot = spotOnShow()
let isStartingAnew = false
/** Set while `goOn` skips an entry. Never skips two in a row, to prevent endless bouncing. */
let isGoingOn = false
/** The pages open before a reload, until they are open again. Another reload can come first. */
let toReopen = entries[indexOnShow()]?.pages

function keptEntries(): Entry[] {
  const kept: Entry[] = JSON.parse(tabStorage()?.getItem(KEY) ?? '[]')
  return kept.some(({ id }) => id === idOnShow()) ? kept : []
}

function keep(next: readonly Entry[]): void {
  entries = next
  // Before any tab was open, there is nothing to restore.
  if (!next.some(({ pages }) => pages?.routes.some(({ name }) => name === '(tabs)'))) return
  const kept = next.slice(-MAX_KEPT).map(entry => ({ ...entry, pages: withoutOrders(entry.pages) }))
  try {
    tabStorage()?.setItem(KEY, JSON.stringify(kept))
  } catch (error) {
    // Only the way back after a reload is lost. Rethrowing would break the router's navigation.
    console.warn('[Tavolin] 打开的页没记上：', error)
  }
}

/** Drops the parameters of pages with pages inside: a reload would repeat these instructions. */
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

/** Returns the pages open before a reload, once. The caller has to reopen them. */
export function takePages(): NavState | undefined {
  const pages = toReopen
  toReopen = undefined
  return pages
}

/** Makes the next page shown the first one: the user can't go back to anything opened so far. */
export function forgetPages(): void {
  isStartingAnew = entries.length > 0
  toReopen = undefined
}

/** Returns how many entries the browser's history has before the page. */
const stepsBefore = (index: number) =>
  index + entries.slice(0, index).filter(({ hasStep }) => hasStep).length

/** Moves by `steps` pages, as far as there are any. Resolves when the browser has arrived. */
function go(steps: number): Promise<void> | undefined {
  if (arriving) return arriving.then(() => go(steps))
  const index = indexOnShow()
  const target = isStartingAnew ? 0 : Math.min(Math.max(index + steps, 0), entries.length - 1)
  if (target === index && !isStartingAnew) return
  // Goes to the extra entry if the page had something open. If nothing is open any more,
  // `checkStep` removes the entry on arrival.
  const toStep = !isStartingAnew && entries[target]?.hasStep
  const from = stepsBefore(index) + (isOnStep() ? 1 : 0)
  return travel(stepsBefore(target) + (toStep ? 1 : 0) - from, entries[target]?.id)
}

function travel(steps: number, to: string | undefined): Promise<void> | undefined {
  if (steps === 0) return
  goal = to
  arriving = new Promise(resolve => {
    const giveUp = setTimeout(() => arrive?.(), GIVE_UP_MS)
    arrive = () => {
      clearTimeout(giveUp)
      arrive = null
      arriving = null
      resolve()
    }
    window.history.go(steps)
  })
  return arriving
}

const whenThere = (write: () => void): void =>
  void (arriving ? arriving.then(() => whenThere(write)) : write())

function push({ path, state }: Move): void {
  const id = newId()
  root = state
  const before = entries.slice(0, indexOnShow() + 1)
  const last = before.pop()
  if (last) before.push({ ...last, hasStep: isOnStep() })
  keep([...before, { id, path, pages: state.routes[0]?.state, hasStep: false }])
  write('pushState', { id }, path)
}

function replace({ path, state }: Move): void {
  const id = idOnShow() ?? newId()
  const index = entries.findIndex(entry => entry.id === id)
  const isSamePage = index < 0 || entries[index]!.path === path
  const isStep = isOnStep()
  const hasStep = isStep || entries[index]?.hasStep === true
  const entry = { id, path, pages: toReopen ?? state.routes[0]?.state, hasStep }
  root = state
  keep(index < 0 ? [entry] : entries.with(index, entry))
  write('replaceState', { id, isStep }, isSamePage ? withHash(path) : path)
}

const withHash = (path: string) => (path.includes('#') ? path : path + window.location.hash)

function write(how: 'pushState' | 'replaceState', spot: Spot, address: string): void {
  window.history[how](spot, '', address)
  lastSpot = spot
  checkStepSoon()
}

let check: ReturnType<typeof setTimeout> | undefined

/** Waits until the router has reported the page, because sheets can open or close with it. */
function checkStepSoon(): void {
  clearTimeout(check)
  check = setTimeout(checkStep)
}

/** Keeps the browser on the page's extra entry while anything is open there. */
function checkStep(): void {
  const index = entries.findIndex(({ id }) => id === idOnShow())
  const entry = entries[index]
  // Skipped while moving: arriving triggers the check again.
  if (arriving || !entry || isAnythingOpen() === isOnStep()) return
  if (isOnStep()) travel(-1, entry.id)
  else if (entry.hasStep) travel(1, entry.id)
  else {
    keep([...entries.slice(0, index), { ...entry, hasStep: true }])
    write('pushState', { id: entry.id, isStep: true }, window.location.href)
  }
}

/** Handles `popstate`. Notifies the router only if the user has moved to another page. */
function onPopState(tellRouter: () => void): void {
  const from = lastSpot
  const to = spotOnShow()
  const index = entries.findIndex(({ id }) => id === to.id)
  // The page's URL may have changed while the browser was on the other of its two entries.
  if (entries[index]?.hasStep) write('replaceState', to, withHash(entries[index].path))
  lastSpot = to
  checkStepSoon()
  // While the app waits for its own step, the user may have made another one first.
  const isOwn = arrive !== null && (index < 0 || to.id === goal)
  arrive?.()
  if (isOwn) return
  const wasGoingOn = isGoingOn
  isGoingOn = false
  if (index < 0 || from.id !== to.id || !from.isStep === !to.isStep) tellRouter()
  else if (!to.isStep) callListeners() || wasGoingOn || goOn(-1)
  else if (!wasGoingOn && index < entries.length - 1) goOn(1)
}

/** Skips an entry when the user went back or forward and nothing visible changed. */
function goOn(steps: number): void {
  clearTimeout(check)
  isGoingOn = true
  window.history.go(steps)
}

function startAnew(move: Move): void {
  // If the router saw pages being closed, it has already gone there.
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
  /** The router also calls this to find out whether there is an entry at `index`. */
  get(index: number): { path: string; state: NavState | undefined } | undefined {
    const entry = entries.at(index)
    if (!entry || !root || !entry.pages) return entry && { path: entry.path, state: undefined }
    const routes = [{ ...root.routes[0]!, state: entry.pages }]
    return { path: entry.path, state: { ...root, routes } }
  },
  /** Returns the index of the nearest earlier page with this path, or -1. */
  backIndex: ({ path }: { path: string }): number =>
    entries.slice(0, indexOnShow()).findLastIndex(entry => entry.path === path),

  push: (move: Move) => whenThere(() => push(move)),
  replace: (move: Move) => whenThere(() => (isStartingAnew ? startAnew : replace)(move)),
  go,

  listen(listener: () => void): () => void {
    const onStep = () => onPopState(listener)
    const stopFollowing = followWhatIsOpen(checkStepSoon)
    window.addEventListener('popstate', onStep)
    return () => {
      stopFollowing()
      window.removeEventListener('popstate', onStep)
    }
  },
})
