import { usePlayerUi } from '../../player-ui'

/** Closes the sheet. Playback that was paused for it stays paused. */
export const closeSheet = () =>
  usePlayerUi.getState().set({ overlay: null, lookupWord: null, lookupPlace: null })
