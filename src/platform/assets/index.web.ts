import { Asset } from 'expo-asset'
import { tellMissingPart } from '../newer-version/index.web'
import type { FileRead } from './reader'
import type { Assets } from './types'

function failureOf(status: number): Error {
  if (status > 0) tellMissingPart()
  return new Error(`the built-in file can't be had: status ${status}`)
}

async function fetchAsset(asset: number): Promise<Response> {
  const reply = await fetch(Asset.fromModule(asset).uri)
  if (reply.ok) return reply
  throw failureOf(reply.status)
}

let reader: Worker | null = null

/** Null where the reader itself can't be had. */
function readAside(asset: number): Promise<FileRead | null> {
  const worker = reader ?? new Worker(new URL('./reader', window.location.href))
  reader = worker
  const { port1, port2 } = new MessageChannel()
  return new Promise(resolve => {
    port1.onmessage = ({ data }: MessageEvent<FileRead>) => {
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
    const file = typeof Worker === 'undefined' ? null : await readAside(asset)
    if (typeof file === 'number') throw failureOf(file)
    return new Uint8Array(file ?? (await (await fetchAsset(asset)).arrayBuffer()))
  },
  readText: async asset => (await fetchAsset(asset)).text(),
  async fetchAhead(asset) {
    const reply = await fetch(Asset.fromModule(asset).uri, { priority: 'low' })
    // Reading it to the end puts it into the browser's cache.
    await reply.body?.pipeTo(new WritableStream())
  },
}
