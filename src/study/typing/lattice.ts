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
}

/** Reads all keys typed so far. */
export type Matcher = (typed: readonly string[]) => MatchResult

type Options = {
  /** Whether a key may be typed at a unit without leading anywhere. */
  free?: (key: string, at: number) => boolean
}

type Edge = { id: number; to: number; keys: readonly string[] }

/** One way to read the keys. It rests at a unit, or is on an edge that began there. */
type Path = {
  from: number
  edge: Edge | null
  /** How many keys of the edge are typed. */
  typed: number
  /** Which key began the edge; for a path that rests, which comes next. */
  start: number
}

const DEAD: MatchResult = { status: 'dead', pos: 0, pending: '' }

/** Follows every way of spelling a line at once. `end` is the place that counts as finished. */
export function latticeMatcher(
  lattice: SpellingLattice,
  end: number,
  { free }: Options = {},
): Matcher {
  const rows = toRows(lattice)

  return typed => {
    let paths: Path[] = [{ from: 0, edge: null, typed: 0, start: 0 }]
    for (const [i, key] of typed.entries()) {
      const next = new Map<string, Path>()
      for (const path of paths) step(path, key, i, next)
      if (next.size === 0) return DEAD
      paths = [...next.values()]
      if (paths.some(({ edge, from }) => !edge && from >= end)) {
        return { status: 'done', pos: end, pending: '' }
      }
    }
    const progress = paths.map(progressOf)
    const pos = Math.min(...progress)
    const { start } = paths[progress.indexOf(pos)]!
    const pending = typed.slice(start).join('')
    return { status: 'live', pos, pending, ahead: Math.max(...progress) }
  }

  function step({ from, edge, typed, start }: Path, key: string, i: number, next: Paths): void {
    if (edge) {
      if (isKey(edge.keys[typed]!, key)) add(next, onEdge(from, edge, typed + 1, start, i))
      return
    }
    if (free?.(key, from)) add(next, { from, edge: null, typed: 0, start: i + 1 })
    for (const way of rows[from] ?? []) {
      if (isKey(way.keys[0]!, key)) add(next, onEdge(from, way, 1, i, i))
    }
  }
}

type Paths = Map<string, Path>

/** The same keys that lead from one unit to the same other are one edge. */
function toRows(lattice: SpellingLattice): Edge[][] {
  let id = 0
  return lattice.map(row => {
    const edges = new Map<string, Edge>()
    for (const { to, keys } of row) {
      const name = `${to} ${keys}`
      if (keys !== '' && !edges.has(name)) edges.set(name, { id: id++, to, keys: [...keys] })
    }
    return [...edges.values()]
  })
}

const onEdge = (from: number, edge: Edge, typed: number, start: number, i: number): Path =>
  typed === edge.keys.length
    ? { from: edge.to, edge: null, typed: 0, start: i + 1 }
    : { from, edge, typed, start }

/** Of two paths at one place, the one that has waited longer stays. */
function add(paths: Paths, path: Path): void {
  const { from, edge, typed, start } = path
  const place = edge ? `${edge.id}:${typed}` : `at ${from}`
  const there = paths.get(place)
  if (!there || start < there.start) paths.set(place, path)
}

const isKey = (expected: string, typed: string) =>
  expected === typed || expected === typed.toLowerCase()

const progressOf = ({ from, edge, typed }: Path): number =>
  edge ? from + Math.floor(((edge.to - from) * typed) / edge.keys.length) : from
