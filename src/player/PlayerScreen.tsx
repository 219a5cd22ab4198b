import { useIsFocused, useRoute } from 'expo-router'
import {
  type ComponentType,
  useCallback,
  useEffect,
  useId,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { isDemoId } from '@/core/state/demo-ids'
import { useTheme } from '@/design/theme'
import { restoreAfterReload, usePersistAcrossReload } from '@/nav/across-reload'
import { PLANNED, type ScreenCode } from '@/nav/codes'
import { useRequestedCode, useSwitchRequest } from '@/nav/page-code'
import { usePageParams } from '@/nav/page-params'
import type { ControlTapProps } from '@/nav/tap'
import { completeLines, completePlaces } from '@/playback/core/complete-saved'
import { useLiveTransport } from '@/playback/core/live-transport'
import type { TransportMode } from '@/playback/core/transport'
import { type ControlName, controlOf } from '@/registry'
import { useTranscribeJobs } from '@/transcribe/job-registry'
import { useBackPress } from '@/ui/kit/back-press'
import { UpdateAlways, UpdateWhileVisible } from '@/ui/kit/update-while-visible'
import { type ActionScope, createPlayerActions } from './actions'
import { GoneItem } from './gone/GoneItem'
import { PlayerColors } from './PlayerColors'
import { type LayoutProps, PlayerLayout } from './PlayerLayout'
import { parsePlayerParams } from './params'
import { PLAYER_UI_DEFAULT, type PlayerUi, screenOf, uiOfCode, usePlayerUi } from './player-ui'
import { useStartPlayback } from './start-playback'
import { DrillLang } from './study/drill-texts'
import { useStudy } from './study/state'
import { useStudyModes } from './study/use-study-modes'
import type { PlaybackView, PlayerView } from './types'
import { usePlayerView } from './use-player-view'

type Props = {
  /** Puts what the player shows in its places. */
  Layout?: ComponentType<LayoutProps>
}

/** Plays an item line by line, with its transcript and all that explains it. */
export const PlayerScreen = (props: Props) => (
  <PlayerColors>
    <UpdateAlways>
      <Player {...props} />
    </UpdateAlways>
  </PlayerColors>
)

function Player({ Layout = PlayerLayout }: Props) {
  const { id: itemKey = '', ...query } = usePageParams<{ id?: string }>()
  const requested = useRequestedCode('player')
  const isDemo = isDemoId(itemKey)
  const [params] = useState(() => parsePlayerParams(query, isDemo))
  const isFocused = useIsFocused()
  const { ui: ownUi, isOnTop } = useOwnUi(isFocused, params.ui)
  const view = usePlayerView(itemKey, { mode: ownUi.mode, at: params.cue, ref: params.ref })
  const liveKey = view && !isDemo ? itemKey : null
  const isThere = useStartPlayback(liveKey, view?.cues, params)
  // The steps of a flow have pauses of their own.
  const isFlowing = useStudy(({ flow }) => flow.on)
  const ui = isThere && view && !isFlowing ? { ...ownUi, mode: modeOf(view.playback) } : ownUi
  useLiveTransport(liveKey)
  useSavedCompleted(view)
  useMaskAgain(view?.cue?.index)

  const light = useTheme().name === 'light'
  const isTranscribing = useTranscribeJobs(({ jobs }) => jobs[itemKey] !== undefined)
  const transcriptStopped = isDemo ? ui.transcriptStopped : !isTranscribing
  const { code, also } = screenOf(
    { ...ui, transcriptStopped },
    {
      kind: view?.kind ?? 'episode',
      hasTranscript: view?.hasTranscript ?? true,
      light,
    },
  )
  useSwitchRequest({
    route: 'player',
    focused: isFocused,
    code: requested && PLANNED.has(requested) ? requested : code,
    onSwitch(next) {
      const patch = uiOfCode(next)
      if (patch) usePlayerUi.getState().set(patch)
    },
  })

  const [savedLine, setSavedLine] = useState<string | null>(null)
  const study = view?.hasTranscript ? ui.study : null
  // The note of a saved line would lie over the keys of the next mode.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each mode begins without it
  useEffect(() => setSavedLine(null), [study])
  const isForLine = params.cue !== undefined || params.ref !== undefined
  const modes = useStudyModes({ view, mode: study, masked: ui.masked, isOnTop, isForLine })
  const act = useActions(view && { view, ui, onSaved: setSavedLine })
  // Back leaves a drill as it leaves a sheet: one step, and not the episode with it.
  useBackPress(isFocused && study ? act.exitStudy : undefined)
  const controls = useControls(code)
  if (!view) return <GoneItem itemKey={itemKey} requested={requested} startMs={params.ref} />
  return (
    <UpdateWhileVisible>
      <DrillLang value={view.cue?.sourceLang}>
        <Layout
          view={view}
          code={code}
          also={also}
          requested={requested}
          ui={ui}
          act={act}
          {...controls}
          modes={modes}
          deck={view.kind === 'episode' && view.hasTranscript && ui.mode !== 'queue' && !study}
          savedLine={savedLine}
          onSavedShown={() => setSavedLine(null)}
        />
      </DrillLang>
    </UpdateWhileVisible>
  )
}

/** However the sound was stopped, by the user or at the end of a line: the line stands still. */
const modeOf = ({ playing }: PlaybackView): TransportMode => (playing ? 'follow' : 'paused')

/** Players can lie over one another. Each puts its own state in place when it is shown again. */
export function useOwnUi(isFocused: boolean, initial: Partial<PlayerUi>) {
  const owner = useId()
  const { owner: current, set: _, ...shown } = usePlayerUi()
  const { key: page } = useRoute()
  const [reloaded] = useState(() => restoreAfterReload<Partial<PlayerUi>>(page))
  const kept = useRef<PlayerUi>({ ...PLAYER_UI_DEFAULT, ...initial, ...reloaded })
  const isOwn = current === owner
  useEffect(() => {
    if (isOwn) kept.current = shown
  })
  useLayoutEffect(() => {
    if (isFocused) usePlayerUi.setState({ ...kept.current, owner })
  }, [isFocused, owner])

  const own: PlayerUi = isOwn ? shown : kept.current
  const { view, masked, study, overlay, lookupWord, lookupPlace } = own
  usePersistAcrossReload(page, {
    view,
    masked,
    // Shadowing begins with sound, which a reloaded page may not play before it is touched.
    study: study === 'shadow' ? null : study,
    // Of what lies over the player, only a word would have to be found again.
    ...(overlay === 'lookup' && { overlay, lookupWord, lookupPlace }),
  })
  return { ui: own, isOnTop: isOwn }
}

function useSavedCompleted(view: PlayerView | null): void {
  const latest = useRef(view)
  latest.current = view
  const cues = view?.cues
  const isWhole = view?.readings === undefined
  useEffect(() => {
    if (!latest.current || !cues || !isWhole) return
    completePlaces(latest.current, cues)
    completeLines(latest.current.item.key, cues)
  }, [cues, isWhole])
}

/** A Chinese line that the user uncovered is covered again with the next line. */
function useMaskAgain(line: number | undefined): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is the line that matters
  useEffect(() => {
    const { revealZh, set } = usePlayerUi.getState()
    if (revealZh) set({ revealZh: false })
  }, [line])
}

/** The actions stay the same, and work on what is shown at the time. */
export function useActions(scope: ActionScope | null) {
  const latest = useRef(scope)
  useEffect(() => {
    latest.current = scope
  })
  const [actions] = useState(() => createPlayerActions(() => latest.current))
  return actions
}

/** By which the parts of the screen know their controls. */
export function useControls(code: ScreenCode) {
  const has = useCallback((key: ControlName) => controlOf(code, key) !== undefined, [code])
  const tap = useCallback(
    (key: ControlName, onPress?: () => void): ControlTapProps =>
      has(key) ? { k: key, onPress } : { onPress },
    [has],
  )
  return useMemo(() => ({ has, tap }), [has, tap])
}
