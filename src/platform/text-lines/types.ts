import type { TextStyle } from 'react-native'

/** One line of a text as it was laid out. */
export type LaidOutLine = {
  /**
   * Every character drawn on the line: word joiners, the spaces and the newline at its end
   * included, but not what a "…" stands for.
   */
  text: string
  /** Left edge of the line, from the left edge of the text view. */
  x: number
}

/** How letters are set. */
export type TextLook = Pick<
  TextStyle,
  | 'color'
  | 'fontFamily'
  | 'fontSize'
  | 'fontWeight'
  | 'letterSpacing'
  | 'lineHeight'
  | 'marginVertical'
  | 'paddingVertical'
  | 'textAlign'
  | 'top'
>

/** A stretch of text, with what sets it apart from the rest. */
export type TextPart = { text: string; look?: TextLook }

/** A paragraph of at least one line. */
export type LinesTextProps = {
  parts: readonly TextPart[]
  look: TextLook
  /** What texts of one look may differ in. It takes no horizontal padding: put that around it. */
  style?: Pick<TextStyle, 'alignSelf' | 'height' | 'marginLeft' | 'pointerEvents' | 'width'>
  numberOfLines?: number
  /** How a text with too many lines ends: with "…", unless it is clipped. */
  ellipsizeMode?: 'tail' | 'clip'
  /** Room before the first character of the first line, design pixels. */
  indent?: number
  /**
   * Called after each layout whose lines differ from those last reported, and anew after a
   * change of `numberOfLines` or `ellipsizeMode`.
   */
  onLines?: (lines: LaidOutLine[]) => void
  /** Long words may break with a hyphen, by the rules of the interface language. */
  hyphenates?: boolean
  testID?: string
  accessibilityLabel?: string
  /** Its level, for a text that heads others. */
  heading?: 1 | 2
}
