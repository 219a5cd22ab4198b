import type { Book } from './items'

// Which recordings the app offers, and what belongs to them. scripts/make-books.ts makes the rows.

export type CatalogueRow = [
  /** Rows are in the order of these. */
  librivoxId: number,
  /** The archive's item that holds the recording. */
  archiveId: string,
  /** The number of the text; 0 when there is none. */
  gutenberg: number,
  secs: number,
  /** The page of a text that is on Aozora Bunko. */
  aozoraCard?: string,
]

export type Catalogue = {
  byArchiveId: ReadonlyMap<string, CatalogueRow>
  byGutenberg: ReadonlyMap<number, CatalogueRow>
}

const catalogueOf = (rows: readonly CatalogueRow[]): Catalogue => ({
  byArchiveId: new Map(rows.map(row => [row[1], row])),
  // Backwards, so that of several recordings of a text the first one stays.
  byGutenberg: new Map([...rows].reverse().map(row => [row[2], row])),
})

let catalogue: Catalogue | null = null

/** Of thousands of recordings, which only the shelf needs. */
export async function loadCatalogue(): Promise<Catalogue> {
  const { default: rows } = await import('../../assets/books/audiobooks.json')
  catalogue ??= catalogueOf(rows as CatalogueRow[])
  return catalogue
}

export const recordingOf = ([librivoxId, , , secs]: CatalogueRow): Book['audio'] => ({
  librivoxId,
  secs,
})
