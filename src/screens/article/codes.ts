import type { ScreenCode } from '@/nav/codes'

/** What can lie over an article. */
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

/** The player's codes that articles show as well. */
export const HOSTED_CODES: readonly ScreenCode[] = ['H07', 'H36', 'H37']

/** The others need something that only the page knows. */
const AT_START: readonly ArticleOverlay[] = ['explain', 'menu', 'more', 'appearance']

type Shown = { summaryOnly: boolean; overlay: ArticleOverlay | null }

export function screenOf({ summaryOnly, overlay }: Shown): ScreenCode {
  if (summaryOnly) return 'H58'
  return overlay ? OVERLAY_CODE[overlay] : 'H53'
}

/** What a code of the article's own shows over it. */
export const overlayOfCode = (code: ScreenCode | null): ArticleOverlay | null =>
  AT_START.find(overlay => OVERLAY_CODE[overlay] === code) ?? null

/** The overlay that an address asks for. */
export const overlayOfParam = (param: unknown): ArticleOverlay | null =>
  AT_START.find(overlay => overlay === param) ?? null
