import { directTarget, practiceTarget, type TypingBlock, type TypingTarget } from './target'

/** What is to be typed of a line in a study language. */
export const typingTarget = (lang: string, blocks: readonly TypingBlock[]): TypingTarget =>
  lang === 'ja' ? practiceTarget(blocks) : directTarget(blocks)
