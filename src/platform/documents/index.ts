import { getDocumentAsync } from 'expo-document-picker'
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
    const { copyFile } = await import('@dr.pogodin/react-native-fs')
    // While one of Expo's packages copies, all of them stand still. And `File.copy` would take what
    // a cloud drive sends through a pipe for an empty file.
    return copyToCache(picked.assets, (asset, path) => copyFile(asset.uri, path))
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
