import { createStore } from '@/core/state/create-store'
import { captionsUrl, needsMark } from './addresses'

// The site's player can always show captions: it marks the addresses that it asks. Where the app can
// see what a page asks for, it lets such a player run unseen, and learns the address from it.

/** The video that such a player plays now. */
export const useUnseenPlayer = createStore<{ videoId: string | null }>(
  'youtube.unseenPlayer',
  () => ({ videoId: null }),
)

/** There can be an advertisement first. */
const MAX_WAIT_MS = 45_000

let take: (url: string | null) => void = () => {}

/** Told of each address that the player asks for captions. */
export function hearCaptionsUrl(address: string): void {
  const url = captionsUrl(address)
  if (url && !needsMark(url)) take(url)
}

/** The address from which the player gets captions of the video; null when it asks for none. */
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
