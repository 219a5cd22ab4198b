import type { StudyCue } from '@/analysis/item-study'
import { hasKanji, isKatakanaOnly } from '@/analysis/tokens'
import { canUseNow } from '@/core/gate/gate'
import { langOfCue } from '@/core/lang/current'
import { practisable, type TypingBlock, type TypingTarget } from '@/study/typing/target'
import { isTypingLoaded, typingTarget } from '@/study/typing/typing-target'

const targets = new WeakMap<StudyCue, TypingTarget>()

/** What is to be typed of a line. */
export function targetOf(cue: StudyCue): TypingTarget {
  const known = targets.get(cue)
  if (known) return known
  const { blocks } = cue.analysis
  const lang = langOfCue(cue)
  const target = typingTarget(lang, blocks.length > 0 ? blocks : plainBlocks(cue.text))
  if (isTypingLoaded(lang)) targets.set(cue, target)
  return target
}

/** The words of a line that isn't analysed, as its blanks part them. */
const plainBlocks = (text: string): TypingBlock[] =>
  text
    .split(/\s+/)
    .filter(Boolean)
    .map(top => ({ kind: isKatakanaOnly(top) ? 'katakana' : 'kana', top, bottom: null }))

/** Kanji have nothing to type until their readings have come. */
const isUnread = ({ text, analysis }: StudyCue) =>
  analysis.blocks.length === 0 && hasKanji(text) && canUseNow()

export const canType = (cue: StudyCue): boolean => practisable(targetOf(cue)) || isUnread(cue)
