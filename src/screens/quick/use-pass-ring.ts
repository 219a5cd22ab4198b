import { useEffect, useEffectEvent } from 'react'
import { schedule } from '@/core/state/frozen'
import { useQuickUi } from './quick-ui'

/** Each point is shown for as long as playing its line twice would take. No sound is played. */
export const PASSES = 2

const SHORTEST_MS = 1500
const LONGEST_MS = 4000
const WITHOUT_LINE_MS = 2000
const AUTO_FLIP_MS = 800

export const passMs = (lineMs: number | undefined): number =>
  lineMs === undefined ? WITHOUT_LINE_MS : Math.min(LONGEST_MS, Math.max(SHORTEST_MS, lineMs))

type Ring = {
  /** False while there is no point to show. */
  isOn: boolean
  /** A new id restarts the pass. */
  lineId: string
  lineMs?: number
  /** Called after the last pass if the user has chosen to move on automatically. */
  onFlip: () => void
}

export function usePassRing({ isOn, lineId, lineMs, onFlip }: Ring) {
  const { playing, pass, auto, setPlay } = useQuickUi()
  const ms = passMs(lineMs)
  const flip = useEffectEvent(onFlip)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another line restarts the timer
  useEffect(() => {
    if (!isOn || !playing) return
    return schedule(() => setPlay(pass < PASSES, PASSES), ms)
  }, [isOn, playing, pass, lineId, ms, setPlay])

  const isOver = !playing && pass === PASSES
  // biome-ignore lint/correctness/useExhaustiveDependencies: another line restarts the timer
  useEffect(() => {
    if (isOn && auto && isOver) return schedule(() => flip(), AUTO_FLIP_MS)
  }, [isOn, auto, isOver, lineId])

  return { total: PASSES, done: playing ? pass : pass - 1, current: pass }
}
