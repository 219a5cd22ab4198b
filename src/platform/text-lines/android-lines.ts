import type { LaidOutLine, LinesTextProps } from './types'

export const WORD_JOINER = '\u2060'

/** `indent` is made of these on the phone. */
export const INDENT_CHARS = WORD_JOINER + WORD_JOINER

/**
 * Android reports its own layout: with `ellipsizeMode` "clip" also the lines that are not drawn,
 * after a last newline an empty line, and in place of the characters that a "…" stands for that
 * sign, filled up with U+FEFF to their number. A "…" in place of a single character can't be told
 * from one in the text and stays.
 */
export function fromAndroid(
  lines: readonly LaidOutLine[],
  { numberOfLines, indent }: Pick<LinesTextProps, 'numberOfLines' | 'indent'>,
): LaidOutLine[] {
  const shown = lines.slice(0, numberOfLines || undefined)
  if (shown.length > 1 && shown[shown.length - 1]!.text === '') shown.pop()
  return shown.map(({ text, x }, index) => ({
    text: text.slice(indent && index === 0 ? INDENT_CHARS.length : 0).replace(/…\uFEFF+$/, ''),
    x,
  }))
}
