import { eq } from 'drizzle-orm'
import { getProgress, setProgress } from './accessors/progress'
import { removeLine, savedLinesOf, saveLine, saveWord } from './accessors/saved'
import type { Db } from './database'
import { type ItemKey, type LineKey, lineKey, parseLineKey } from './keys'
import type { SavedWord } from './saved-records'
import { cardEdits, progress, savedWords } from './schema'
import { sentenceIndex, sentenceNo } from './sentence-no'
import { parseObject } from './stored-json'

// The reading position and everything saved from an article refer to sentences by number. When the
// text is split differently, this moves them to where their words are now.

/** An article as a list of sentences. */
export type SentenceList = { key: ItemKey; title: string; lines: readonly string[] }

/** A sentence, counted from 0. */
export type SentenceRef = { key: ItemKey; line: number }

/**
 * Returns a function that finds a sentence of the old articles in the new ones, or null if it is
 * gone.
 */
export function placeFinder(before: readonly SentenceList[], after: readonly SentenceList[]) {
  const old = joined(before)
  // A chapter's heading may have been part of its text, or the other way round.
  const versions = [joined(after), joined(after, true)]
  const unchanged = new Set(before.filter(text => isUnchanged(text, after)).map(({ key }) => key))

  function findAt(at: number): SentenceRef | null {
    const start = old.places[at]?.start
    if (start === undefined) return null
    // Sentences that occur more than once are told apart by the following or preceding ones.
    for (const [from, to] of [
      [0, 4],
      [0, 2],
      [-2, 1],
      [0, 1],
    ] as const) {
      const first = old.places[Math.max(0, at + from)]!.start
      const words = old.text.slice(first, old.places[at + to]?.start)
      for (const version of words === '' ? [] : versions) {
        const found = nearest(version.text, words, first)
        const begin = found + start - first
        const place = found >= 0 && version.places.findLast(place => place.start <= begin)
        if (place) return { key: place.key, line: place.line }
      }
    }
    return null
  }

  return ({ key, line }: SentenceRef): SentenceRef | null => {
    // An unchanged text needs no search. That matters for short sentences, which also occur
    // elsewhere, and for books of which only some chapters are known.
    if (unchanged.has(key)) return { key, line }
    const at = old.places.findIndex(place => place.key === key && place.line === line)
    if (at < 0) return null
    return findAt(at) ?? between(findAt(at - 1), findAt(at + 1))
  }
}

/** Where to continue reading after a sentence that may be gone. */
export const nearestPlace = (find: PlaceFinder, { key, line }: SentenceRef): SentenceRef | null =>
  find({ key, line }) ?? find({ key, line: line - 1 }) ?? find({ key, line: line + 1 })

/** Finds a sentence whose words have changed, by its two neighbours. */
const between = (previous: SentenceRef | null, next: SentenceRef | null): SentenceRef | null =>
  previous && previous.key === next?.key && previous.line + 2 === next.line
    ? { key: previous.key, line: previous.line + 1 }
    : null

/** Whether all known sentences of a text are still at the same numbers. */
export function isUnchanged({ key, lines }: SentenceList, after: readonly SentenceList[]): boolean {
  const newLines = after.find(text => text.key === key)?.lines
  if (!newLines) return false
  return lines.every((line, at) => line === '' || wordsOf(line) === wordsOf(newLines[at] ?? ''))
}

const wordsOf = (sentence: string) => sentence.replace(/\s+/g, '')

function joined(texts: readonly SentenceList[], hasTitles = false) {
  const places: (SentenceRef & { start: number })[] = []
  const parts: string[] = []
  let start = 0
  for (const { key, title, lines } of texts) {
    if (hasTitles) {
      const words = wordsOf(title)
      places.push({ key, line: 0, start })
      parts.push(words)
      start += words.length
    }
    for (const [line, sentence] of lines.entries()) {
      const words = wordsOf(sentence)
      places.push({ key, line, start })
      parts.push(words)
      start += words.length
    }
  }
  return { places, text: parts.join('') }
}

function nearest(text: string, words: string, near: number): number {
  const before = text.lastIndexOf(words, near)
  const after = text.indexOf(words, near)
  if (before < 0 || after < 0) return Math.max(before, after)
  return near - before < after - near ? before : after
}

type PlaceFinder = ReturnType<typeof placeFinder>

/**
 * Moves the reading positions, saved lines, saved words and card edits to where their sentences are
 * now.
 */
