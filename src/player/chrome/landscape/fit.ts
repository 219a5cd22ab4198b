import type { Box, Frame } from './skins/frame'

/** What the sentence measures at each step of the text size, as a share of the window's short side. */
export const LANDSCAPE_SIZES = [0.075, 0.09, 0.105, 0.12]

const MIN_BASE = 22
const LEAST = 16
const MAX_TRIES = 4

/** The size with which each line starts. */
export function baseSize({ width, height }: Frame, step: number, factor: number): number {
  const share = LANDSCAPE_SIZES[step]!
  return Math.round(Math.max(MIN_BASE, Math.min(width, height) * share * factor))
}

/** How often a line was set smaller, and to what size. */
export type Fit = { size: number; tries: number }

/** The next smaller size for a line that came out too high, or null when it is to stay as it is. */
export function nextFit({ size, tries }: Fit, height: number, box: Box): Fit | null {
  if (height <= box.height + 1 || tries >= MAX_TRIES || size <= LEAST) return null
  const factor = Math.min(0.95, Math.sqrt(box.height / height) * 0.96)
  const smaller = Math.max(LEAST, Math.floor(size * factor))
  return { size: smaller < size ? smaller : Math.max(LEAST, size - 2), tries: tries + 1 }
}
