import { useEffect } from 'react'
import { etaLabel } from '@/core/labels'
import { schedule } from '@/core/state/frozen'
import type { DemoPrep } from '@/scenes/data/prep'
import { patchDemo, sel } from '@/scenes/demo'

// The demo world transcribes nothing; its items only get further by themselves.

const STEP = 4
const STEP_MS = 500
/** What the design has left of an item at 63 %. */
const DESIGNED = { minutes: 3, percent: 37 }

function patch(itemKey: string, change: Partial<DemoPrep>) {
  patchDemo(({ prep }) => {
    const row = prep.find(task => task.itemKey === itemKey)
    if (row) Object.assign(row, change)
  })
}

export const demoTranscription = {
  stop: (itemKey: string) => patch(itemKey, { state: 'queued', paused: true }),
  resume: (itemKey: string) => patch(itemKey, { state: 'running', paused: false }),

  advance(itemKey: string) {
    const task = sel.prep(itemKey)
    if (task?.step !== 'transcribe' || task.state === 'done' || task.state === 'failed') return
    if (task.progress >= 100) {
      patch(itemKey, { step: 'done', state: 'done', paused: false, etaLabel: undefined })
      return
    }
    const progress = Math.min(100, task.progress + STEP)
    const seconds = (60 * DESIGNED.minutes * (100 - progress)) / DESIGNED.percent
    patch(itemKey, { state: 'running', paused: false, progress, etaLabel: etaLabel(seconds) })
  },
}

/** Lets the transcription of an item go on; null for none. */
export function useDemoTranscription(itemKey: string | null, progress: number | null): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: each step is followed by another
  useEffect(() => {
    if (itemKey !== null) return schedule(() => demoTranscription.advance(itemKey), STEP_MS)
  }, [itemKey, progress])
}
