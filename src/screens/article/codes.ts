import type { ScreenCode } from '@/nav/codes'

export type ArticleOverlay =
  'explain' | 'menu' | 'more' | 'appearance' | 'lookup' | 'picker' | 'speed'

const OVERLAY_CODE: Readonly<Record<ArticleOverlay, ScreenCode>> = {
  explain: 'H53b',
  menu: 'H53c',
  more: 'H53d',
  appearance: 'H18b',
  lookup: 'H07',
  picker: 'H36',
  speed: 'H37',
}

/** Codes of the player's overlays that articles use as well. */
export const HOSTED_CODES: readonly ScreenCode[] = ['H07', 'H36', 'H37']

/** Overlays that a URL can open. The others need state that only the page has. */
const URL_OVERLAYS: readonly ArticleOverlay[] = ['explain', 'menu', 'more', 'appearance']

type PageState = { summaryOnly: boolean; overlay: ArticleOverlay | null }

export function screenOf({ summaryOnly, overlay }: PageState): ScreenCode {
  if (summaryOnly) return 'H58'
  return overlay ? OVERLAY_CODE[overlay] : 'H53'
}

/** Returns the overlay that a screen code stands for. */
export const overlayOfCode = (code: ScreenCode | null): ArticleOverlay | null =>
  URL_OVERLAYS.find(overlay => OVERLAY_CODE[overlay] === code) ?? null

/** Returns the overlay named in the URL. */
export const overlayOfParam = (param: unknown): ArticleOverlay | null =>
  URL_OVERLAYS.find(overlay => overlay === param) ?? null
