import { schedule } from '@/core/state/frozen'
import { type PlayerUi, usePlayerUi } from '@/player/player-ui'
import type { PlayerView } from '@/player/types'

// What the study modes steer: the player screen, whose view timers and settled lines act on.

let current: PlayerView | null = null
/** What the user wants to do with lines that are still being read. */
let wish: ((view: PlayerView) => void) | null = null

export const currentView = (): PlayerView | null => current

export function bindView(view: PlayerView | null): void {
  current = view
  if (view?.cuesLoading) return
  const begin = wish
  wish = null
  if (view) begin?.(view)
}

/** Begins something with the lines of an item as soon as they are there. */
export function whenRead(view: PlayerView, begin: (view: PlayerView) => void): void {
  if (!view.cuesLoading) begin(view)
  else wish = now => now.item.key === view.item.key && begin(now)
}

/** The line that a drill or a round belongs to. */
export type StudyLine = { item: Pick<PlayerView['item'], 'key'>; cue: PlayerView['cue'] }

export const lineKeyOf = (kind: string, { item, cue }: StudyLine): string | null =>
  cue && `${kind}:${item.key}:${cue.index}`

type ShownStudy = Pick<PlayerUi, 'study' | 'masked'> & Partial<Pick<PlayerUi, 'mode' | 'overlay'>>

export const showStudy = (shown: ShownStudy): void =>
  usePlayerUi.getState().set({
    revealZh: false,
    // The transcript would cover what the user is to do.
    ...(shown.study && { view: 'listen', menuCue: null }),
    ...shown,
  })

/** A wait that a newer one of its kind replaces. */
export function createWait() {
  let cancel = () => {}
  return {
    start(fn: () => void, ms: number): void {
      cancel()
      cancel = schedule(fn, ms)
    },
    cancel: () => cancel(),
  }
}
