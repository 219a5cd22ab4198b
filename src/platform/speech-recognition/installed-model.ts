import { files } from '@/platform/files/index.web'
import { placePath } from '@/platform/files/places'
import { StorageError } from '@/platform/storage-errors'
import { fetchFile, findModel } from './model-hub'
import { SpeechError } from './types'

// The model among the app's own files, each stored under the name of its content, so that an
// install that broke off goes on where it was.

const folder = () => placePath('documents/speech-model')
/** Names the files of a model that is known to work. */
const listFile = () => `${folder()}/files.json`

type List = { name: string; blobId: string }[]

export const isInstalled = () => files.info(listFile()) !== null

export const installedBytes = () => files.folderBytes(folder()) ?? 0

export const removeModel = () => files.remove(folder())

/** The files by their names, or null without a model. */
export async function openModel(): Promise<Map<string, Blob> | null> {
  const list = await files.readText(listFile())
  return list === null ? null : openFiles(JSON.parse(list))
}

async function openFiles(list: List): Promise<Map<string, Blob>> {
  const blobs = list.map(async ({ name, blobId }) => {
    return [name, await files.readBlob(`${folder()}/${blobId}`)] as const
  })
  return new Map(await Promise.all(blobs))
}

/** `tryOut` gets the files and rejects when they don't work. */
export async function installModel(
  signal: AbortSignal,
  onFraction: (fraction: number) => void,
  tryOut: (files: Map<string, Blob>) => Promise<unknown>,
): Promise<void> {
  const list = await findModel(signal)
  const total = list.reduce((sum, { bytes }) => sum + bytes, 0)
  const missing = list.filter(({ blobId }) => !files.info(`${folder()}/${blobId}`))
  const missingBytes = missing.reduce((sum, { bytes }) => sum + bytes, 0)
  if (missingBytes > ((await files.freeBytes()) ?? Number.POSITIVE_INFINITY)) {
    throw new SpeechError('no-space')
  }
  let done = total - missingBytes
  for (const file of missing) {
    const content = await fetchFile(file, signal, received => onFraction((done + received) / total))
    await files.write(`${folder()}/${file.blobId}`, content).catch(error => {
      const isFull = error instanceof StorageError && error.code === 'diskFull'
      throw isFull ? new SpeechError('no-space', String(error)) : error
    })
    done += file.bytes
  }
  await tryOut(await openFiles(list))
  signal.throwIfAborted()
  const names: List = list.map(({ name, blobId }) => ({ name, blobId }))
  await files.write(listFile(), JSON.stringify(names))
}
