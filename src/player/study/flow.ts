import type { ItemKey } from '@/core/db/keys'
import { type FlowStep, isFinalStep } from '@/core/settings/flow-model'
import { chooseFlow } from '@/core/settings/flow-store'
import { studyPlayback } from '@/playback/core/live-transport'
import { useNowPlaying } from '@/playback/core/now-playing'
import { transport } from '@/playback/core/transport'
import { usePlayerUi } from '@/player/player-ui'
import type { PlayerView } from '@/player/types'
import { dropTyped } from './drill'
import { enterDrill } from './drill-actions'
import { jumpTo, practisableFrom, whenTypable } from './lines'
import { endShadow } from './recording'
import { flowHooks, flowNow, readRest, runningStep, stopStudy, takePlayback } from './run'
import { enterShadow, isVoiceOn, shadowSettled, waitForVoice } from './shadowing'
import { flash, setStudy, study, UNREAD } from './state'
import { canType } from './targets'
import { currentView, showStudy } from './view'

// A study flow takes a line through its steps, and then the next line.

const NO_FLOW = '还没有学习流，到设置里建一套'

/** Starts the user's flow at the current line, or at the first one after it that can be typed. */
export const startFlow = (view: PlayerView): void => whenTypable(view, beginFlow)

function beginFlow(view: PlayerView): void {
  const { cue, hasTranscript } = view
  if (!hasTranscript || !cue || study().flow.on) return
  const flow = flowNow()
  if (!flow) {
    flash(NO_FLOW)
    return
  }
  const first = flow.steps.some(isFinalStep) ? practisableFrom(view, cue.index) : cue
  if (!first) {
    flash('这一集没有可以练习的句子')
    return
  }
  const isHere = first.index === cue.index
  beginLine(isHere ? view : jumpTo(view, first), isHere)
}

/** The choice of study modes stays in sight, which a flow that begins with one would cover. */
export function startFlowKeepingMenu(view: PlayerView): void {
  const first = flowNow()?.steps[0]?.kind
  if (!first || first === 'listen' || first === 'read') startFlow(view)
}

/** `replay` plays the line, which has just been heard or plays already otherwise. */
function beginLine(view: PlayerView, replay: boolean): void {
  setStudy({ flow: { on: true, step: 0 }, read: UNREAD, drill: null })
  enterStep(view, replay)
}

export function restartFlowCue(view: PlayerView): void {
  if (!study().flow.on) return
  dropTyped('practice', 'dictation')
  beginLine(view, true)
}

export function skipFlowStep(view: PlayerView): void {
  if (!study().flow.on) return
  setStudy({ drill: null })
  advanceFlow(view)
}

export function switchFlow(view: PlayerView | null, id: string): void {
  chooseFlow(id)
  if (view) restartFlowCue(view)
}

export type LeftFlow = { itemKey: ItemKey; line: number; step: number }

/** What was under way when the player was closed. */
let left: LeftFlow | null = null

export function flowUnderWay({ item, cue }: PlayerView): LeftFlow | null {
  const { flow } = study()
  if (!flow.on || !cue) return null
  return { itemKey: item.key, line: cue.index, step: flow.step }
}

export function leaveFlow(view: PlayerView): void {
  left = flowUnderWay(view)
}

/**
 * Who comes back to the player goes on with their flow: in the same step, or with another line if
 * that plays by now. The sound stays as it is. `reloaded` was under way before a reload, after which
 * nothing plays yet.
 */
export function returnToFlow(view: PlayerView, reloaded: LeftFlow | null = null): void {
  const last = left ?? reloaded
  left = null
  const itemKey = useNowPlaying.getState().itemKey ?? reloaded?.itemKey
  if (last?.itemKey !== view.item.key || last.itemKey !== itemKey) return
  whenTypable(view, now => {
    if (!now.cue || study().flow.on) return
    takeUp(now, now.cue.index === last.line ? last.step : 0)
  })
}

/** Takes the line as the user hears it, or stands at it. */
function takeUp(view: PlayerView, step: number): void {
  setStudy({ flow: { on: true, step }, read: UNREAD, drill: null })
  enterStep(view, false)
  if (!view.playback.playing) waitForVoice()
}

/** Whoever goes on with another line has it from the first step on. */
export function followLine(view: PlayerView): void {
  const { flow, flowLine } = study()
  const isOther = view.cue && flowLine !== null && view.cue.index !== flowLine
  if (!flow.on || !isOther) return
  // Who stands at a line reads about it, unless it was kept silent for their voice.
  if (view.playback.playing) takeUp(view, 0)
  else if (isVoiceOn()) beginLine(view, true)
}

