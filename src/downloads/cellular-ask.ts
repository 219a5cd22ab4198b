import { useSettings } from '@/core/settings/settings'
import { createUserStore } from '@/core/state/create-store'
import { useNotice } from '@/core/state/notice'
import { network } from '@/platform/network'

// Unless the user has said otherwise, only Wi-Fi is used for what is large. Who is on another
// network is asked once.

export type CellularAsk = {
  kind: 'cache' | 'model' | 'transcribe' | 'auto'
  /** The items that it is about, or the speech model. */
  keys: readonly string[]
  /** What waits for the answer. */
  run: () => void
  /** Has it follow by itself once there is Wi-Fi, where that can be. */
  runLater?: () => void
}

type DownloadAsk = {
  ask: CellularAsk | null
  set(ask: CellularAsk | null): void
}

/** The question on screen. A newer one takes its place. */
export const useDownloadAsk = createUserStore<DownloadAsk>('downloadAsk', set => ({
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
  const { ask } = useDownloadAsk.getState()
  dismissCellular()
  answer(true)
  ask?.runLater?.()
}

/** Leaves it open: the next time the user is asked again. */
export const dismissCellular = (): void => useDownloadAsk.getState().set(null)

const WAIT_WIFI = '没连 Wi-Fi，设置里开着「只用 Wi-Fi 缓存」'

/** Does what may need much data, or asks before, or says why it has to wait. */
export async function viaCellular(
  kind: CellularAsk['kind'],
  keys: readonly string[],
  run: () => void,
  runLater?: () => void,
): Promise<void> {
  const { wifiOnly, cellularAsked } = useSettings.getState().s
  if (!wifiOnly || (await network.onWifi()) !== false) run()
  else if (cellularAsked) {
    useNotice.getState().show(WAIT_WIFI)
    runLater?.()
  } else useDownloadAsk.getState().set({ kind, keys, run, runLater })
}

/** Asks whether new episodes may come without Wi-Fi, unless the user has answered that. */
export function askForNew(keys: readonly string[], run: () => void): void {
  const { ask, set } = useDownloadAsk.getState()
  if (!ask && !useSettings.getState().s.cellularAsked) set({ kind: 'auto', keys, run })
}
