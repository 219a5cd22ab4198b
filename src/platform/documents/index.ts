import { getDocumentAsync } from 'expo-document-picker'
import { copyAsync } from 'expo-file-system/legacy'
import { shareAsync } from 'expo-sharing'
import { Share } from 'react-native'
import { copyToCache } from './copy-to-cache'
import type { Documents } from './types'

export const documents: Documents = {
  async pick({ types, multiple, onChosen } = {}) {
    // The picker's own copying holds up the app's main thread, with a film for many seconds.
    const picked = await getDocumentAsync({ type: types, multiple, copyToCacheDirectory: false })
    if (picked.canceled) return null
    onChosen?.()
    // `File.copy` would take what a cloud drive sends through a pipe for an empty file.
    return copyToCache(picked.assets, (asset, path) => copyAsync({ from: asset.uri, to: path }))
  },
  async share(path, mimeType) {
    await shareAsync(path, { mimeType })
    // Android doesn't tell what became of it.
    return true
  },
  async shareText(text) {
    await Share.share({ message: text })
    return 'shared'
  },
}
