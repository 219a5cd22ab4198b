import type { WordBlock } from '@/analysis/blocks'
import { isRightToLeft } from '@/core/lang/right-to-left'

export type CaptionLayout = {
  /** Space between words: a little in Japanese, a space or almost nothing in other scripts. */
  gap: 'ja' | 'space' | 'tight'
  rtl: boolean
}

export const isSpaceBlock = (text: string): boolean => /^\s+$/.test(text)

/** Adds a right-to-left mark to separate punctuation, so that brackets are mirrored in Arabic. */
export const withBidiMark = (text: string, rtl: boolean): string =>
  rtl && !/[\p{L}\p{N}]/u.test(text) ? `\u200f${text}` : text

/** Returns how to lay out the words of a line when each is rendered separately. */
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
