import { files } from '@/platform/files'
import { type StoragePath, storageUri } from '@/platform/files/storage-paths'
import { sha256Hex } from './sha256'

export type FolderUsage = { count: number; bytes: number }

/** A cache folder that deletes its oldest files when there are more than `maxFiles`. */
export function boundedFolder(path: StoragePath, maxFiles: number) {
  const folder = storageUri(path)
  const stored = () =>
    files.list(folder).map(file => {
      const path = `${folder}/${file}`
      const { size = 0, modifiedAt = 0 } = files.info(path) ?? {}
      return { path, size, modifiedAt }
    })

  return {
    /** Path of the file for a key, whether or not it exists. */
    pathOf: (key: string, ending: string) => `${folder}/${sha256Hex(key).slice(0, 40)}.${ending}`,

    async keep(path: string, content: string | Uint8Array): Promise<void> {
      await files.write(path, content)
      const others = stored().filter(file => file.path !== path)
      const oldest = others.sort((a, b) => a.modifiedAt - b.modifiedAt)
      for (const file of oldest.slice(0, Math.max(0, others.length + 1 - maxFiles)))
        await files.remove(file.path)
    },

    usage(): FolderUsage {
      const all = stored()
      return { count: all.length, bytes: all.reduce((sum, { size }) => sum + size, 0) }
    },

    clear: (): Promise<void> => files.remove(folder),
  }
}
