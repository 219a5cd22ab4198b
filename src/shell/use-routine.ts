import { useEffect } from 'react'

/**
 * Something that goes on beside the screens. `start` returns the way to stop it. The app goes on
 * without a routine that can't start.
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

/** Runs `work` once the start of the app has left it time. Returns the way to call it off. */
export function soon(work: () => void): () => void {
  const timer = setTimeout(work)
  return () => clearTimeout(timer)
}
