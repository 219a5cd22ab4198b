/** A file as it was found; one that was picked by itself has no path. */
export type NamedFile = {
  name: string
  /** Ends in the name, with slashes between the folders. */
  path?: string
}

export const folderOf = (path = ''): string => path.slice(0, Math.max(0, path.lastIndexOf('/')))

export const spansFolders = (paths: readonly (string | undefined)[]): boolean =>
  new Set(paths.map(folderOf)).size > 1
