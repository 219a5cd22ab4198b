import { familyOf, weightOf } from '../text-lines/system-fonts'
import type { LetterWidths } from './types'

const canvas = globalThis.document?.createElement('canvas').getContext('2d')

export const letterWidths: LetterWidths = {
  of(text, font, size) {
    if (!canvas) return Array.from(text, () => size)
    canvas.font = `${weightOf(font)} ${size}px ${familyOf(font.fontFamily!)}`
    let before = ''
    let width = 0
    // Letters join and change beside each other, so each is measured with all the text before it.
    return Array.from(text, letter => {
      before += letter
      const start = width
      width = canvas.measureText(before).width
      return width - start
    })
  },
}
