import { useEffect, useMemo, useRef } from 'react'
import { type Flow, flowSummary } from '@/core/settings/flow-model'
import { activeFlow, useFlows } from '@/core/settings/flow-store'
import { useSettings } from '@/core/settings/settings'
import { useScene } from '@/core/state/frozen'
import { t } from '@/core/ui-lang/ui-lang'
import { studyPlayback } from '@/playback/core/live-transport'
import { usePlayerRun } from '@/playback/core/player-run'
import type { StudyKind } from '@/player/player-ui'
import type { PlayerView } from '@/player/types'
import { barScale, PHASE_LABEL, takeRows } from '@/study/shadow/rules'
import { blindOf } from '@/study/typing/blind'
import type { TypingTarget } from '@/study/typing/target'
import { type TypedLineView, typedLineView } from '@/study/typing/typed-line-view'
import { drillOf } from './drill'
import {
  answerOrContinue,
  DRILL_PLAYBACK,
  eraseKey,
  hintDrill,
  peekNext,
  replayDrill,
  skipUnit,
  typeKanaText,
  typeKeys,
} from './drills'
import { restartFlowCue, skipFlowStep, startFlow, switchFlow } from './flow'
import { liveStepLabel, sceneSummary, stepLabel } from './labels'
import { endStudy, phoneFlow, runningStep } from './run'
import {
  cancelShadow,
  enterShadow,
  playedMs,
  playShadowOriginal,
  playShadowTake,
  roundKeyOf,
  SHADOW_HINT,
  shadowMic,
} from './shadowing'
import { type Drill, type DrillMode, study, useStudy } from './state'
import { targetOf } from './targets'
import type { DictationAnswer, FlowView, ShadowModeView, StudyModes } from './types'
import { bindView, currentView } from './view'

type Shown = {
  view: PlayerView | null
  /** The one that the player shows. */
  mode: StudyKind | null
  /** Whether no other player was opened over this one. */
  isOnTop: boolean
}

/** The study modes as the player's views see them. */
export function useStudyModes(shown: Shown): StudyModes {
  useStudyOfScreen(shown)
  const { view, mode } = shown
  const flow = useFlowView()
  const flows = useFlowChoices()
  const notice = useStudy(state => state.notice)
  const typed = useStudy(state => state.drill)
  const round = useStudy(state => state.shadow)
  const sound = useSettings(({ s }) => s.practiceSound)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the drill and the round are read below.
  return useMemo(() => {
    const drillMode = mode === 'shadow' ? null : mode
    const target = view?.cue ? targetOf(view.cue) : null
    const drill = view && target && drillMode ? drillOf(view, drillMode) : null
    const practice = drill?.mode === 'practice' && target ? typedLineView(target, drill) : null
    const dictation = drill?.mode === 'dictation' && target ? dictationOf(drill, target) : null
    return {
      ...{ flow, flows, practice, dictation, sound, notice },
      shadow: view && mode === 'shadow' ? shadowOf(view) : null,
      practiceLabel: practiceLabelOf(practice),
      dictationLabel: dictationLabelOf(dictation),
      japanese: target !== null && !target.matcher,
      ...actionsOf(view, drillMode),
    }
  }, [view, mode, flow, flows, sound, notice, typed, round])
}

/** Ties the controller to the player screen, as long as that is there. */
function useStudyOfScreen({ view, mode, isOnTop }: Shown): void {
  const itemKey = view?.item.key
  const latest = useRef(view)

  // What was studied in a player below this one ends here.
  useEffect(() => {
    const before = currentView()
    if (isOnTop && before && before.item.key !== itemKey) endStudy()
  }, [isOnTop, itemKey])

  useEffect(() => {
    latest.current = view
    if (isOnTop) bindView(view)
  })

  // Whoever leaves a study mode by any way gets the playback back.
  useEffect(() => {
    if (!isOnTop) return
    const playing = studyPlayback.current()
    if (mode && !playing?.hold) studyPlayback.set(DRILL_PLAYBACK)
    else if (!mode && playing && !study().flow.on) studyPlayback.set(null)
  }, [mode, isOnTop])

  // Shadowing follows the user from line to line.
  const line = view && mode === 'shadow' ? roundKeyOf(view) : null
  useEffect(() => {
    const now = latest.current
    if (!isOnTop || !now || !line || study().shadow?.key === line) return
    enterShadow(now, !now.playback.playing)
  }, [line, isOnTop])

  useEffect(
    () => () => {
      if (currentView() !== latest.current) return
      endStudy()
      bindView(null)
    },
    [],
  )
}

const NO_FLOW: Flow = { id: '', name: '还没有学习流', steps: [] }

function useShownFlow(): Flow {
  const isScene = useScene()
  const state = useFlows(flows => flows.state)
  const repeatCount = useSettings(({ s }) => s.repeatCount)
  return useMemo(
    () => (isScene ? phoneFlow(repeatCount) : (activeFlow(state) ?? NO_FLOW)),
    [isScene, state, repeatCount],
  )
}

