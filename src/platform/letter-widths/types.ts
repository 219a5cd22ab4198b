import type { TextLook } from '../text-lines/types'

export type LetterWidths = {
  /**
   * How wide each code point of a text is drawn, for letters that only the system's fonts have.
   * What joins the one before, such as a vowel sign, is 0 wide.
   */
  of(text: string, font: Pick<TextLook, 'fontFamily' | 'fontWeight'>, size: number): number[]
}
