import { useMemo } from 'react'
import { useSavedLines, useSavedTotals, useSavedWords } from '@/core/db/live-queries'
import type { SavedLine, SavedWord } from '@/core/db/saved-records'
import { useScene } from '@/core/state/frozen'
import { useDemo } from '@/scenes/demo'
import { FIXTURES } from '@/scenes/fixtures'

// A user who has come across a demo item saves its lines and words in the demo world. They stand
// among the user's own, and what the demo world itself came with does not.

const BUILT_IN = new Set([
  ...FIXTURES.savedLines.map(({ key }) => key),
  ...FIXTURES.savedWords.map(({ id }) => id),
])

/** What the demo world has to show: all of it, or what the user came across. */
const recordsOf = <T extends { key: string } | { id: string }>(
  records: readonly T[],
  isScene: boolean,
): readonly T[] =>
  isScene ? records : records.filter(one => !BUILT_IN.has('key' in one ? one.key : one.id))

export type LineRecord = { line: SavedLine & { savedAtLabel?: string }; demo: boolean }

/** Newest first. */
export function useLineRecords(): readonly LineRecord[] {
  const isScene = useScene()
  const demoLines = useDemo(({ savedLines }) => savedLines)
  const stored = useSavedLines()
  return useMemo(() => {
    if (isScene) return demoLines.map(line => ({ line, demo: true }))
    const own = stored.map(({ line, savedAt }) => ({ line, savedAt, demo: false }))
    const met = recordsOf(demoLines, isScene).map(line => ({
      line,
      savedAt: Date.parse(line.savedAt),
      demo: true,
    }))
    return [...own, ...met].sort((a, b) => b.savedAt - a.savedAt)
  }, [isScene, demoLines, stored])
}

export type WordRecord = { word: SavedWord; demo: boolean }

const later = ({ word: a }: WordRecord, { word: b }: WordRecord) => Number(a.savedAt > b.savedAt)

/** Newest first. */
export function useWordRecords(): readonly WordRecord[] {
  const isScene = useScene()
  const demoWords = useDemo(({ savedWords }) => savedWords)
  const stored = useSavedWords()
  return useMemo(() => {
    const met = recordsOf(demoWords, isScene)
    const own = isScene ? [] : stored
    return [
      ...own.map(word => ({ word, demo: false })),
      ...met.map(word => ({ word, demo: true })),
    ].sort((a, b) => later(b, a) - later(a, b))
  }, [isScene, demoWords, stored])
}

/** As the choice of books tells them. */
export function useSavedCounts(): { lines: number; words: number; clips: number } {
  const isScene = useScene()
  const own = useSavedTotals()
  const lines = useDemo(world => recordsOf(world.savedLines, isScene).length)
  const words = useDemo(({ savedWords, wordBook }) =>
    isScene ? wordBook.total : recordsOf(savedWords, isScene).length,
  )
  if (isScene) return { lines, words, clips: 0 }
  return { lines: own.lines + lines, words: own.words + words, clips: own.clips }
}
