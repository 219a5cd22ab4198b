import { useEffect } from 'react'

/**
 * Runs a background routine while the component is mounted. `start` returns the function that stops
 * it. If it throws, the app continues without the routine.
 */
export function useRoutine(start: () => () => void): void {
  useEffect(() => {
    try {
      return start()
    } catch (error) {
      console.warn('[Tavolin] 有一项后台工作没开始：', error)
    }
  }, [start])
}

/** Runs `work` after the current task. Returns a function that cancels it. */
export function runSoon(work: () => void): () => void {
  const timer = setTimeout(work)
  return () => clearTimeout(timer)
}
