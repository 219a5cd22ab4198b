import type { View } from 'react-native'

/**
 * Returns a `ref` callback that keeps the view in `views` while it is mounted. React also accepts a
 * clean-up function returned from a `ref`, but React Native for Web never calls it.
 */
export function collectRef<Key>(views: Map<Key, View>, key: Key): (view: View | null) => void {
  let current: View | null = null
  return view => {
    if (view) views.set(key, view)
    // Another view may have taken its place.
    else if (views.get(key) === current) views.delete(key)
    current = view
  }
}
