import type { ScreenGroup } from '../screen-registry'
import { built, keysFrom, numbered } from './shared'

const TOP = 'write book.lines book.words help'
const FRESH = numbered('fresh', 3)
const UNSAVE_SHEET = 'unsave.scrim unsave.cancel unsave.confirm'

const rows = (name: string, count: number, controls: readonly [string, string]) =>
  Array.from({ length: count }, (_, row) =>
    controls.map(control => `${name}.${row}.${control}`).join(' '),
  ).join(' ')

const BOOK_KEYS = {
  ...keysFrom(0, `${TOP} listen fresh.more cat.all cat.kansai cat.shukuyaku cat.zokugo`),
  ...keysFrom(10, rows('seen', 4, ['card', 'open'])),
}
const WORD_KEYS = {
  ...keysFrom(0, `${TOP} type.all type.word type.point sort`),
  ...keysFrom(8, rows('word', 12, ['open', 'unsave'])),
}

export const savedEntries: ScreenGroup = {
  H42: built(BOOK_KEYS, keysFrom(23, FRESH)),
  H42b: built(
    BOOK_KEYS,
    keysFrom(23, `menu.explain menu.unsave menu.card menu.copy menu.report ${FRESH}`),
    { 'menu.scrim': 32 },
  ),
  H42c: built(BOOK_KEYS, keysFrom(23, `${UNSAVE_SHEET} ${FRESH}`)),
  H43: built(WORD_KEYS),
  H43b: built(WORD_KEYS, keysFrom(37, UNSAVE_SHEET)),
}
