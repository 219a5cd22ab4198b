import { requireNativeModule } from 'expo'
import type { LetterWidths } from './types'

type Native = {
  /** One width for each UTF-16 unit. That of joined letters is all with the first of them. */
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
