import { clamp } from '@/core/clamp'
import { DURATION_MAX_MS } from './events'

/** Reports how long each screen was in the foreground, when the user leaves it. */
export function createScreenTimer(
  report: (code: string, ms: number) => void,
  now: () => number = Date.now,
) {
  let current = ''
  let startedAt = 0
  let isPaused = false

  function reportCurrent() {
    if (current === '' || isPaused) return
    report(current, clamp(Math.round(now() - startedAt), 0, DURATION_MAX_MS))
  }

  return {
    enter(code: string) {
      if (code === current) return
      reportCurrent()
      current = code
      startedAt = now()
      isPaused = false
    },
    pause() {
      reportCurrent()
      isPaused = true
    },
    resume() {
      if (!isPaused) return
      isPaused = false
      startedAt = now()
    },
  }
}
