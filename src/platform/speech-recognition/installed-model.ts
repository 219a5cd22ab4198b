import { files } from '@/platform/files/index.web'
import { placePath } from '@/platform/files/places'
import { StorageError } from '@/platform/storage-errors'
import { BROWSER_MODEL } from './browser-model'
import { fetchFile, get } from './fetch-file'
import { fetchMissing } from './fetch-missing'
import { findModel, type HubFile } from './model-hub'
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

/** The files by their names. */
export async function openModel(): Promise<Map<string, Blob>> {
  const list = await files.readText(listFile())
  if (list === null) throw new SpeechError('no-model')
  return openFiles(JSON.parse(list))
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
  const list = await findModel(BROWSER_MODEL, url => get(url, signal))
  const missing = list.filter(({ blobId }) => !files.info(`${folder()}/${blobId}`))
  const install = async (file: HubFile, onReceived: (bytes: number) => void) => {
    const content = await fetchFile(file, signal, onReceived)
    await files.write(`${folder()}/${file.blobId}`, content).catch(error => {
      const isFull = error instanceof StorageError && error.code === 'diskFull'
      throw isFull ? new SpeechError('no-space', String(error)) : error
    })
  }
  await fetchMissing(list, missing, install, onFraction)
  await tryOut(await openFiles(list))
  signal.throwIfAborted()
  const names: List = list.map(({ name, blobId }) => ({ name, blobId }))
  await files.write(listFile(), JSON.stringify(names))
  // Of another edition, whose install broke off.
  const kept = new Set([...list.map(({ blobId }) => blobId), 'files.json'])
  for (const name of files.list(folder())) {
    if (!kept.has(name)) await files.remove(`${folder()}/${name}`)
  }
}
