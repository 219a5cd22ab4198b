import type { Lexicon, Token } from '../tokens'

/**
 * Makes a correction that looks at one token after another. `change` returns the fields that
 * change, or null. It sees the neighbours as they were before this correction.
 */
export const changeEach =
  (
    change: (
      token: Token,
      i: number,
      tokens: readonly Token[],
      lexicon: Lexicon,
    ) => Partial<Token> | null,
  ) =>
  (tokens: Token[], lexicon: Lexicon): Token[] => {
    let changed: Token[] | null = null
    tokens.forEach((token, i) => {
      const changes = change(token, i, tokens, lexicon)
      if (!changes) return
      changed ??= [...tokens]
      changed[i] = { ...token, ...changes }
    })
    return changed ?? tokens
  }

/** Returns the tokens with new readings, which are given by index. */
export function withReadings(tokens: Token[], readings: ReadonlyMap<number, string>): Token[] {
  const changes = [...readings].filter(([i, reading]) => tokens[i]!.reading !== reading)
  if (changes.length === 0) return tokens
  const changed = [...tokens]
  for (const [i, reading] of changes) changed[i] = { ...tokens[i]!, reading }
  return changed
}
