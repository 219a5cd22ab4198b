import { createStore } from '@/core/state/create-store'
import { captionsUrl, needsToken } from './addresses'

// YouTube's own player can always load captions, because it adds a `pot` token to their URL. On
// platforms where the app sees a page's requests, it runs that player in a hidden web view and
// reads the URL from its request.

/** The video that the hidden player is playing. */
export const useHiddenPlayer = createStore<{ videoId: string | null }>(
  'youtube.hiddenPlayer',
  () => ({ videoId: null }),
)

/** Long enough for an ad before the video. */
const MAX_WAIT_MS = 45_000

let resolveUrl: (url: string | null) => void = () => {}

/** Call this with every caption URL that the hidden player requests. */
export function reportCaptionsUrl(address: string): void {
  const url = captionsUrl(address)
  if (url && !needsToken(url)) resolveUrl(url)
}

/** Returns the URL from which the hidden player loads captions, or null if it requests none. */
export async function captionsUrlOfPlayer(
  videoId: string,
  signal: AbortSignal,
): Promise<string | null> {
  const requested = new Promise<string | null>(resolve => {
    resolveUrl = resolve
  })
  const giveUp = () => resolveUrl(null)
  const timer = setTimeout(giveUp, MAX_WAIT_MS)
  signal.addEventListener('abort', giveUp)
  useHiddenPlayer.setState({ videoId })
  try {
    return await requested
  } finally {
    clearTimeout(timer)
    signal.removeEventListener('abort', giveUp)
    useHiddenPlayer.setState({ videoId: null })
  }
}
