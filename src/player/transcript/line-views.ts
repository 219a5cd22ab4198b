import type { View } from 'react-native'

/** What is drawn of a transcript, by the lines' indexes; for who has to know where a line lies. */
export const lineViews = new Map<number, View>()

/** For the `ref` of a line's view. */
export const keepLineView = (index: number) => (view: View | null) => {
  if (!view) return
  lineViews.set(index, view)
  return () => {
    if (lineViews.get(index) === view) lineViews.delete(index)
  }
}
