import { type Token, textOf } from '../../tokens'

/** The tokens of a line, with their offsets in its text. */
export type TokenLayout = {
  tokens: readonly Token[]
  /** Where each token begins in the text. */
  starts: readonly number[]
  text: string
}

export type Span = { start: number; end: number }

export const overlaps = (a: Span, b: Span) => a.start < b.end && b.start < a.end

export const isBlank = (token: Token | undefined) =>
  !token || token.posDetail.startsWith('記号-空白') || token.surface.trim() === ''

export const isSymbol = ({ posDetail }: Token) =>
  posDetail.startsWith('記号') || posDetail.startsWith('補助記号')

const isParenthesised = ({ surface }: Token) => /^[（(][^）)]*[）)]$/.test(surface)

/** Returns where the tokens begin, or null if the text has more than spaces between them. */
function startsIn(text: string, tokens: readonly Token[]): number[] | null {
  const starts: number[] = []
  let cursor = 0
  for (const { surface } of tokens) {
    const start = text.indexOf(surface, cursor)
    if (start < 0 || (start > cursor && text.slice(cursor, start).trim() !== '')) return null
    starts.push(start)
    cursor = start + surface.length
  }
  return starts
}

/** Finds the tokens in the text. If they don't fit, their own text replaces it. */
export function layOut(tokens: readonly Token[], text: string): TokenLayout {
  if (tokens.length === 0) return { tokens, starts: [], text }
  const found = text === '' ? null : startsIn(text, tokens)
  if (found) return { tokens, starts: found, text }
  let length = 0
  const starts = tokens.map(({ surface }) => {
    length += surface.length
    return length - surface.length
  })
  return { tokens, starts, text: textOf(tokens) }
}

export const endOf = ({ starts, tokens }: TokenLayout, index: number) =>
  starts[index]! + tokens[index]!.surface.length

export const spanOf = (layout: TokenLayout, index: number): Span => ({
  start: layout.starts[index]!,
  end: endOf(layout, index),
})

/** Returns the index of the token at an offset, or -1. */
export function tokenIndexAt(layout: TokenLayout, offset: number): number {
  const index = layout.starts.findLastIndex(start => start <= offset)
  return index >= 0 && offset < endOf(layout, index) ? index : -1
}

/** Returns the nearest token from `index` on that isn't blank or in brackets. */
export function neighbour({ tokens }: TokenLayout, index: number, step: 1 | -1): Token | undefined {
  for (let i = index; ; i += step) {
    const token = tokens[i]
    if (!token || !(isBlank(token) || isParenthesised(token))) return token
  }
}

/** Returns all matches that aren't empty. */
export function spansOf(pattern: RegExp, text: string): Span[] {
  const spans: Span[] = []
  pattern.lastIndex = 0
  for (let match = pattern.exec(text); match; match = pattern.exec(text)) {
    const end = match.index + match[0].length
    if (match[0]) spans.push({ start: match.index, end })
    else pattern.lastIndex = end + 1
  }
  return spans
}
