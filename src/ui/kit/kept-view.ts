import type { View } from 'react-native'

/**
 * For the `ref` of a view that others find in `views` while it is drawn. A `ref` may also return
 * what takes the view away again, but React Native for Web never calls that.
 */
export function keptView<Key>(views: Map<Key, View>, key: Key): (view: View | null) => void {
  let kept: View | null = null
  return view => {
    if (view) views.set(key, view)
    // Another view may have taken its place.
    else if (views.get(key) === kept) views.delete(key)
    kept = view
  }
}
