import { clamp } from '@/core/clamp'

// Dragging along a progress bar.

export type SeekBar = {
  /** Where the bar is now, in the same units as the finger's `x`. */
  measure(): { left: number; width: number }
  durationMs(): number
  /** The position that lifting the finger would seek to, in ms; null once the drag is over. */
  onPreview(ms: number | null): void
  onSeek(ms: number): void
}

/** Returns how far into the length a position is, from 0 to 1. */
export const fractionOf = (ms: number, durationMs: number): number =>
  durationMs > 0 ? clamp(ms / durationMs, 0, 1) : 0

export function createSeekDrag({ measure, durationMs, onPreview, onSeek }: SeekBar) {
  let previewMs: number | null = null

  function follow(x: number) {
    const { left, width } = measure()
    previewMs = Math.round(fractionOf(x - left, width) * durationMs())
    onPreview(previewMs)
  }

  function stop() {
    const reachedMs = previewMs
    previewMs = null
    if (reachedMs !== null) onPreview(null)
    return reachedMs
  }

  return {
    start(x: number) {
      if (durationMs() > 0) follow(x)
    },
    move(x: number) {
      if (previewMs !== null) follow(x)
    },
    end() {
      const reachedMs = stop()
      if (reachedMs !== null) onSeek(reachedMs)
    },
    cancel() {
      stop()
    },
    dragging: () => previewMs !== null,
  }
}