function useFlowView(): FlowView {
  const isScene = useScene()
  const flow = useShownFlow()
  const { on, step } = useStudy(state => state.flow)
  const read = useStudy(state => state.read)
  const compared = useStudy(state => state.shadow?.pass ?? 0)
  const pass = usePlayerRun(run => run.pass)
  return useMemo(() => {
    const { steps, name } = flow
    const total = steps.length
    const current = Math.max(0, Math.min(step, total - 1))
    const progress = { pass, read, compared }
    const labels = steps.map((one, i) => {
      const isNow = i === current
      if (isScene) return stepLabel(one, isNow ? pass : undefined)
      return liveStepLabel(one, isNow ? progress : undefined)
    })
    const running = on ? runningStep() : null
    const badge = `${current + 1}/${total}`
    const label = labels[current] ?? ''
    return {
      ...{ on, current, badge, name, live: !isScene },
      steps: labels.map((text, i) => ({
        label: text,
        now: i === current,
        parts: partsOf(text),
      })),
      a11y: `${name}第 ${current + 1} 步，共 ${total} 步：${label}`,
      summary: isScene ? sceneSummary(flow) : steps.map(one => liveStepLabel(one)),
      subs: running && 'subs' in running ? running.subs : null,
    }
  }, [isScene, flow, on, step, read, compared, pass])
}

function useFlowChoices(): StudyModes['flows'] {
  const isScene = useScene()
  const { flows } = useFlows(({ state }) => state)
  const shown = useShownFlow()
  return useMemo(
    () =>
      isScene
        ? []
        : flows.map(flow => ({
            id: flow.id,
            name: flow.name,
            summary: flowSummary(flow),
            active: flow.id === shown.id,
          })),
    [isScene, flows, shown],
  )
}

function partsOf(label: string): FlowView['steps'][number]['parts'] {
  // In the user's language before it is cut, for only whole texts can be looked up.
  const shown = t(label)
  const found = /^(\D*)(\d+\/\d+)(\D*)$/.exec(shown)
  if (!found) return [{ text: shown }]
  return [{ text: found[1]! }, { text: found[2]!, mono: true }, { text: found[3]! }]
}

const dictationOf = (drill: Drill, { groups }: TypingTarget): StudyModes['dictation'] =>
  drill.state === 'live'
    ? blindOf(drill.session, drill.peek, drill.replays)
    : ({
        kind: 'answer',
        groups,
        passed: drill.state === 'passed',
        kanji: drill.kanji,
      } satisfies DictationAnswer)

function practiceLabelOf(practice: TypedLineView | null): string {
  if (!practice) return '练习'
  if (practice.passed) return '练习：这一句打对了'
  const { label, pos } = practice
  const next = label?.text && label.tone !== 'ok' ? `，下一个按 ${label.text}` : ''
  return `练习：照着读音打假名，已打 ${pos} 个${next}`
}

function dictationLabelOf(dictation: StudyModes['dictation']): string {
  if (!dictation) return '听写'
  if (dictation.kind === 'answer') {
    return dictation.passed ? '听写：这一句打对了' : '听写：这一句的答案'
  }
  const { typed, pending } = dictation
  return `打出听到的读音：已打${typed || '（还没打）'}${pending && `，正在打 ${pending}`}`
}

function shadowOf(view: PlayerView): ShadowModeView {
  const { shadow } = study()
  const round = shadow?.key === roundKeyOf(view) ? shadow : null
  const running = runningStep()
  const step = running?.kind === 'shadow' ? running : null
  const phase = round?.phase ?? 'original'
  const times = step?.times ?? null
  const pass = Math.min((round?.pass ?? 0) + 1, times ?? Number.POSITIVE_INFINITY)
  const originalMs = playedMs(view)
  const rows = takeRows(round?.takes ?? [], originalMs, round?.today ?? 0)
  return {
    ...{ phase, originalMs, rows },
    waveText: view.cue ? view.cue.text || String(view.cue.index) : '',
    playing: round?.playing ?? null,
    scaleMs: barScale(originalMs, ...rows.map(({ ms }) => ms)),
    subs: step?.subs ?? 'both',
    a11y: [
      `跟读：${PHASE_LABEL[phase]}`,
      SHADOW_HINT[phase],
      ...(times !== null && times > 1 ? [`第 ${pass} 遍`, `共 ${times} 遍`] : []),
      ...(rows.length > 0 ? [`留着 ${rows.length} 遍`] : []),
    ].join('；'),
    mic: () => shadowMic(view),
    cancel: () => cancelShadow(view),
    playTake: key => playShadowTake(view, key),
    original: () => playShadowOriginal(view),
  }
}

function actionsOf(view: PlayerView | null, mode: DrillMode | null) {
  const withView = (act: (view: PlayerView) => void) => () => {
    if (view) act(view)
  }
  const inDrill = (act: (view: PlayerView, mode: DrillMode) => void) => () => {
    if (view && mode) act(view, mode)
  }
  return {
    start: withView(startFlow),
    restart: withView(restartFlowCue),
    skip: withView(skipFlowStep),
    pickFlow: (id: string) => switchFlow(view, id),
    type: (keys: string) => inDrill((line, drill) => typeKeys(line, drill, keys))(),
    typeText: (text: string, fromNow?: boolean) =>
      inDrill((line, drill) => typeKanaText(line, drill, text, fromNow))(),
    erase: inDrill(eraseKey),
    hint: inDrill(hintDrill),
    skipUnit: inDrill(skipUnit),
    peek: inDrill(peekNext),
    reveal: inDrill(answerOrContinue),
    replay: inDrill(replayDrill),
  } satisfies Partial<StudyModes>
}
