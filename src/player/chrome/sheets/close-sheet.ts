import { usePlayerUi } from '../../player-ui'

/** Leaves the player as it is: a line that was stopped for the sheet goes on only when told to. */
export const closeSheet = () =>
  usePlayerUi.getState().set({ overlay: null, lookupWord: null, lookupPlace: null })
