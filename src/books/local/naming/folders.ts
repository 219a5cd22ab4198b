/** A file to import. Files that were picked one by one have no path. */
export type NamedFile = {
  name: string
  /** Path that includes the name, with slashes between the folders. */
  path?: string
}

export const folderOf = (path = ''): string => path.slice(0, Math.max(0, path.lastIndexOf('/')))

export const spansFolders = (paths: readonly (string | undefined)[]): boolean =>
  new Set(paths.map(folderOf)).size > 1
