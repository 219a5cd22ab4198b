import { plainLatin } from './spellings'

/** Typing `keys`, one character each, leads from a unit to the unit `to`. */
export type SpellingEdge = { to: number; keys: string }

/** For each unit, the ways that lead on from it. */
export type SpellingLattice = readonly (readonly SpellingEdge[])[]

export type MatchResult = {
  /** "dead": these keys spell nothing. */
  status: 'dead' | 'done' | 'live'
  /** The units that are typed. */
  pos: number
  /** The keys typed of the unit after them. */
  pending: string
  /** The units typed on the reading of the keys that gets furthest; only while "live". */
  ahead?: number
  /** The furthest unit that the next key may begin, if it may begin one; only while "live". */
  next?: number
}

/** Reads all keys typed so far; `from` is the unit at which they begin. */
export type ReadKeys = (typed: readonly string[], from?: number) => MatchResult

/** Knows how a line is typed that isn't typed as kana. */
export type Matcher = {
  read: ReadKeys
  /** What a Latin keyboard has for a unit, the easiest first. */
  keysFor(unit: number): readonly string[]
}

type Options = {
  /** Whether a key may be typed at a unit without leading anywhere. */
  free?: (key: string, at: number) => boolean
}

/** Spellings of one length that lead to the same unit, as far as they begin alike. */
type Branch = {
  to: number
  /** The keys of each. */
  length: number
  /** How many of them led here. */
  typed: number
  spellings: readonly (readonly string[])[]
  /** By their next key; made when someone types that far. */
  next?: Map<string, Branch>
}

/** One way to read the keys. It rests at a unit, or is on a branch that began there. */
type Path = {
  from: number
  branch: Branch | null
  /** Which key began the branch; for a path that rests, which comes next. */
  start: number
}

const DEAD: MatchResult = { status: 'dead', pos: 0, pending: '' }

/** Follows every way of spelling a line at once. `end` is the place that counts as finished. */
export function latticeMatcher(
  lattice: SpellingLattice,
  end: number,
  { free }: Options = {},
): ReadKeys {
  const rows = lattice.map(toBranches)

  return (typed, from = 0) => {
    if (from > 0 && from >= end) return { status: 'done', pos: end, pending: '' }
    let paths: Path[] = [restAt(from, 0)]
    for (const [i, key] of typed.entries()) {
      const next: Paths = new Map()
      for (const path of paths) step(path, key, i, next)
      if (next.size === 0) return DEAD
      paths = [...next.values()]
      if (paths.some(({ branch, from }) => !branch && from >= end)) {
        return { status: 'done', pos: end, pending: '' }
      }
    }
    const progress = paths.map(progressOf)
    const pos = Math.min(...progress)
    const { start } = paths[progress.indexOf(pos)]!
    const pending = typed.slice(start).join('')
    const resting = paths.filter(({ branch }) => !branch).map(({ from }) => from)
    const next = resting.length > 0 ? Math.max(...resting) : undefined
    return { status: 'live', pos, pending, ahead: Math.max(...progress), next }
  }

  function step({ from, branch, start }: Path, key: string, i: number, next: Paths): void {
    if (!branch && free?.(key, from)) add(next, restAt(from, i + 1))
    // A capital also stands for its small letter, and ê for the e of an ế that is on its way.
    const small = key.toLowerCase()
    const expected = new Set([key, small, plainLatin(small)])
    for (const way of branch ? [branch] : (rows[from] ?? [])) {
      for (const letter of expected) {
        const reached = nextOf(way).get(letter)
        if (!reached) continue
        const isWhole = reached.typed === reached.length
        add(next, isWhole ? restAt(reached.to, i + 1) : { from, branch: reached, start })
      }
    }
  }
}

const restAt = (from: number, start: number): Path => ({ from, branch: null, start })

/** By the branch that a path is on, or the unit at which it rests. */
type Paths = Map<Branch | number, Path>

/** Neighbours of one length are one branch, for a number can be said in thousands of ways. */
function toBranches(edges: readonly SpellingEdge[]): Branch[] {
  const branches: (Branch & { spellings: string[][] })[] = []
  const known = new Set<string>()
  for (const { to, keys } of edges) {
    const name = `${to} ${keys}`
    if (keys === '' || known.has(name)) continue
    known.add(name)
    const spelling = [...keys]
    const { length } = spelling
    const last = branches.at(-1)
    if (last?.to === to && last.length === length) last.spellings.push(spelling)
    else branches.push({ to, length, typed: 0, spellings: [spelling] })
  }
  return branches
}

function nextOf(branch: Branch): ReadonlyMap<string, Branch> {
  if (branch.next) return branch.next
  const { to, length, typed, spellings } = branch
  const keys = new Set(spellings.map(spelling => spelling[typed]!))
  branch.next = new Map(
    Array.from(keys, key => {
      const left = spellings.filter(spelling => spelling[typed] === key)
      return [key, { to, length, typed: typed + 1, spellings: left }]
    }),
  )
  return branch.next
}

/** Of two paths at one place, the one that has waited longer stays. */
function add(paths: Paths, path: Path): void {
  const place = path.branch ?? path.from
  const there = paths.get(place)
  if (!there || path.start < there.start) paths.set(place, path)
}

const progressOf = ({ from, branch }: Path): number =>
  branch ? from + Math.floor(((branch.to - from) * branch.typed) / branch.length) : from
