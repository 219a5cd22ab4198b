import type { TypingChar, TypingGroup } from '@/study/typing/target'
import type { KeyLabel } from '@/study/typing/typed-line-view'

// Splits the words of a line into pieces that are styled by what has been typed.

export type WordsState = {
  /** Index of the unit being typed. */
  pos: number
  /** Whether the current unit was typed wrong. */
  error: boolean
  /** Whether the whole line has been typed. */
  passed: boolean
  label?: KeyLabel | null
  /** Shows the line as an answer to read, without marking what was typed. */
  reveal: boolean
}

/** A run of characters in the same style. One with a caret or a label is a single character. */
export type Piece = {
  text: string
  state: 'done' | 'now' | 'pending' | 'skip' | 'bad'
  caret: boolean
  label: KeyLabel | null
}

/** Returns the index of the word that contains a unit, or -1 after the last. */
export const groupAt = (groups: readonly TypingGroup[], pos: number): number =>
  groups.findIndex(group => group.chars.some(char => char.typable && char.unit === pos))

const ARABIC_LETTER = String.raw`[\u0620-\u064a\u066e-\u06d3]`
/** Arabic letters join the next one, except for these. */
const JOINS_NEXT = new RegExp(String.raw`(?![اأإآٱءؤدذرزژوة])${ARABIC_LETTER}\p{M}*$`, 'u')
const JOINS_LAST = new RegExp(`^${ARABIC_LETTER}`)
const JOINER = '\u200d'

/** Longer words are split into letters, so that they can wrap. */
const MAX_IN_ONE = 14

export function piecesOf({ chars }: TypingGroup, words: WordsState): Piece[] {
  const { pos, passed, label, reveal } = words
  const pieces: Piece[] = []
  const isLong = chars.length > MAX_IN_ONE
  for (const [i, char] of chars.entries()) {
    const isStart = char.typable && char.unit !== chars[i - 1]?.unit
    const piece: Piece = {
      text: char.ch,
      state: stateOf(char, words),
      caret: isStart && char.unit === pos && !reveal && !passed,
      label: (isStart && !reveal && label?.unit === char.unit && label) || null,
    }
    const last = pieces.at(-1)
    const isAlike = !isLong && last?.state === piece.state && ![last, piece].some(isMarked)
    if (isAlike) {
      last.text += char.ch
      continue
    }
    // Zero-width joiners keep the letters' joined forms although they are rendered separately.
    if (last && JOINS_NEXT.test(last.text) && JOINS_LAST.test(piece.text)) {
      last.text += JOINER
      piece.text = JOINER + piece.text
    }
    pieces.push(piece)
  }
  return pieces
}

const isMarked = ({ caret, label }: Piece) => caret || label !== null

function stateOf({ typable, unit }: TypingChar, words: WordsState): Piece['state'] {
  const { pos, error, passed, reveal } = words
  if (reveal) return 'now'
  if (!typable) return 'skip'
  if (unit !== pos) return unit < pos ? 'done' : 'pending'
  if (error) return 'bad'
  return passed ? 'done' : 'now'
}
