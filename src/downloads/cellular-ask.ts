import { useSettings } from '@/core/settings/settings'
import { createStore } from '@/core/state/create-store'

// Unless the user has said otherwise, only Wi-Fi is used for what is large. Who is on another
// network is asked once.

export type CellularAsk = {
  kind: 'cache' | 'model' | 'transcribe' | 'auto'
  /** The items that it is about, or the speech model. */
  keys: readonly string[]
  /** What waits for the answer. */
  run: () => void
}

type DownloadAsk = {
  ask: CellularAsk | null
  set(ask: CellularAsk | null): void
}

/** The question on screen. A newer one takes its place. */
export const useDownloadAsk = createStore<DownloadAsk>('downloadAsk', set => ({
  ask: null,
  set: ask => set({ ask }),
}))

const answer = (wifiOnly: boolean) => useSettings.getState().set({ wifiOnly, cellularAsked: true })

export function confirmCellular(): void {
  const { ask } = useDownloadAsk.getState()
  dismissCellular()
  answer(false)
  ask?.run()
}

export function declineCellular(): void {
  dismissCellular()
  answer(true)
}

/** Leaves it open: the next time the user is asked again. */
export const dismissCellular = (): void => useDownloadAsk.getState().set(null)
