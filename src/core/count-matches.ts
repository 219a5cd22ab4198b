/** Returns how often a pattern occurs in a text. The pattern needs the `g` flag. */
export const countMatches = (text: string, pattern: RegExp): number =>
  text.match(pattern)?.length ?? 0
