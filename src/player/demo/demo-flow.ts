import type { FlowState } from '@/core/settings/flow-model'
import type { FlowView } from '../study/types'

export const DEMO_FLOWS: FlowState = {
  flows: [
    {
      id: 'demo',
      name: '学习流',
      steps: [
        { kind: 'listen', plays: 3, subs: 'both' },
        { kind: 'listen', plays: 1, subs: 'jp' },
        { kind: 'practice' },
        { kind: 'dictation' },
      ],
    },
  ],
  activeId: 'demo',
}

const LISTEN_AGAIN = '遮中文再听'

/** Labels the first steps as the mock-ups do, which differ from the app. */
export const withDesignedSteps = (flow: FlowView): FlowView => ({
  ...flow,
  summary: ['先听', LISTEN_AGAIN, ...flow.summary.slice(2)],
  steps: flow.steps.map((step, index) =>
    index === 1 ? { ...step, label: LISTEN_AGAIN, parts: [{ text: LISTEN_AGAIN }] } : step,
  ),
})
