import { Asset } from 'expo-asset'
import type { Assets } from './types'

export const assets: Assets = {
  async readBytes(asset) {
    const reply = await fetch(Asset.fromModule(asset).uri)
    if (!reply.ok) throw new Error(`the built-in file can't be had: status ${reply.status}`)
    return new Uint8Array(await reply.arrayBuffer())
  },
}
