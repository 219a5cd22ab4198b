/** A show as the podcast directory lists it. */
export type DirectoryShow = {
  title: string
  author: string
  imageUrl: string | null
  feedUrl: string
  /** How many episodes it has; 0 when the directory doesn't say. */
  total: number
  genre: string
  genreIds?: string[]
  /** The directory's own id of the show. */
  appleId?: string
}
