import type { ScreenCode } from '@/nav/codes'

export type Book = 'playlists' | 'lines' | 'words'
/** What lies over a book: the menu of a line, or the question before something is given up. */
export type Overlay = 'menu' | 'unsave' | null
export type BookState = { book: Book; overlay: Overlay }

const STATES: Partial<Record<ScreenCode, BookState>> = {
  H42: { book: 'lines', overlay: null },
  H42b: { book: 'lines', overlay: 'menu' },
  H42c: { book: 'lines', overlay: 'unsave' },
  H43: { book: 'words', overlay: null },
  H43b: { book: 'words', overlay: 'unsave' },
}

export const stateOf = (code: ScreenCode): BookState => STATES[code] ?? STATES.H42!

/** The playlists have no code of their own. */
export function codeOf({ book, overlay }: BookState): ScreenCode {
  if (book === 'words') return overlay === 'unsave' ? 'H43b' : 'H43'
  if (book === 'playlists' || overlay === null) return 'H42'
  return overlay === 'menu' ? 'H42b' : 'H42c'
}
