import { toHiragana } from '@/analysis/tokens'
import { DOUBLED, romajiTable } from './romaji'

// How to type each kana on a Latin keyboard, and on the phone's 12-key flick keyboard.

const SPELLINGS = new Map<string, string[]>([
  ['ー', ['-']],
  ['ん', ['n']],
])
for (const [spelling, kana] of romajiTable) {
  SPELLINGS.set(kana, [...(SPELLINGS.get(kana) ?? []), spelling])
}

/** Returns all spellings of a unit, the most usual first. */
export function romajiSpellings(text: string): string[] {
  const kana = toHiragana(text)
  const [first = '', ...others] = kana
  const whole = SPELLINGS.get(kana) ?? []
  if (others.length === 0) return whole
  const rest = usualRomaji(others.join(''))
  const parts = rest === null ? [] : (SPELLINGS.get(first) ?? []).map(keys => keys + rest)
  return [...whole, ...parts]
}

/** Returns the usual spelling, or null if one of the kana has none. */
export const usualRomaji = (text: string): string | null => romajiSpellings(text)[0] ?? null

/** Returns the keys for a unit of a Japanese line. */
export function answerKeys(units: readonly string[], i: number): string | null {
  const unit = units[i]
  return unit === undefined ? null : (doublings(units, i)[0]?.[0] ?? usualRomaji(unit))
}

/** Returns the letters that produce a small っ together with the next kana. */
export function doublings(units: readonly string[], i: number): string[] {
  const [unit, next] = [units[i], units[i + 1]]
  if (!unit || !next || toHiragana(unit) !== 'っ' || !DOUBLED.test(usualRomaji(next) ?? ''))
    return []
  return romajiSpellings(next).flatMap(([first, second]) =>
    first === 'c' && second === 'h' ? ['cc', 'tch'] : [`${first}${first}`],
  )
}

/**
 * Rows of the flick keyboard. Tapping a key types its first kana; flicking left, up, right and down
 * types the others.
 */
const FLICK_ROWS =
  'あいうえお かきくけこ さしすせそ たちつてと なにぬねの はひふへほ まみむめも らりるれろ や_ゆ_よ わをんー'
const ARROWS = ['', '←', '↑', '→', '↓']

const FLICKS = new Map(
  FLICK_ROWS.split(' ').flatMap(row =>
    [...row].map((kana, i) => [kana, `${row[0]}${ARROWS[i]}`] as const),
  ),
)

const SMALL = 'ぁぃぅぇぉっゃゅょゎ'
const FULL_SIZE = 'あいうえおつやゆよわ'

function flickOf(kana: string): string | undefined {
  const plain = FLICKS.get(kana)
  if (plain) return plain
  const small = SMALL.indexOf(kana)
  if (small >= 0) return `${FLICKS.get(FULL_SIZE[small]!)} 小`
  // NFD splits off the voicing mark.
  const [base, voicingMark] = kana.normalize('NFD')
  const flick = voicingMark && FLICKS.get(base!)
  return flick && `${flick} ${voicingMark === '\u3099' ? '゛' : '゜'}`
}

/** Returns the gestures on the flick keyboard, or null if one of the kana has none. */
export function answerFlick(text: string): string | null {
  const flicks = [...toHiragana(text)].map(flickOf)
  return flicks.every(Boolean) ? flicks.join(' ') : null
}

const NOTES = new Map([
  ['づ', 'ず 才是 zu'],
  ['ず', 'づ 是 du'],
  ['ぢ', 'じ 才是 ji'],
  ['じ', 'ぢ 是 di'],
  ['を', 'お 才是 o'],
  ['お', 'を 是 wo'],
  ['っ', '双写下一个辅音'],
  ['ん', '后面是元音也只打一个 n'],
  ['ー', '减号键'],
  ['し', 'si 也认'],
  ['ち', 'ti 也认'],
  ['つ', 'tu 也认'],
  ['ふ', 'hu 也认'],
])

/** Returns a note on a common mistake with this kana. */
export const answerNote = (unit: string): string | null => NOTES.get(toHiragana(unit)) ?? null

/** An empty cell keeps the columns aligned. */
export type KanaCell = { kana: string; keys: string }

export type KanaPage = {
  id: 'basic' | 'voiced' | 'yoon' | 'special'
  title: string
  cols: number
  cells: readonly KanaCell[]
}

const cellsOf = (kana: readonly string[]): KanaCell[] =>
  kana.map(one => (one === '_' ? { kana: '', keys: '' } : { kana: one, keys: usualRomaji(one)! }))

const BASIC =
  'あいうえおかきくけこさしすせそたちつてとなにぬねのはひふへほまみむめもや_ゆ_よらりるれろわ___をん____'
const VOICED = 'がぎぐげござじずぜぞだぢづでどばびぶべぼぱぴぷぺぽ'
const GLIDES = [...'きしちにひみりぎじびぴ'].flatMap(kana =>
  [...'ゃゅょ'].map(glide => kana + glide),
)

export const KANA_PAGES: readonly KanaPage[] = [
  { id: 'basic', title: '清音', cols: 5, cells: cellsOf([...BASIC]) },
  { id: 'voiced', title: '浊音', cols: 5, cells: cellsOf([...VOICED]) },
  { id: 'yoon', title: '拗音', cols: 3, cells: cellsOf(GLIDES) },
  {
    id: 'special',
    title: '特殊',
    cols: 2,
    cells: [
      { kana: 'っ', keys: 'kk（双写）' },
      { kana: 'ん', keys: 'n / nn' },
      { kana: 'ー', keys: '-' },
      { kana: 'ぁぃぅぇぉ', keys: 'x + a…' },
      { kana: 'ゃゅょ', keys: 'xya…' },
      { kana: 'っ（单独）', keys: 'xtu' },
      ...cellsOf(['ふぁ', 'てぃ', 'でぃ', 'じぇ', 'うぃ', 'ゔ']),
    ],
  },
]

/** Finds a kana in the guide. */
export function locateKana(text: string): { page: KanaPage['id']; cell: number } | null {
  const kana = toHiragana(text)
  for (const { id, cells } of KANA_PAGES) {
    const cell = cells.findIndex(
      each =>
        each.kana === kana || (id === 'special' && kana.length === 1 && each.kana.includes(kana)),
    )
    if (cell >= 0) return { page: id, cell }
  }
  return null
}
