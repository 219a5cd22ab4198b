import type { ItemKey } from '@/core/db/keys'
import { setTranscribeJob } from './job-registry'
import type { Phase, RecognitionRequest } from './recognition'

const TICK_MS = 1000

/** So many seconds of audio the app's server recognises in one, and takes this long besides. */
const SERVICE_SPEED = 100
const OVERHEAD_SEC = 6
const USUAL_LENGTH_SEC = 1800
const MAX_ESTIMATE = 95

/** The row in the database gets it only in steps. */
const STEP = 5

/** How far the app's server should be after a time, until it tells. */
export function estimate(elapsedSec: number, durationSec: number | null) {
  const total = OVERHEAD_SEC + (durationSec || USUAL_LENGTH_SEC) / SERVICE_SPEED
  const elapsed = Math.max(0, elapsedSec)
  return {
    pct: Math.min(MAX_ESTIMATE, Math.floor((elapsed / total) * 100)),
    etaSec: Math.max(0, Math.ceil(total - elapsed)),
  }
}

type Followed = {
  durationSec: number | null
  /** Nothing is heard of it for a while. */
  isEstimated: boolean
  save(percent: number): void
}

export type Progress = Pick<RecognitionRequest, 'onRecognitionStart' | 'onProgress'> & {
  last(): { pct: number; phase?: Phase; beganAt: number | null }
  end(): void
}

/** Shows on the screens how far a transcription is, from when its turn comes until it ends. */
export function followProgress(itemKey: ItemKey, followed: Followed): Progress {
  const { durationSec, isEstimated, save } = followed
  let reported = isEstimated ? null : 0
  let saved = 0
  let phase: Phase | undefined
  let beganAt: number | null = null
  let pct = 0
  let ticker: ReturnType<typeof setInterval> | undefined
  let isOver = false

  function show() {
    if (beganAt === null) {
      setTranscribeJob(itemKey, { running: true, preparing: true, pct, etaSec: null })
      return
    }
    const elapsedSec = (Date.now() - beganAt) / 1000
    const now =
      reported === null ? estimate(elapsedSec, durationSec) : { pct: reported, etaSec: null }
    pct = Math.min(99, now.pct)
    setTranscribeJob(itemKey, { ...now, running: true, pct, elapsedSec, ...(phase && { phase }) })
  }

  show()
  return {
    onRecognitionStart() {
      if (isOver || beganAt !== null) return
      beganAt = Date.now()
      ticker = setInterval(show, TICK_MS)
      show()
    },
    onProgress(percent, nextPhase) {
      if (isOver) return
      if (nextPhase !== phase) saved = 0
      phase = nextPhase
      reported = percent
      show()
      if (percent - saved < STEP) return
      saved = percent
      save(percent)
    },
    last: () => ({ pct, phase, beganAt }),
    end() {
      isOver = true
      clearInterval(ticker)
    },
  }
}
