import type { DirectoryShow } from '@/core/db/directory-show'
import type { Genre } from './replies'

/** One list of all, in which each feed appears once, where it came first. */
export function mergeDirectoryShows(...lists: (readonly DirectoryShow[])[]): DirectoryShow[] {
  const seen = new Set([''])
  return lists.flat().filter(({ feedUrl }) => {
    const feed = feedUrl.trim().toLowerCase().replace(/\/+$/, '')
    const isNew = !seen.has(feed)
    seen.add(feed)
    return isNew
  })
}

/** The genres with the most of the shows first. */
export function rankGenres(genres: readonly Genre[], shows: readonly DirectoryShow[]): Genre[] {
  const counts = new Map<string, number>()
  for (const id of shows.flatMap(({ genreIds = [] }) => genreIds))
    counts.set(id, (counts.get(id) ?? 0) + 1)
  return [...genres].sort((a, b) => (counts.get(b.id) ?? 0) - (counts.get(a.id) ?? 0))
}
