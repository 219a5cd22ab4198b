import type { MatchResult, ReadKeys } from '../typing/lattice'

export type SpelledLetter = {
  spellings: readonly string[]
  /** May be left out. */
  isSoft: boolean
  endsWord: boolean
  /** How many letters and digits that aren't typed stand before it. */
  gap: number
}

/** Whether a text is a spelling, and whether a longer one begins with it. */
type Beginning = { isWhole: boolean; goesOn: boolean }

/** One way to read the keys. */
type Path = {
  /** The letter being typed. */
  at: number
  /** The keys typed of a longer spelling of it. */
  begun: string
  /** The keys typed for what stands before it and isn't asked for. */
  filled: number
  /** Which key began the letter. */
  start: number
  /** A longer spelling was given up, which happens only once for each letter. */
  isStruck: boolean
}

const VOWEL = /^[aeiouاى]$/
/** Costs nothing between letters. */
const FILLER = /^[aeiouhاى'0-9٠-٩۰-۹\p{M}]$/u
/** Costs nothing either where a letter may be left out. */
const SOFT_FILLER = /^[cpqy]$/
/** Numbers said in words are longer than written in digits. */
const GAP_KEYS = { atLeast: 40, each: 2 }

const DEAD: MatchResult = { status: 'dead', pos: 0, pending: '' }

/** Follows every way to read the keys of a line that is typed once its last letter is. */
export function arabicMatcher(letters: readonly SpelledLetter[]): ReadKeys {
  const end = letters.length
  const beginnings = letters.map(({ spellings }) => beginningsOf(spellings))

  return (typed, from = 0) => {
    if (from > 0 && from >= end) return { status: 'done', pos: end, pending: '' }
    let paths: Path[] = [{ at: from, begun: '', filled: 0, start: 0, isStruck: false }]
    for (const [i, key] of typed.entries()) {
      const next = new Map<string, Path>()
      for (const path of paths) follow(path, key, i, next)
      if (next.size === 0) return DEAD
      paths = [...next.values()]
      if (paths.some(({ at }) => at >= end)) return { status: 'done', pos: end, pending: '' }
    }
    const pos = Math.max(...paths.map(({ at }) => at))
    const start = Math.min(...paths.filter(({ at }) => at === pos).map(path => path.start))
    return { status: 'live', pos, pending: typed.slice(start).join('') }
  }

  function follow(path: Path, key: string, i: number, next: Paths): void {
    const { at, begun, start } = path
    if (begun === '') {
      begin(path, key, i, next)
      return
    }
    advance(path, key, i, next)
    const isSpelling = (keys: string) => beginnings[at]!.get(keys)
    if (!isSpelling(begun + key) && !isSpelling(begun)!.isWhole) {
      begin({ at, begun: '', filled: 0, start, isStruck: true }, key, i, next)
    }
  }

  /** Adds a key to the spelling of a letter. */
  function advance(path: Path, key: string, i: number, next: Paths): void {
    const { at, isStruck, start } = path
    const begun = path.begun + key
    const found = beginnings[at]!.get(begun)
    if (found?.isWhole)
      add(next, { at: at + 1, begun: '', filled: 0, start: i + 1, isStruck: false })
    if (found?.goesOn && !isStruck) add(next, { at, begun, filled: 0, start, isStruck: false })
  }

  /** The key begins a letter, or one behind those that may be left out, or stands between them. */
  function begin(path: Path, key: string, i: number, next: Paths): void {
    const { at, filled } = path
    const { gap, isSoft } = letters[at]!
    if (gap > 0 && filled < Math.max(GAP_KEYS.atLeast, GAP_KEYS.each * gap)) {
      add(next, { ...path, filled: filled + 1 })
    }
    if (FILLER.test(key) || (isSoft && SOFT_FILLER.test(key))) add(next, path)
    advance(path, key, i, next)
    endWord(path, key, next)
    // A vowel is the one of this letter.
    if (VOWEL.test(key)) return
    for (let skipped = at; skipped < end && letters[skipped]!.isSoft; skipped++) {
      const behind = { at: skipped + 1, begun: '', filled: 0, start: i, isStruck: false }
      advance(behind, key, i, next)
      endWord(behind, key, next)
      if (letters[behind.at]!.gap > 0) add(next, { ...behind, filled: 1 })
    }
  }

  /** Many words end in an n or a breath that isn't written. */
  function endWord(path: Path, key: string, next: Paths): void {
    if ((key === 'n' || key === 'h') && letters[path.at - 1]?.endsWord) add(next, path)
  }
}

type Paths = Map<string, Path>

/** Of two paths at one place, the better of both stays. */
function add(paths: Paths, path: Path): void {
  const { at, begun, isStruck, filled, start } = path
  const place = `${at} ${begun || isStruck}`
  const there = paths.get(place) ?? path
  paths.set(place, {
    ...there,
    filled: Math.min(there.filled, filled),
    start: Math.min(there.start, start),
  })
}

function beginningsOf(spellings: readonly string[]): Map<string, Beginning> {
  const found = new Map<string, Beginning>()
  for (const spelling of spellings) {
    for (let length = 1; length <= spelling.length; length++) {
      const begun = spelling.slice(0, length)
      const { isWhole = false, goesOn = false } = found.get(begun) ?? {}
      const isAll = length === spelling.length
      found.set(begun, { isWhole: isWhole || isAll, goesOn: goesOn || !isAll })
    }
  }
  return found
}
