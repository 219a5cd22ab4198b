import { StyleSheet } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { cardFields } from '@/translate/dict/dict-card'
import { LookupCard } from '@/translate/dict/LookupCard'
import { useSpeakWord } from '@/translate/speech/use-speak-word'
import { BottomSheet } from '@/ui/kit/overlays/bottom-sheet'
import { Toast } from '@/ui/kit/overlays/toast'
import { usePlayerUi } from '../../player-ui'
import type { PlayerView } from '../../types'
import { closeSheet } from './close-sheet'
import { toggleWordSave, useLookupCard } from './word-save'

/** Explains a word of a line. */
export function LookupLayer({ view: player }: { view: PlayerView }) {
  const word = usePlayerUi(ui => ui.lookupWord)
  const place = usePlayerUi(ui => ui.lookupPlace)
  // Headphones may let the sound go on below the sheet, and the player's line with it.
  const tapped = player.cues.find(({ index }) => index === place?.line)
  const view = { ...player, cue: tapped ?? player.cue }
  const card = useLookupCard(view, word, place?.block ?? null)
  const { bottom } = useSafeAreaInsets()
  const { speaking, onSpeak, notice, clearNotice } = useSpeakWord(
    card && (card.data.reading || card.data.written || word),
    { lang: view.cue?.sourceLang },
  )
  if (!card) return null
  const { reading, written } = card.data
  return (
    <>
      <BottomSheet
        contentStyle={[styles.sheet, { paddingBottom: bottom + 16 }]}
        accessibilityLabel={`查词：${written ?? reading}`}
        scrimTap={{ k: 'lookup.scrim', onPress: closeSheet }}
      >
        <LookupCard
          {...cardFields(card.data)}
          loading={card.loading}
          saved={card.savedId !== null}
          speaking={speaking}
          onSpeak={onSpeak}
          onSave={() => toggleWordSave(view, card)}
          onClose={closeSheet}
        />
      </BottomSheet>
      {notice && <Toast key={notice} text={notice} onDone={clearNotice} />}
    </>
  )
}

const styles = StyleSheet.create({ sheet: { minHeight: 370, paddingHorizontal: 20 } })
