import { requireNativeModule } from 'expo'
import { onFront } from '../app-state'
import { together } from '../together'
import type { Shares } from './types'

type Native = {
  /** Returns what has opened the app or brought it to the foreground, once. */
  take(): { text: string | null; title: string | null } | null
}

const sharing = requireNativeModule<Native>('Sharing')

export const shares: Shares = {
  listen(listener) {
    function take() {
      const { text, title } = sharing.take() ?? {}
      if (text) listener({ text, title: title ?? undefined })
    }
    const early = setTimeout(take)
    // Sharing brings the app to the foreground.
    return together(onFront(take), () => clearTimeout(early))
  },
}
