import { LookupSheet } from '@/translate/dict/LookupSheet'
import { usePlayerUi } from '../../player-ui'
import type { PlayerView } from '../../types'
import { closeSheet } from './close-sheet'

/** Explains a word of a line. */
export function LookupLayer({ view: player }: { view: PlayerView }) {
  const word = usePlayerUi(ui => ui.lookupWord)
  const place = usePlayerUi(ui => ui.lookupPlace)
  // Headphones may let the sound go on below the sheet, and the player's line with it.
  const tapped = player.cues.find(({ index }) => index === place?.line)
  const view = { ...player, cue: tapped ?? player.cue }
  const lookup = player.useLookup(view, word, place?.block ?? null)
  if (!lookup) return null
  return (
    <LookupSheet
      lookup={lookup}
      onClose={closeSheet}
      contentStyle={{ minHeight: 370 }}
      below={16}
    />
  )
}
