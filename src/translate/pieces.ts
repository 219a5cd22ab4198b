import { cutText } from '@/core/cut-text'
import type { NativeLang } from '@/core/lang/packs'

/** The longest text that is sent to be translated in one piece. */
export const MAX_LENGTH = 400

/** A line in parts that the translator takes, each a few whole sentences if that can be. */
export function piecesOf(line: string): string[] {
  const pieces: string[] = []
  let rest = line
  while (rest.length > MAX_LENGTH) {
    const end = /^.*[。！？.!?]/s.exec(rest.slice(0, MAX_LENGTH))?.[0]
    const piece = end && end.length > 1 ? end : cutText(rest, MAX_LENGTH)
    pieces.push(piece)
    rest = rest.slice(piece.length)
  }
  return rest ? [...pieces, rest] : pieces
}

/** The parts of a line, translated, in one again. */
export const joinPieces = (pieces: readonly string[], lang: NativeLang): string =>
  pieces.join(/^(zh|ja|th)/.test(lang) ? '' : ' ')
