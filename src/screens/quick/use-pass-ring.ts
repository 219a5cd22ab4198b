import { useEffect, useEffectEvent } from 'react'
import { schedule } from '@/core/state/frozen'
import { useQuickUi } from './quick-ui'

/** A point is shown for as long as hearing its line twice would take. Nothing sounds. */
export const PASSES = 2

const SHORTEST_MS = 1500
const LONGEST_MS = 4000
const WITHOUT_LINE_MS = 2000
const AUTO_FLIP_MS = 800

export const passMs = (lineMs: number | undefined): number =>
  lineMs === undefined ? WITHOUT_LINE_MS : Math.min(LONGEST_MS, Math.max(SHORTEST_MS, lineMs))

type Ring = {
  /** False while there is nothing to go round for. */
  isOn: boolean
  /** Another one begins the pass anew. */
  lineId: string
  lineMs?: number
  /** After the last pass, if the user wants that. */
  onFlip: () => void
}

export function usePassRing({ isOn, lineId, lineMs, onFlip }: Ring) {
  const { playing, pass, auto, setPlay } = useQuickUi()
  const ms = passMs(lineMs)
  const flip = useEffectEvent(onFlip)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another line has a time of its own
  useEffect(() => {
    if (!isOn || !playing) return
    return schedule(() => setPlay(pass < PASSES, PASSES), ms)
  }, [isOn, playing, pass, lineId, ms, setPlay])

  const isOver = !playing && pass === PASSES
  // biome-ignore lint/correctness/useExhaustiveDependencies: the same
  useEffect(() => {
    if (isOn && auto && isOver) return schedule(() => flip(), AUTO_FLIP_MS)
  }, [isOn, auto, isOver, lineId])

  return { total: PASSES, done: playing ? pass : pass - 1, current: pass }
}
