import type { Network } from './types'

/** Only Chromium on phones and on ChromeOS tells the type; TypeScript knows none of it. */
type Navigator = { connection?: { type?: string } }

export const network: Network = {
  async onWifi() {
    const { type = 'unknown' } = (navigator as Navigator).connection ?? {}
    if (type === 'none' || type === 'unknown') return null
    return type === 'wifi' || type === 'ethernet'
  },
  onReturn(listener) {
    globalThis.addEventListener('online', listener)
    return () => globalThis.removeEventListener('online', listener)
  },
}
