import type { Network } from './types'

/** Only Chromium on phones and ChromeOS reports the type. TypeScript doesn't know `connection`. */
type Navigator = { connection?: EventTarget & { type?: string } }

const connectionNow = () => (globalThis.navigator as Navigator | undefined)?.connection

function isOnWifi(): boolean | null {
  const { type = 'unknown' } = connectionNow() ?? {}
  if (type === 'none' || type === 'unknown') return null
  return type === 'wifi' || type === 'ethernet'
}

export const network: Network = {
  onWifi: async () => isOnWifi(),
  isOffline: async () => globalThis.navigator?.onLine === false,
  onReturn(listener) {
    const connection = connectionNow()
    let last = isOnWifi()
    // Also called when only the speed changes.
    function onChange() {
      const before = last
      last = isOnWifi()
      if (before === false && last) listener()
    }
    globalThis.addEventListener('online', listener)
    connection?.addEventListener('change', onChange)
    return () => {
      globalThis.removeEventListener('online', listener)
      connection?.removeEventListener('change', onChange)
    }
  },
}
