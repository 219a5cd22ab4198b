import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useItem, useSource } from '@/core/db/live-queries'
import { secureUri } from '@/design/art/art-spec'
import { opacity } from '@/design/tokens'
import { CodeGate } from '@/nav/code-gate'
import type { ScreenCode } from '@/nav/codes'
import { DeckSkin, DeckTint } from '@/ui/kit/deck-look'
import { Screen } from '@/ui/kit/screen'
import { useCoverTint } from '@/ui/skin/cover-tint'
import { DeckBackdrop } from './chrome/deck/backdrop'
import { QueueBar } from './chrome/QueueBar'
import { Minimap } from './Minimap'
import { PlayerBar } from './PlayerBar'
import { PlayerChrome } from './PlayerChrome'
import { TranscriptView } from './transcript/TranscriptView'
import type { PlayerProps, PlayerView } from './types'
import { DictationView } from './views/DictationView'
import { ListenView } from './views/ListenView'
import { NoTranscriptView } from './views/no-transcript/NoTranscriptView'
import { PracticeView } from './views/PracticeView'
import { ShadowView } from './views/ShadowView'
import { FlowLine } from './views/StudyModes'

type Props = PlayerProps & {
  requested: ScreenCode | null
  /** Codes shown together with the screen's own. */
  also?: readonly ScreenCode[]
  /** Of the line that was saved last, for its share card. */
  savedLine: string | null
  onSavedShown: () => void
}

/** Puts what the player shows in its places. */
export function PlayerLayout({ requested, also, savedLine, onSavedShown, ...player }: Props) {
  const { view, code, ui, scene, deck } = player
  const [isDragging, setIsDragging] = useState(false)
  const cover = useCover(view)
  const tint = useCoverTint(cover)
  const isTranscript = ui.view === 'transcript' && view.hasTranscript
  const isDeckSkin = !scene && (deck || !isTranscript)
  const minimap = <Minimap {...player} onDragging={setIsDragging} />
  return (
    <DeckSkin value={isDeckSkin}>
      <DeckTint value={tint?.vivid}>
        <CodeGate code={code} also={also} requested={requested}>
          <Screen
            code={code}
            scroll={false}
            backdrop={isDeckSkin && <DeckBackdrop uri={cover} />}
            chrome={<PlayerChrome {...player} savedLine={savedLine} onSavedShown={onSavedShown} />}
          >
            {isTranscript ? (
              <TranscriptView {...player} below={deck && minimap} />
            ) : (
              <>
                <PlayerBar {...player} />
                {(scene || deck) && view.hasTranscript && minimap}
                {ui.mode === 'queue' && <QueueBar {...player} />}
                <View style={[styles.main, isDragging && styles.dimmed]}>
                  {view.hasTranscript ? (
                    <LineView {...player} />
                  ) : (
                    <NoTranscriptView {...player} art={cover} />
                  )}
                </View>
              </>
            )}
          </Screen>
        </CodeGate>
      </DeckTint>
    </DeckSkin>
  )
}

/** The line, in the way in which the user studies it. */
function LineView(player: PlayerProps) {
  const { ui, modes, tap } = player
  switch (ui.study) {
    case 'practice':
      return <PracticeView {...player} />
    case 'dictation':
      return <DictationView {...player} />
    case 'shadow':
      return <ShadowView {...player} />
    default:
      return (
        <>
          {modes.flow.on && <FlowLine modes={modes} help={tap('flow.help')} />}
          <ListenView {...player} />
        </>
      )
  }
}

function useCover({ demo, item }: PlayerView): string | null {
  const own = useItem(demo ? null : item.key)
  const source = useSource(demo ? null : item.sourceKey)
  const uri = own?.imageUrl || source?.imageUrl
  return uri ? secureUri(uri) : null
}

const styles = StyleSheet.create({
  main: { flex: 1 },
  dimmed: { opacity: opacity.disabled },
})
