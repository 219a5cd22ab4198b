import type { DirectoryShow } from '@/core/db/directory-show'
import { isRecord } from '@/core/is-record'

// Each reader throws for a text that is no JSON, and passes over entries that it can't use.

export const parseAppleSearch = (text: string): DirectoryShow[] =>
  resultsIn(text).flatMap(record => showOf(record) ?? [])

/** The shows in the order of the ids. */
export function parseAppleLookup(text: string, ids: readonly string[]): DirectoryShow[] {
  const records = new Map(resultsIn(text).map(record => [String(record.collectionId), record]))
  return ids.flatMap(id => showOf(records.get(id)) ?? [])
}

/** The ids of a chart's shows, the first place first. */
export function parseAppleTop(text: string): string[] {
  const { entry } = fieldsOf(fieldsOf(JSON.parse(text)).feed)
  // A chart of one show comes without its list.
  return [entry].flat().flatMap(show => {
    const id = fieldsOf(fieldsOf(fieldsOf(show).id).attributes)['im:id']
    return typeof id === 'string' ? [id] : []
  })
}

const fieldsOf = (value: unknown) => (isRecord(value) ? value : {})

function resultsIn(text: string): Record<string, unknown>[] {
  const { results } = fieldsOf(JSON.parse(text))
  return Array.isArray(results) ? results.filter(isRecord) : []
}

function showOf(record: Record<string, unknown> = {}): DirectoryShow | null {
  const text = (name: string) => (typeof record[name] === 'string' ? record[name] : '')
  const feedUrl = text('feedUrl')
  const title = text('collectionName')
  if (feedUrl === '' || title === '') return null
  const { trackCount, genreIds, collectionId } = record
  return {
    title,
    author: text('artistName'),
    imageUrl: bigCover(text('artworkUrl600') || text('artworkUrl100')),
    feedUrl,
    total: typeof trackCount === 'number' ? trackCount : 0,
    genre: text('primaryGenreName'),
    ...(Array.isArray(genreIds) && { genreIds: genreIds.map(String) }),
    ...(collectionId !== undefined && { appleId: String(collectionId) }),
  }
}

/** The address of the same cover, 600 pixels wide instead of 100; null without one. */
export const bigCover = (address: string | null | undefined): string | null =>
  address ? address.replace('/100x100bb.', '/600x600bb.') : null
