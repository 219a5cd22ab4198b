export const parentOf = (path: string) => path.slice(0, path.lastIndexOf('/'))

export const isInside = (path: string, folder: string) => path.startsWith(`${folder}/`)

/**
 * Refuses to move a folder into itself, or something onto its own folder: replacing the target
 * would delete the source.
 */
export function checkMove(from: string, to: string) {
  if (isInside(to, from) || isInside(from, to)) {
    throw new Error(`a folder can't be moved into itself: ${from} to ${to}`)
  }
}
