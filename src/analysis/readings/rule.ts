import type { Token } from '../tokens'

/**
 * A step that looks at one token after another. `change` gives what is new in a token, or null;
 * it sees the neighbours as they were before this step.
 */
export const changeEach =
  (change: (token: Token, i: number, tokens: readonly Token[]) => Partial<Token> | null) =>
  (tokens: Token[]): Token[] => {
    let changed: Token[] | null = null
    tokens.forEach((token, i) => {
      const news = change(token, i, tokens)
      if (!news) return
      changed ??= [...tokens]
      changed[i] = { ...token, ...news }
    })
    return changed ?? tokens
  }

/** The tokens with new readings by their place. */
export function withReadings(tokens: Token[], readings: ReadonlyMap<number, string>): Token[] {
  const change = changeEach((token, i) => {
    const reading = readings.get(i)
    return reading === undefined || reading === token.reading ? null : { reading }
  })
  return readings.size > 0 ? change(tokens) : tokens
}
