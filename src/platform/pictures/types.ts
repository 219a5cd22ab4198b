import type { View } from 'react-native'

export type Pictures = {
  /** Draws what a view shows into a PNG file in the cache folder, in the device's pixels. */
  take(view: View): Promise<string>
  /**
   * Adds a picture file to the user's photos; a browser has none and downloads it. False when the
   * user doesn't allow it.
   */
  keep(path: string): Promise<boolean>
}
