import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { CHOICES, useSettings } from '@/core/settings/settings'
import { opacity } from '@/design/tokens'
import { Screen } from '@/ui/kit/screen'
import { IconButton } from '@/ui/kit/top-bar'
import { CodeGate } from '@/ui/pages/code-gate'
import { QueueBar } from '../chrome/QueueBar'
import { AppearanceLayer } from '../chrome/sheets/AppearanceLayer'
import { Minimap } from '../Minimap'
import { PlayerBar } from '../PlayerBar'
import { PlayerChrome } from '../PlayerChrome'
import { type LayoutProps, LineView } from '../PlayerLayout'
import { PlayerScreen } from '../PlayerScreen'
import { usePlayerUi } from '../player-ui'
import { ZH_HELP_TIP } from '../texts'
import { TranscriptView } from '../transcript/TranscriptView'
import type { PlayerProps } from '../types'
import { ListenView } from '../views/ListenView'
import { isTranscriptOpen } from '../views/line-state'
import { NoTranscriptView } from '../views/no-transcript/NoTranscriptView'
import { StudyModesLayer } from '../views/StudyModes'
import { DemoFlowStrip } from './DemoFlowStrip'
import { DemoListenDock } from './DemoListenDock'
import { withDesignedSteps } from './demo-flow'

export const DemoPlayer = () => <PlayerScreen Layout={DemoLayout} />

/** The player as in the mock-ups, without the deck of cards. */
export function DemoLayout({ requested, also, savedLine, onSavedShown, ...given }: LayoutProps) {
  const flow = withDesignedSteps(given.modes.flow)
  // In the mock-ups, the user types on the phone's own keyboard.
  const player = { ...given, deck: false, modes: { ...given.modes, flow, hasHelp: false } }
  const { view, code, ui } = player
  const [isDragging, setIsDragging] = useState(false)
  const isTranscript = isTranscriptOpen(player)
  return (
    <CodeGate code={code} also={also} requested={requested}>
      <Screen
        code={code}
        scroll={false}
        chrome={
          <PlayerChrome
            {...player}
            savedLine={savedLine}
            onSavedShown={onSavedShown}
            listenDock={<DemoListenDock {...player} />}
            sheet={sheetOf(player)}
          />
        }
      >
        {isTranscript ? (
          <TranscriptView {...player} />
        ) : (
          <>
            <DemoBar {...player} />
            {view.VideoPlaceholder && <view.VideoPlaceholder {...player} />}
            {view.hasTranscript && view.kind !== 'video' && (
              <Minimap {...player} onDragging={setIsDragging} />
            )}
            {ui.mode === 'queue' && <QueueBar {...player} />}
            <View style={[styles.main, isDragging && styles.dimmed]}>
              <Main {...player} />
            </View>
          </>
        )}
      </Screen>
    </CodeGate>
  )
}

export const DemoBar = (player: PlayerProps) => (
  <PlayerBar
    {...player}
    left={null}
    right={<IconButton icon="options" tap={player.tap('appearance', player.act.openAppearance)} />}
  />
)

function Main(player: PlayerProps) {
  const { view, ui, modes, tap } = player
  if (!view.hasTranscript) return <NoTranscriptView {...player} art={null} />
  if (ui.study) return <LineView {...player} />
  return (
    <>
      {modes.flow.on && <DemoFlowStrip flow={modes.flow} help={tap('flow.help')} />}
      <ListenView {...player} />
    </>
  )
}

/** Returns the mock-ups' version of the open sheet, or undefined if the app's own is the same. */
function sheetOf(player: PlayerProps) {
  const { view, ui } = player
  if (ui.overlay === 'appearance') return <Appearance view={view} />
  if (ui.overlay !== 'modes' || ui.study) return undefined
  return <StudyModesLayer {...player} kinds={['practice', 'dictation']} />
}

const ZH_MODES = CHOICES.zhMode
const MASKED = ZH_MODES.indexOf('masked')

/** Appearance settings with one more: when to show the Chinese line. */
function Appearance({ view }: Pick<PlayerProps, 'view'>) {
  const { s, set } = useSettings()
  const isMasked = usePlayerUi(ui => ui.masked)
  return (
    <AppearanceLayer
      view={view}
      zhMode={{
        helpTip: ZH_HELP_TIP,
        offersAfterCue: true,
        value: isMasked ? MASKED : ZH_MODES.indexOf(s.zhMode),
        onChange(mode) {
          if (mode !== MASKED) set({ zhMode: ZH_MODES[mode] })
          usePlayerUi.getState().set({ masked: mode === MASKED, revealZh: false })
        },
      }}
    />
  )
}

const styles = StyleSheet.create({
  main: { flex: 1 },
  dimmed: { opacity: opacity.disabled },
})
