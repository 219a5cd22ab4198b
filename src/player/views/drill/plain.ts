import type { Family } from '@/design/text/faces'
import type { TypoSpec, Weight } from '@/design/text/typo'

/** Text with the line height of its face. */
export const plain = (family: Family, size: number, weight: Weight = 400): TypoSpec => ({
  family,
  size,
  weight,
  lineHeight: 'normal',
})
