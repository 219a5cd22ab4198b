import { useMemo } from 'react'
import { useSavedLines, useSavedWords } from '@/core/db/live-queries'
import type { SavedLine, SavedWord } from '@/core/db/saved-records'
import { useScene } from '@/core/state/frozen'
import { useDemo, useDesigned } from '@/scenes/demo'
import { FIXTURES } from '@/scenes/fixtures'

// A user who has come across a demo item saves its lines and words in the demo world. They stand
// among the user's own, and what the demo world itself came with does not.

const BUILT_IN = new Set([
  ...FIXTURES.savedLines.map(({ key }) => key),
  ...FIXTURES.savedWords.map(({ id }) => id),
])

export type LineRecord = { line: SavedLine & { savedAtLabel?: string }; demo: boolean }

/** Newest first. */
export function useLineRecords(): readonly LineRecord[] {
  const isScene = useScene()
  const demoLines = useDemo(({ savedLines }) => savedLines)
  const stored = useSavedLines()
  return useMemo(() => {
    if (isScene) return demoLines.map(line => ({ line, demo: true }))
    const own = stored.map(({ line, savedAt }) => ({ line, savedAt, demo: false }))
    const met = demoLines
      .filter(({ key }) => !BUILT_IN.has(key))
      .map(line => ({ line, savedAt: Date.parse(line.savedAt), demo: true }))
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
    const met = demoWords.filter(({ id }) => isScene || !BUILT_IN.has(id))
    const own = isScene ? [] : stored
    return [
      ...own.map(word => ({ word, demo: false })),
      ...met.map(word => ({ word, demo: true })),
    ].sort((a, b) => later(b, a) - later(a, b))
  }, [isScene, demoWords, stored])
}

/** As the choice of books tells them. */
export function useSavedCounts(): { lines: number; words: number } {
  const designed = useDesigned(({ wordBook }) => wordBook)
  const lines = useLineRecords().length
  const words = useWordRecords().length
  return { lines, words: designed?.total ?? words }
}
