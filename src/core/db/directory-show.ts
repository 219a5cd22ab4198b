/** A show as the podcast directory lists it. */
export type DirectoryShow = {
  title: string
  author: string
  imageUrl: string | null
  feedUrl: string
  /** Number of episodes; 0 if the directory doesn't say. */
  total: number
  genre: string
  genreIds?: string[]
  /** The directory's id of the show. */
  appleId?: string
}
