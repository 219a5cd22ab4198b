// What the router keeps beside the browser's own history: the state of each page it has shown. This
// takes the place of the router's own module of that name (see metro.config.cjs), which gives a step
// back a tenth of a second. On a busy phone the browser needs longer, and then the step counted as
// the user's own, and one more page was closed.

type Entry = { id: string; path: string; state: unknown }
type Move = { path: string; state: unknown }

/** A step that the browser doesn't take after all must not hold up the router for good. */
const GIVE_UP_MS = 5000

let made = 0
const newId = () => `${Date.now().toString(36)}-${++made}`
const idOnShow = (): string | undefined => window.history.state?.id

export function createMemoryHistory() {
  let entries: Entry[] = []
  /** Ends the wait for the browser's step, if the router asked for one. */
  let arrive: (() => void) | null = null

  const indexOnShow = () =>
    Math.max(
      entries.findIndex(({ id }) => id === idOnShow()),
      0,
    )

  return {
    get index(): number {
      return indexOnShow()
    },
    get: (index: number): Entry | undefined => entries[index],
    /** The nearest page before this one that has the path, or -1. */
    backIndex: ({ path }: { path: string }): number =>
      entries.slice(0, indexOnShow()).findLastIndex(entry => entry.path === path),

    push({ path, state }: Move): void {
      const id = newId()
      entries = [...entries.slice(0, indexOnShow() + 1), { id, path, state }]
      window.history.pushState({ id }, '', path)
    },

    replace({ path, state }: Move): void {
      const id = idOnShow() ?? newId()
      const index = entries.findIndex(entry => entry.id === id)
      const isSamePage = index < 0 || entries[index]!.path === path
      if (index < 0) entries = [{ id, path, state }]
      else entries[index] = { id, path, state }
      const hash = isSamePage && !path.includes('#') ? window.location.hash : ''
      window.history.replaceState({ id }, '', path + hash)
    },

    /** Goes as far as the router's own pages reach, and resolves when the browser is there. */
    go(steps: number): Promise<void> | undefined {
      const index = indexOnShow()
      const target = Math.min(Math.max(index + steps, 0), entries.length - 1)
      if (target === index) return
      return new Promise(resolve => {
        const giveUp = setTimeout(() => arrive?.(), GIVE_UP_MS)
        arrive = () => {
          clearTimeout(giveUp)
          arrive = null
          resolve()
        }
        window.history.go(target - index)
      })
    },

    /** Tells of the user's own steps only. */
    listen(listener: () => void): () => void {
      const onPopState = () => (arrive ? arrive() : listener())
      window.addEventListener('popstate', onPopState)
      return () => window.removeEventListener('popstate', onPopState)
    },
  }
}
