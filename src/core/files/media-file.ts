import type { ItemKey, SourceKey } from '@/core/db/keys'
import type { DbItem } from '@/core/db/schema'
import { files } from '@/platform/files'
import { placePath } from '@/platform/files/places'

// Items made from the user's own files. Their keys and their audio addresses both begin so; in the
// address the name of a file in the folder follows.
const LOCAL = 'local:'

/** What all of them belong to. It has no row among the sources. */
export const LOCAL_SOURCE: SourceKey = 'local:files'

export const localMediaDir = (): string => placePath('documents/local')

export const localPath = (fileName: string): string => `${localMediaDir()}/${fileName}`

export const isLocalItem = (itemKey: ItemKey): boolean => itemKey.startsWith(LOCAL)

/** The files of the folder that belong to none of the items: both bear the same id. */
export function strayMedia(names: readonly string[], itemKeys: readonly string[]): string[] {
  const ids = new Set(itemKeys.filter(isLocalItem).map(key => key.slice(LOCAL.length)))
  return names.filter(name => !ids.has(name.replace(/\..*$/, '')))
}

/** The name of the item's media file, or null where it has none of its own. */
export const localFileOf = (item: Pick<DbItem, 'audioUrl'> | null): string | null =>
  item?.audioUrl?.startsWith(LOCAL) ? item.audioUrl.slice(LOCAL.length) : null

/** What both browsers and phones decode for the recognition of speech. */
const HEARD = /\.(mp3|m4[ab]|aac|flac|og[ag]|opus|wav|mp4|m4v|mov|mkv|webm)$/

export const canTranscribeLocal = (item: Pick<DbItem, 'audioUrl'> | null): boolean =>
  HEARD.test(localFileOf(item) ?? '')

/** The item's media file, or null when it is gone. */
export function localMediaUri(item: Pick<DbItem, 'audioUrl'> | null): string | null {
  const name = localFileOf(item)
  const file = name && localPath(name)
  return file && files.info(file) ? file : null
}
