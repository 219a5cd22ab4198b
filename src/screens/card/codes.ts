import type { ScreenCode } from '@/nav/codes'
import type { ShareCardFace } from './types'

// `other` tells the second design of a page, which no user gets to see.

type CardState = { origin: ShareCardFace['origin'] | null; other: boolean }

export function cardCodeOf({ origin, other }: CardState): ScreenCode {
  if (origin !== null && origin !== 'line') return 'H47'
  return other ? 'H45' : 'H44'
}

export function writeCodeOf({ edit, other }: { edit: boolean; other: boolean }): ScreenCode {
  if (!edit) return 'H46'
  return other ? 'H46c' : 'H46b'
}