export function relocateSaved(
  db: Db,
  before: readonly SentenceList[],
  after: readonly SentenceList[],
  find = placeFinder(before, after),
): void {
  const titles = new Map(after.map(({ key, title }) => [key, title]))
  const keys = new Set(before.map(({ key }) => key))
  db.transaction(tx => {
    moveSavedLines(tx, keys, titles, find)
    moveSavedWords(tx, keys, titles, find)
    moveCards(tx, keys, find)
    const moved = [...keys].flatMap(key => {
      const row = getProgress(tx, key)
      const to = row?.cue ? nearestPlace(find, { key, line: sentenceIndex(row.cue) }) : null
      return row && to && (to.key !== key || sentenceNo(to.line) !== row.cue) ? { row, to } : []
    })
    for (const { row } of moved) tx.delete(progress).where(eq(progress.itemKey, row.itemKey)).run()
    // If two positions end up in one article, the later one wins.
    for (const { row, to } of moved) {
      if (row.updatedAt < (getProgress(tx, to.key)?.updatedAt ?? 0)) continue
      const place = {
        positionMs: row.positionMs,
        cue: sentenceNo(to.line),
        done: row.doneAt !== null,
      }
      setProgress(tx, to.key, place, row.updatedAt)
    }
  })
}

function moveSavedLines(
  db: Db,
  keys: ReadonlySet<ItemKey>,
  titles: ReadonlyMap<ItemKey, string>,
  find: PlaceFinder,
): void {
  const lines = [...keys].flatMap(key => savedLinesOf(db, key))
  const found = lines.flatMap(entry => {
    const { sentence } = entry.line
    if (sentence === undefined) return []
    const line = sentenceIndex(sentence)
    const to = find({ key: entry.itemKey, line })
    return { entry, line, to: to ?? { key: entry.itemKey, line }, isFound: to !== null }
  })
  // Keys must be unique: lines no longer found move on to the next free number, and so do headings
  // that are now at the same sentence as the text below them.
  const taken = new Set<LineKey>()
  const moved = found
    .sort((a, b) => Number(b.isFound) - Number(a.isFound) || b.line - a.line)
    .map(({ entry, to }) => {
      let sentence = sentenceNo(to.line)
      while (taken.has(lineKey(to.key, { sentence }))) sentence++
      const key = lineKey(to.key, { sentence })
      taken.add(key)
      return { entry, itemKey: to.key, sentence, key }
    })
    .filter(({ entry, key }) => key !== entry.key)
  for (const { entry } of moved) removeLine(db, entry.key)
  for (const { entry, itemKey, sentence, key } of moved) {
    const { line, startMs, savedAt } = entry
    const episode = titles.get(itemKey) ?? line.source.episode
    const source = { ...line.source, episode, episodeKey: itemKey }
    saveLine(db, key, itemKey, startMs, { ...line, key, sentence, source }, savedAt)
  }
}

function moveSavedWords(
  db: Db,
  keys: ReadonlySet<ItemKey>,
  titles: ReadonlyMap<ItemKey, string>,
  find: PlaceFinder,
): void {
  for (const { id, savedAt, data } of db.select().from(savedWords).all()) {
    const word = parseObject(data) as SavedWord | null
    if (!word?.cueIndex || !keys.has(word.episodeId)) continue
    const to = find({ key: word.episodeId, line: sentenceIndex(word.cueIndex) })
    if (!to || (to.key === word.episodeId && sentenceNo(to.line) === word.cueIndex)) continue
    const episodeTitle = titles.get(to.key) ?? word.episodeTitle
    const place = { episodeId: to.key, episodeTitle, cueIndex: sentenceNo(to.line) }
    saveWord(db, { ...word, id, ...place }, savedAt)
  }
}

/** Moves the user's own wording on share cards, which exists for unsaved lines too. */
function moveCards(db: Db, keys: ReadonlySet<ItemKey>, find: PlaceFinder): void {
  const moved = db
    .select()
    .from(cardEdits)
    .all()
    .flatMap(card => {
      const { itemKey = '', position } = parseLineKey(card.key) ?? {}
      if (!keys.has(itemKey) || !position || !('sentence' in position)) return []
      const to = find({ key: itemKey, line: sentenceIndex(position.sentence) })
      const key = to && lineKey(to.key, { sentence: sentenceNo(to.line) })
      return key && key !== card.key ? { from: card.key, card: { ...card, key } } : []
    })
  for (const { from } of moved) db.delete(cardEdits).where(eq(cardEdits.key, from)).run()
  for (const { card } of moved) db.insert(cardEdits).values(card).onConflictDoNothing().run()
}