function enterStep(view: PlayerView, replay: boolean): void {
  const step = runningStep()
  if (!step) {
    // A flow that has become shorter begins anew.
    if (flowNow()) beginLine(view, replay)
    else endWithoutFlow()
    return
  }
  readRest.cancel()
  endShadow()
  setStudy({ read: UNREAD, flowLine: view.cue?.index ?? null })
  if (step.kind === 'shadow') enterShadow(view, replay)
  else if (step.kind === 'practice' || step.kind === 'dictation') {
    if (view.cue && canType(view.cue)) enterDrill(view, step.kind, replay)
    else nextLine(view)
  } else playStep(view, step, replay)
}

function playStep(
  view: PlayerView,
  step: Extract<FlowStep, { kind: 'listen' | 'read' }>,
  replay: boolean,
): void {
  const count = step.kind === 'listen' ? step.plays : 1
  showStudy({ study: null, mode: 'follow', masked: step.subs !== 'both' })
  takePlayback(view, {
    repeat: count > 1,
    count,
    autoPause: true,
    hold: false,
    ...(step.rate && { rate: step.rate }),
  })
  if (replay) transport.replay(view, 'follow')
}

function advanceFlow(view: PlayerView): void {
  const { flow } = study()
  if (!flow.on) return
  const steps = flowNow()?.steps ?? []
  const next = steps[flow.step + 1]
  if (!next) {
    nextLine(view)
    return
  }
  const left = steps[flow.step]!
  setStudy({ flow: { on: true, step: flow.step + 1 } })
  // The line has just been heard, so it can be typed at once.
  enterStep(view, !isFinalStep(next) || isFinalStep(left))
}

function nextLine(view: PlayerView): void {
  const flow = flowNow()
  if (!view.cue) return
  if (!flow) {
    endWithoutFlow()
    return
  }
  const { cues } = view
  const after = view.cue.index + 1
  const next = flow.steps.some(isFinalStep)
    ? practisableFrom(view, after)
    : cues.find(cue => cue.index >= after)
  if (next) beginLine(jumpTo(view, next), false)
  else {
    stopStudy()
    flash(`这一集学完了（${cues.length} 句）`)
  }
}

/** The user's last flow was deleted while it ran, on another device. */
function endWithoutFlow(): void {
  stopStudy()
  flash(NO_FLOW)
}

/** A line has come to its end. */
function flowSettled(): void {
  const view = currentView()
  // A line that is held is being typed, whatever the flow has become meanwhile.
  if (!view || !study().flow.on || studyPlayback.current()?.hold) return
  if (study().read.resting) return
  const step = runningStep()
  if (step?.kind === 'read') rest(step.pauseSec * 1000)
  else if (isCovered()) rest(LOOK_MS)
  // A flow that has become shorter goes on with the next line.
  else if (!step || step.kind === 'listen') advanceFlow(view)
  // One whose steps were changed has another here than the one that was heard.
  else enterStep(view, !isFinalStep(step))
}

/** What the user has opened over the player would be gone with the next step. */
const isCovered = () => usePlayerUi.getState().overlay !== null

/** How often a flow that only waits for that looks whether it is closed. */
const LOOK_MS = 300

/** Leaves the user time to read the line aloud, or for what they do meanwhile. */
function rest(ms: number): void {
  setStudy({ read: { done: study().read.done + 1, resting: true } })
  const wait = (): void => readRest.start(() => (isCovered() ? wait() : endTurn()), ms)
  wait()
}

/** The line is played again, or the flow goes on. False when it isn't the user's turn to read. */
export function endTurn(): boolean {
  const view = currentView()
  const { done, resting } = study().read
  if (!view || !resting) return false
  readRest.cancel()
  const step = runningStep()
  if (step?.kind === 'read' && done < step.times) {
    setStudy({ read: { done, resting: false } })
    transport.replay(view, 'follow')
  } else advanceFlow(view)
  return true
}

// Whoever plays the line again during their turn has it after that, and another line begins anew.
useNowPlaying.subscribe((now, before) => {
  const { done, resting } = study().read
  const isOther = now.cue !== before.cue
  const isHeardAgain = resting && now.playing && !before.playing
  if (done === 0 || !(isOther || isHeardAgain)) return
  readRest.cancel()
  setStudy({ read: isOther ? UNREAD : { done: done - 1, resting: false } })
})

flowHooks.advance = advanceFlow
// A round that ends here may start the next step, which must not end at once as well.
studyPlayback.onSettled(() => (study().shadow ? shadowSettled() : flowSettled()))
