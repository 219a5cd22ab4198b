import { usePlayerUi } from '../../player-ui'

/** Of the sheets that the player stops for. It goes on only when the user wants it to. */
export function closeSheet(): void {
  const { mode, set } = usePlayerUi.getState()
  set({ overlay: null, lookupWord: null, mode: mode === 'queue' ? mode : 'follow' })
}
