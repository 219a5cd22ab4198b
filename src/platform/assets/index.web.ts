import { Asset } from 'expo-asset'
import { tellMissingPart } from '../newer-version/index.web'
import type { Assets } from './types'

export const assets: Assets = {
  async readBytes(asset) {
    const reply = await fetch(Asset.fromModule(asset).uri)
    if (!reply.ok) {
      tellMissingPart()
      throw new Error(`the built-in file can't be had: status ${reply.status}`)
    }
    return new Uint8Array(await reply.arrayBuffer())
  },
  async fetchAhead(asset) {
    const reply = await fetch(Asset.fromModule(asset).uri, { priority: 'low' })
    // Reading it to the end puts it into the browser's cache.
    await reply.body?.pipeTo(new WritableStream())
  },
}
