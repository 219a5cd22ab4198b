import { followWhatIsOpen, isAnythingOpen, isTaken } from '@/platform/back-press/listeners'
import type { NavState } from './nav-state'
import { tabStorage } from './tab-storage'

// What the router keeps beside the browser's own history: what was open at each page it has shown.
// This takes the place of the router's own module of that name (see metro.config.cjs), which gives a
// step back a tenth of a second. On a busy phone the browser needs longer, and then the step counted
// as the user's own, and one more page was closed. This one also outlives a reload.
//
// While anything is open on a page, such as a sheet, the browser is one step further. That step has
// the page's own id and address, so the router doesn't see it, and going back takes it away.

type Entry = {
  id: string
  path: string
  pages: NavState | undefined
  /** The browser has the step for what is open on the page, whether it stands there or not. */
  hasStep: boolean
}
type Move = { path: string; state: NavState }

/** A step that the browser doesn't take after all must not hold up the router for good. */
const GIVE_UP_MS = 5000
const KEY = 'tavolin.pages'
const MOST_KEPT = 50

let made = 0
const newId = () => `${Date.now().toString(36)}-${++made}`

/** Where the browser stands, as noted in its history: on a page, or on the step for what is open there. */
type Spot = { id?: string; isStep?: boolean }
const spotOnShow = (): Spot => globalThis.history?.state ?? {}
const idOnShow = () => spotOnShow().id
const isOnStep = () => spotOnShow().isStep === true

let entries: readonly Entry[] = keptEntries()
/** The router's outermost state, which is another one after a reload. All pages lie in its one route. */
let root: NavState | undefined
/** While the browser is on its way to another page. */
let arriving: Promise<void> | null = null
/** Ends that wait. */
let arrive: (() => void) | null = null
/** The page that it is on its way to. */
let goal: string | undefined
/** Where the browser stood before the user's own step. */
let lastSpot = spotOnShow()
let isStartingAnew = false
/** Who turns round meanwhile isn't led on again, or the browser would go to and fro without end. */
let isGoingOn = false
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

/** How many steps of the browser's history lie before the page. */
const stepsBefore = (index: number) =>
  index + entries.slice(0, index).filter(({ hasStep }) => hasStep).length

/** Goes as far as the router's own pages reach, and resolves when the browser is there. */
function go(steps: number): Promise<void> | undefined {
  if (arriving) return arriving.then(() => go(steps))
  const index = indexOnShow()
  const target = isStartingAnew ? 0 : Math.min(Math.max(index + steps, 0), entries.length - 1)
  if (target === index && !isStartingAnew) return
  // Where something was left open, it still is, or the step is taken away on arrival.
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

/** What opens or closes together with a page is looked at once the router has told of the page. */
function checkStepSoon(): void {
  clearTimeout(check)
  check = setTimeout(checkStep)
}

/** Has the browser stand on the step of its page as long as something is open there. */
function checkStep(): void {
  const index = entries.findIndex(({ id }) => id === idOnShow())
  const entry = entries[index]
  // Who arrives checks again.
  if (arriving || !entry || isAnythingOpen() === isOnStep()) return
  if (isOnStep()) travel(-1, entry.id)
  else if (entry.hasStep) travel(1, entry.id)
  else {
    keep([...entries.slice(0, index), { ...entry, hasStep: true }])
    write('pushState', { id: entry.id, isStep: true }, window.location.href)
  }
}

/** The browser has gone back or forward. The router is told of the user's own steps only. */
function onPopState(tellRouter: () => void): void {
  const from = lastSpot
  const to = spotOnShow()
  const index = entries.findIndex(({ id }) => id === to.id)
  // The address may have changed while the browser stood on the other of the page's two.
  if (entries[index]?.hasStep) write('replaceState', to, withHash(entries[index].path))
  lastSpot = to
  checkStepSoon()
  // The user may have been quicker.
  const isOwn = arrive !== null && (index < 0 || to.id === goal)
  arrive?.()
  if (isOwn) return
  const wasGoingOn = isGoingOn
  isGoingOn = false
  if (index < 0 || from.id !== to.id || !from.isStep === !to.isStep) tellRouter()
  else if (!to.isStep) isTaken() || wasGoingOn || goOn(-1)
  else if (!wasGoingOn && index < entries.length - 1) goOn(1)
}

/** Leads the user, who has seen nothing change, on to the next page. */
function goOn(steps: number): void {
  clearTimeout(check)
  isGoingOn = true
  window.history.go(steps)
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
