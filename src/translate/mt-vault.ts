import { secureStore } from '@/platform/secure-store'
import type { ConfigVault } from './translator'

const CONFIG = 'translate-config'
const DEFAULTED = 'translate-defaulted'

function parsed(text: string | null): unknown {
  try {
    return text ? JSON.parse(text) : null
  } catch {
    return null
  }
}

/** Keeps the settings of machine translation, a service's key among them. */
export function createVault(): ConfigVault {
  // Read once. A failed read is forgotten, so that the next one tries again.
  let loaded: Promise<unknown> | null = null
  return {
    get() {
      loaded ??= secureStore.get(CONFIG).then(parsed, error => {
        loaded = null
        throw error
      })
      return loaded
    },
    async set(config) {
      await secureStore.set(CONFIG, JSON.stringify(config))
      loaded = Promise.resolve(config)
    },
  }
}

/**
 * Whether the app has already decided once if translation starts switched on. Where that can't be
 * read, it may have: the user's own choice since then must not be overruled.
 */
export const wasDefaulted = (): Promise<boolean> =>
  secureStore.get(DEFAULTED).then(
    value => value === '1',
    () => true,
  )

export const markDefaulted = (): Promise<void> => secureStore.set(DEFAULTED, '1')
