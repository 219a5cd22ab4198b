import type { LinkPreview } from '@/feeds/link/preview'
import type { ScreenCode } from '@/nav/codes'

/** Screen codes, one for each kind of thing that a link can lead to. */
export type ResultCode = 'H50a' | 'H50b' | 'H50c' | 'H50d' | 'H50e' | 'H50f' | 'H50g'
export type AddCode = 'H50' | 'H50h' | ResultCode

export const CODE_OF_KIND: Record<LinkPreview['kind'], ResultCode> = {
  podcast: 'H50a',
  youtube: 'H50b',
  site: 'H50c',
  noFeed: 'H50d',
  otherLang: 'H50e',
  already: 'H50f',
  broken: 'H50g',
}

export const isAddCode = (code: ScreenCode): code is AddCode =>
  code === 'H50' || code === 'H50h' || Object.values(CODE_OF_KIND).some(result => result === code)
