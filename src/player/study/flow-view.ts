import { useMemo } from 'react'
import {
  type Flow,
  type FlowStep,
  flowSummary,
  translatableFlowName,
} from '@/core/settings/flow-model'
import { activeFlow, useFlows } from '@/core/settings/flow-store'
import { t } from '@/core/ui-lang/ui-lang'
import { usePlayerRun } from '@/playback/core/player-run'
import { stepLabel } from './labels'
import { useStudy } from './state'
import type { FlowView, StudyModes } from './types'

// The study flow, in the form that the player shows.

const NO_FLOW: Flow = { id: '', name: '还没有学习流', steps: [] }

const useShownFlow = (): Flow => useFlows(({ state }) => activeFlow(state)) ?? NO_FLOW

/** Returns the current step of a running flow. */
export function useRunningStep(): FlowStep | null {
  const { steps } = useShownFlow()
  const { on, step } = useStudy(state => state.flow)
  return on ? (steps[step] ?? null) : null
}

export function useFlowView(): FlowView {
  const flow = useShownFlow()
  const { on, step } = useStudy(state => state.flow)
  const read = useStudy(state => state.read)
  const compared = useStudy(state => state.shadow?.pass ?? 0)
  const pass = usePlayerRun(run => run.pass)
  const running = useRunningStep()
  return useMemo(() => {
    const { steps } = flow
    const name = flow === NO_FLOW ? flow.name : translatableFlowName(flow.name)
    const total = steps.length
    const current = Math.max(0, Math.min(step, total - 1))
    const progress = { pass, read, compared }
    const labels = steps.map((one, i) => stepLabel(one, i === current ? progress : undefined))
    const badge = `${current + 1}/${total}`
    const label = labels[current] ?? ''
    return {
      on,
      current,
      badge,
      name,
      steps: labels.map((text, i) => ({
        label: text,
        now: i === current,
        parts: partsOf(text),
      })),
      a11y: `${name}第 ${current + 1} 步，共 ${total} 步：${label}`,
      summary: steps.map(one => stepLabel(one)),
      subs: running && 'subs' in running ? running.subs : null,
    }
  }, [flow, on, step, read, compared, pass, running])
}

export function useFlowChoices(): StudyModes['flows'] {
  const { flows } = useFlows(({ state }) => state)
  const shown = useShownFlow()
  return useMemo(
    () =>
      flows.map(flow => ({
        id: flow.id,
        name: translatableFlowName(flow.name),
        summary: flowSummary(flow),
        active: flow.id === shown.id,
      })),
    [flows, shown],
  )
}

function partsOf(label: string): FlowView['steps'][number]['parts'] {
  // Translated before it is split, because translations are looked up by the whole text.
  const shown = t(label)
  const found = /^(\D*)(\d+\/\d+)(\D*)$/.exec(shown)
  if (!found) return [{ text: shown }]
  return [{ text: found[1]! }, { text: found[2]!, mono: true }, { text: found[3]! }]
}
