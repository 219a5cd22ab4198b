import { requireNativeModule } from 'expo'
import type { LetterWidths } from './types'

type Native = {
  /**
   * Returns one width for each UTF-16 unit. Joined letters have all their width in the first unit.
   */
  of(text: string, family: string, weight: number, size: number): number[]
}

const native = requireNativeModule<Native>('LetterWidths')

export const letterWidths: LetterWidths = {
  of(text, { fontFamily = '', fontWeight = 400 }, size) {
    const widths = native.of(text, fontFamily, Number(fontWeight), size)
    let at = 0
    return Array.from(text, letter => {
      const width = widths[at]!
      at += letter.length
      return width
    })
  },
}
