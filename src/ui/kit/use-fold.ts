import { type ComponentProps, useState } from 'react'
import type { TaText } from '@/design/text/TaText'

/**
 * For a text of which only the first lines are shown while it is folded. Whether it is longer than
 * these shows once it is laid out; until then it counts as long.
 */
export function useFold(text: string, lines: number, isExpanded: boolean) {
  const [isLong, setIsLong] = useState(true)
  const fold: Pick<ComponentProps<typeof TaText>, 'wrap' | 'onLines'> = {
    wrap: isExpanded ? 'wrap' : { clamp: lines },
    onLines(drawn) {
      const length = drawn.reduce((sum, line) => sum + line.text.length, 0)
      setIsLong(isExpanded ? drawn.length > lines : length < text.length)
    },
  }
  return { isLong, fold }
}
