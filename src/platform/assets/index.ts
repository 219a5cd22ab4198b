import { Asset } from 'expo-asset'
import { File } from 'expo-file-system'
import type { Assets } from './types'

export const assets: Assets = {
  async readBytes(asset) {
    // Android keeps the files inside the app's package, from which this copies them once.
    const { localUri } = await Asset.fromModule(asset).downloadAsync()
    if (!localUri) throw new Error('the built-in file has no local address')
    return new File(localUri).bytes()
  },
  fetchAhead: async () => {},
}
