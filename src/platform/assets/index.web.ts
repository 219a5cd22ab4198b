import { Asset } from 'expo-asset'
import { tellMissingPart } from '../newer-version/index.web'
import type { FileBytes } from './reader'
import type { Assets } from './types'

async function fetchAsset(asset: number): Promise<Response> {
  const reply = await fetch(Asset.fromModule(asset).uri)
  if (reply.ok) return reply
  tellMissingPart()
  throw new Error(`the built-in file can't be had: status ${reply.status}`)
}

let reader: Worker | null = null

/** Null where it can't be had so; the page itself then finds out why. */
function readAside(asset: number): Promise<FileBytes> {
  const worker = reader ?? new Worker(new URL('./reader', window.location.href))
  reader = worker
  const { port1, port2 } = new MessageChannel()
  return new Promise(resolve => {
    port1.onmessage = ({ data }: MessageEvent<FileBytes>) => {
      port1.close()
      resolve(data)
    }
    worker.addEventListener('error', () => {
      reader = null
      resolve(null)
    })
    worker.postMessage(new URL(Asset.fromModule(asset).uri, location.href).href, [port2])
  })
}

export const assets: Assets = {
  async readBytes(asset) {
    const bytes = typeof Worker === 'undefined' ? null : await readAside(asset)
    return new Uint8Array(bytes ?? (await (await fetchAsset(asset)).arrayBuffer()))
  },
  readText: async asset => (await fetchAsset(asset)).text(),
  async fetchAhead(asset) {
    const reply = await fetch(Asset.fromModule(asset).uri, { priority: 'low' })
    // Reading it to the end puts it into the browser's cache.
    await reply.body?.pipeTo(new WritableStream())
  },
}
