import type { Flow, FlowStep } from '@/core/settings/flow-model'
import { activeFlow, useFlows } from '@/core/settings/flow-store'
import { type StudyOverride, studyPlayback } from '@/playback/core/live-transport'
import { useNowPlaying } from '@/playback/core/now-playing'
import { heldKey } from '@/playback/core/playback'
import { transport } from '@/playback/core/transport'
import type { PlayerView } from '@/player/types'
import { endShadow } from './recording'
import { FLOW_OFF, setStudy, study, UNREAD } from './state'
import { createWait, currentView, showStudy } from './view'

/** Looked up each time: the user may change it while it runs. */
export const flowNow = (): Flow | null => activeFlow(useFlows.getState().state)

export function runningStep(): FlowStep | null {
  const { on, step } = study().flow
  return on ? (flowNow()?.steps[step] ?? null) : null
}

/** The user's time to read a line aloud. */
export const readRest = createWait()

/** The steps that end by themselves tell the flow, which starts them. */
export const flowHooks: { advance(view: PlayerView): void } = { advance() {} }

/** Whether nothing was heard when the study began. Null while none has the playback. */
let cameInSilence: boolean | null = null

/** Has the lines play as the study needs it, instead of by the user's settings. */
export function takePlayback(view: PlayerView | null, options: StudyOverride): void {
  cameInSilence ??= !view?.playback.playing
  studyPlayback.set(options)
}

/** What plays goes on by the user's settings. */
export function givePlaybackBack(): void {
  cameInSilence = null
  studyPlayback.set(null)
}

/** Ends what is studied, for something else to begin. */
export function clearStudy(): void {
  readRest.cancel()
  endShadow()
  setStudy({ flow: FLOW_OFF, read: UNREAD, drill: null })
}

/** Gives the playback back as the user left it. What the player shows stays. */
export function endStudy(): void {
  const view = currentView()
  // Another item may be on its way to be played.
  const isItsSound = (heldKey() ?? useNowPlaying.getState().itemKey) === view?.item.key
  const playsForStudy = cameInSilence && isItsSound
  clearStudy()
  givePlaybackBack()
  if (playsForStudy && view) transport.setPlaying(view, 'follow', false)
}

/** Ends every study mode. */
export function stopStudy(): void {
  endStudy()
  showStudy({ study: null, overlay: null, masked: false, mode: 'follow' })
}
