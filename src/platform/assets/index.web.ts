import { Asset } from 'expo-asset'
import { tellMissingPart } from '../newer-version/index.web'
import type { Assets } from './types'

async function fetchAsset(asset: number): Promise<Response> {
  const reply = await fetch(Asset.fromModule(asset).uri)
  if (reply.ok) return reply
  tellMissingPart()
  throw new Error(`the built-in file can't be had: status ${reply.status}`)
}

export const assets: Assets = {
  readBytes: async asset => new Uint8Array(await (await fetchAsset(asset)).arrayBuffer()),
  readText: async asset => (await fetchAsset(asset)).text(),
  async fetchAhead(asset) {
    const reply = await fetch(Asset.fromModule(asset).uri, { priority: 'low' })
    // Reading it to the end puts it into the browser's cache.
    await reply.body?.pipeTo(new WritableStream())
  },
}
