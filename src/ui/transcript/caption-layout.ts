import type { WordBlock } from '@/analysis/blocks'
import { isRightToLeft } from '@/core/lang/right-to-left'

export type CaptionLayout = {
  /** How far apart words stand: Japanese ones a little, others as their script has it. */
  gap: 'ja' | 'space' | 'tight'
  rtl: boolean
}

export const isSpaceBlock = (text: string): boolean => /^\s+$/.test(text)

/** Marks that are drawn alone, as they stand in Arabic: brackets the other way round. */
export const marksOf = (text: string, rtl: boolean): string =>
  rtl && !/[\p{L}\p{N}]/u.test(text) ? `\u200f${text}` : text

/** How the words of a line are set when each is drawn on its own. */
export function captionLayout(
  blocks: readonly (Pick<WordBlock, 'top'> & { bottom?: string | null })[],
): CaptionLayout {
  const text = blocks.map(({ top }) => top).join('')
  const isJapanese =
    blocks.some(({ bottom }) => typeof bottom === 'string') || /[\u3040-\u30ff]/.test(text)
  const hasSpaces = blocks.some(({ top }) => isSpaceBlock(top))
  return {
    gap: isJapanese ? 'ja' : hasSpaces ? 'space' : 'tight',
    rtl: isRightToLeft(text),
  }
}
