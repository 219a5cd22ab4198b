import { createStore } from '@/core/state/create-store'
import { captionsUrl, needsToken } from './addresses'

// YouTube's own player can always load captions, because it adds a `pot` token to their URL. On
// platforms where the app sees a page's requests, it runs that player in a hidden web view and
// reads the URL from its request.

/** The video that the hidden player is playing. */
export const useUnseenPlayer = createStore<{ videoId: string | null }>(
  'youtube.unseenPlayer',
  () => ({ videoId: null }),
)

/** Long enough for an ad before the video. */
const MAX_WAIT_MS = 45_000

let take: (url: string | null) => void = () => {}

/** Call this with every caption URL that the hidden player requests. */
export function hearCaptionsUrl(address: string): void {
  const url = captionsUrl(address)
  if (url && !needsToken(url)) take(url)
}

/** Returns the URL from which the hidden player loads captions, or null if it requests none. */
export async function captionsUrlOfPlayer(
  videoId: string,
  signal: AbortSignal,
): Promise<string | null> {
  const heard = new Promise<string | null>(resolve => {
    take = resolve
  })
  const giveUp = () => take(null)
  const timer = setTimeout(giveUp, MAX_WAIT_MS)
  signal.addEventListener('abort', giveUp)
  useUnseenPlayer.setState({ videoId })
  try {
    return await heard
  } finally {
    clearTimeout(timer)
    signal.removeEventListener('abort', giveUp)
    useUnseenPlayer.setState({ videoId: null })
  }
}
