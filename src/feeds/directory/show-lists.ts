import type { DirectoryShow } from '@/core/db/directory-show'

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
