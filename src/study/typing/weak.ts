import { kvGet, kvSet } from '@/core/db/accessors/kv'
import { db } from '@/core/db/open'
import { createUserStore } from '@/core/state/create-store'
import { sceneNow } from '@/core/state/frozen'

// The units that the user gets stuck on, until they have been typed right three times.

const WEAK_CLEAR = 3
const MOST = 40
const KEY = 'typingWeak'

type TypingWeak = {
  /** How often each was typed right since, in the order in which the user got stuck on them. */
  weak: ReadonlyMap<string, number>
  loaded: boolean
}

export const useTypingWeak = createUserStore<TypingWeak>('typingWeak', () => ({
  weak: new Map(),
  loaded: false,
}))

function load(): ReadonlyMap<string, number> {
  const { weak, loaded } = useTypingWeak.getState()
  if (loaded || sceneNow()) return weak
  const stored = new Map(storedPairs())
  useTypingWeak.setState({ weak: stored, loaded: true })
  return stored
}

/** In pairs, since an object would put digits first. */
function storedPairs(): [string, number][] {
  try {
    const stored = kvGet(db, KEY)
    return Array.isArray(stored) ? stored.filter(isPair) : []
  } catch {
    return []
  }
}

const isPair = (pair: unknown): pair is [string, number] =>
  Array.isArray(pair) && typeof pair[0] === 'string' && typeof pair[1] === 'number'

function save(weak: ReadonlyMap<string, number>): void {
  useTypingWeak.setState({ weak, loaded: true })
  if (sceneNow()) return
  try {
    kvSet(db, KEY, [...weak])
  } catch (error) {
    console.warn('[Tavolin] 打字的易错音没存下：', error)
  }
}

/** The user had to be shown how to type a unit. */
export function noteStuck(unit: string): void {
  const weak = new Map(load())
  weak.delete(unit)
  weak.set(unit, 0)
  for (const oldest of [...weak.keys()].slice(0, -MOST)) weak.delete(oldest)
  save(weak)
}

export function noteCorrect(unit: string): void {
  const weak = new Map(load())
  const count = weak.get(unit)
  if (count === undefined) return
  if (count + 1 < WEAK_CLEAR) weak.set(unit, count + 1)
  else weak.delete(unit)
  save(weak)
}

/** The newest first. */
export const weakList = (): string[] => [...load().keys()].reverse()
