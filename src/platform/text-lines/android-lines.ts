import type { LaidOutLine, LinesTextProps } from './types'

type ReportedLine = LaidOutLine & { width: number }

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
  lines: readonly ReportedLine[],
  width: number,
  { numberOfLines, indent }: Pick<LinesTextProps, 'numberOfLines' | 'indent'>,
): LaidOutLine[] {
  const shown = joinBroken(lines, width).slice(0, numberOfLines || undefined)
  if (shown.length > 1 && shown[shown.length - 1]!.text === '') shown.pop()
  return shown.map(({ text, x }, index) => ({
    text: text.slice(indent && index === 0 ? INDENT_CHARS.length : 0).replace(/…\uFEFF+$/, ''),
    x,
  }))
}

/** Widths of lines add up to that of the whole this exactly, in design pixels. */
const ROUNDING = 0.5

/**
 * A text as wide as its letters is often reported as for a view one device pixel narrower, and so
 * with a line too many: https://github.com/facebook/react-native/issues/54552
 */
function joinBroken(lines: readonly ReportedLine[], viewWidth: number): ReportedLine[] {
  const joined: ReportedLine[] = []
  for (const line of lines) {
    const last = joined.at(-1)
    const width = (last?.width ?? 0) + line.width
    const isBroken = last && !last.text.endsWith('\n') && width <= viewWidth + ROUNDING
    if (isBroken) joined[joined.length - 1] = { text: last.text + line.text, x: 0, width }
    else joined.push(line)
  }
  return joined
}
