import { commonPrefixLength, type Token } from '../../tokens'
import type { CompiledGuard } from './compile'
import { neighbour, type Span, type TokenLayout, tokenIndexAt } from './layout'

const hasAnyTag = (token: Token | undefined, tags: readonly string[]) =>
  !!token && tags.some(tag => token.posDetail.startsWith(tag))

const hasLemma = (token: Token | undefined, pattern: RegExp) => !!token && pattern.test(token.lemma)

function previousToken(layout: TokenLayout, index: number, isAtStart: boolean) {
  return isAtStart ? neighbour(layout, index - 1, -1) : layout.tokens[index]
}

function nextToken(layout: TokenLayout, end: number) {
  const index = tokenIndexAt(layout, end)
  if (index < 0) return undefined
  return layout.starts[index] === end ? neighbour(layout, index, 1) : layout.tokens[index]
}

/** Whether the tokens at a match are as the rule requires. */
export function passesGuard(guard: CompiledGuard | null, layout: TokenLayout, match: Span) {
  if (!guard) return true
  const index = tokenIndexAt(layout, match.start)
  const token = layout.tokens[index]
  if (!token) return false
  const offset = match.start - layout.starts[index]!

  if (guard.xpos && !hasAnyTag(token, guard.xpos)) return false
  if (guard.xposNot && hasAnyTag(token, guard.xposNot)) return false
  if (guard.xposHas && !guard.xposHas.some(part => token.posDetail.includes(part))) return false
  if (guard.conj && !guard.conj.some(form => token.conj?.startsWith(form))) return false
  if (guard.tokenStart && offset > 0) return false
  if (guard.tokenText && !guard.tokenText.includes(token.surface)) return false
  if (guard.lemmaRe && !guard.lemmaRe.test(token.lemma)) return false
  if (guard.outsideStem && offset > 0 && offset < commonPrefixLength(token.surface, token.lemma))
    return false

  const { prevXpos, prevXposNot, prevConj, prevLemmaNot } = guard
  if (prevXpos || prevXposNot || prevConj || prevLemmaNot) {
    const previous = previousToken(layout, index, offset === 0)
    if (prevXpos && !hasAnyTag(previous, prevXpos)) return false
    if (prevXposNot && hasAnyTag(previous, prevXposNot)) return false
    if (prevConj && !prevConj.some(form => previous?.conj?.startsWith(form))) return false
    if (prevLemmaNot && hasLemma(previous, prevLemmaNot)) return false
  }

  if (guard.textNot?.test(layout.text)) return false

  const { nextXpos, nextLemmaNot } = guard
  if (nextXpos || nextLemmaNot) {
    const next = nextToken(layout, match.end)
    if (nextXpos && !hasAnyTag(next, nextXpos)) return false
    if (nextLemmaNot && hasLemma(next, nextLemmaNot)) return false
  }
  return true
}
