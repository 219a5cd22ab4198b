import { requireNativeModule } from 'expo'
import { getDocumentAsync } from 'expo-document-picker'
import { File } from 'expo-file-system'
import { Share } from 'react-native'
import { onFront } from '../app-state'
import { sleep } from '../sleep'
import { copyToCache } from './copy-to-cache'
import type { Documents } from './types'

type Native = {
  /** Opens the share sheet. */
  offer(contentUri: string, mimeType: string): void
  /** Fires when the user picks a target. Nothing fires when they close the sheet. */
  addListener(event: 'onTaken', listener: () => void): { remove(): void }
}

const sharing = requireNativeModule<Native>('Sharing')

/** Android may report the choice only after the sheet has closed. */
const REPORTED_WITHIN_MS = 1000

export const documents: Documents = {
  async pick({ types, multiple, onChosen } = {}) {
    // The picker would copy on the main thread, which blocks the app for many seconds with a film.
    const picked = await getDocumentAsync({ type: types, multiple, copyToCacheDirectory: false })
    if (picked.canceled) return null
    onChosen?.()
    const { copyFile } = await import('@dr.pogodin/react-native-fs')
    // While one Expo module copies, all the others wait. And `File.copy` mistakes a file that a
    // cloud drive sends through a pipe for an empty one.
    return copyToCache(picked.assets, (asset, path) => copyFile(asset.uri, path))
  },
  async share(path, mimeType = '*/*') {
    sharing.offer(new File(path).contentUri, mimeType)
    let isTaken = false
    const choice = sharing.addListener('onTaken', () => {
      isTaken = true
    })
    await new Promise<void>(resolve => {
      const stop = onFront(() => {
        stop()
        resolve()
      })
    })
    if (!isTaken) await sleep(REPORTED_WITHIN_MS)
    choice.remove()
    return isTaken
  },
  async shareText(text) {
    await Share.share({ message: text })
    return 'unknown'
  },
}
