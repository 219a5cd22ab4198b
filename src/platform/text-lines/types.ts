import type { TextProps } from 'react-native'

/** One line of a text as it was laid out. */
export type LaidOutLine = {
  /** Every character on the line, word joiners included. */
  text: string
  /** Left edge of the line's first character, from the left edge of the text view. */
  x: number
}

export type LinesTextProps = Omit<TextProps, 'onTextLayout'> & {
  /** Called after each layout whose lines differ from those last reported. */
  onLines?: (lines: LaidOutLine[]) => void
}
