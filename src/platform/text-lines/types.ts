import type { TextProps } from 'react-native'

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

/** A paragraph of at least one line. It takes no horizontal padding: put that around it. */
export type LinesTextProps = Omit<TextProps, 'onTextLayout'> & {
  /** Room before the first character of the first line, design pixels. */
  indent?: number
  /**
   * Called after each layout whose lines differ from those last reported, and anew after a
   * change of `numberOfLines` or `ellipsizeMode`.
   */
  onLines?: (lines: LaidOutLine[]) => void
}
