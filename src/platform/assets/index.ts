import { Asset } from 'expo-asset'
import { File } from 'expo-file-system'
import type { Assets } from './types'

async function fileOf(asset: number): Promise<File> {
  // Copies the file out of the installed app package the first time.
  const { localUri } = await Asset.fromModule(asset).downloadAsync()
  if (!localUri) throw new Error('the built-in file has no local URI')
  return new File(localUri)
}

export const assets: Assets = {
  readBytes: async asset => (await fileOf(asset)).bytes(),
  readText: async asset => (await fileOf(asset)).text(),
  fetchAhead: async () => {},
}
