import type { View } from 'react-native'

export type Pictures = {
  /** How many pixels of a picture a view's layout unit makes. */
  pixelRatio(): number
  /**
   * Does what it can before a picture of the view is asked for. A browser takes seconds for the
   * first one, and then no longer lets it be shared: the tap was too long ago.
   */
  prepare(view: View): void
  /** Draws what a view shows into a PNG file in the cache folder. */
  take(view: View): Promise<string>
  /**
   * Adds a picture file to the user's photos; a browser has none and downloads it. False when the
   * user doesn't allow it.
   */
  keep(path: string): Promise<boolean>
}
