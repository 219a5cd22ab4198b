import type { TypingChar, TypingGroup } from '@/study/typing/target'
import type { KeyLabel } from '@/study/typing/typed-line-view'

// How the words of a line look while they are typed.

export type WordsState = {
  /** The unit being typed. */
  pos: number
  /** Its keys are wrong. */
  error: boolean
  /** The whole line is typed. */
  passed: boolean
  label?: KeyLabel | null
  /** Shows the line to be read, not typed. */
  reveal: boolean
}

/** Characters that look alike. What has a caret or a label is one character. */
export type Piece = {
  text: string
  state: 'done' | 'now' | 'pending' | 'skip' | 'bad'
  caret: boolean
  label: KeyLabel | null
}

/** The word that a unit is in; -1 after the last. */
export const groupAt = (groups: readonly TypingGroup[], pos: number): number =>
  groups.findIndex(group => group.chars.some(char => char.typable && char.unit === pos))

const ARABIC_LETTER = String.raw`[\u0620-\u064a\u066e-\u06d3]`
/** All letters but these are written together with the next one. */
const JOINS_NEXT = new RegExp(String.raw`(?![اأإآٱءؤدذرزژوة])${ARABIC_LETTER}\p{M}*$`, 'u')
const JOINS_LAST = new RegExp(`^${ARABIC_LETTER}`)
const JOINER = '\u200d'

/** Longer words may have to go on in the next row, for which their letters stand apart. */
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
    // Drawn apart, they keep the forms that they have in the word.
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
