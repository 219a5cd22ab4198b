import type { ParsedFeed } from '@/core/db/parsed-feed'
import { FETCH_MS } from '@/core/net/get-text'
import { http } from '@/platform/http'
import { BROWSE_URL } from '@/youtube/addresses'
import { type ChannelListing, channelToFeed } from '@/youtube/channel-feed'
import { readChannelPage } from '@/youtube/channel-page'

// Reads a channel as the site's own page does, for the times when the channel's feed fails. It
// takes one request; the library for it would make the app half as big again.

/** In English, since ages come in words: "3 days ago". */
const CLIENT = { clientName: 'WEB', clientVersion: '2.20260623.01.00', hl: 'en', gl: 'JP' }

const VIDEOS_TAB = 'EgZ2aWRlb3PyBgQKAjoA'

export async function youtubeChannel(channelId: string): Promise<ChannelListing> {
  const answer = await http.fetch(BROWSE_URL, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ context: { client: CLIENT }, browseId: channelId, params: VIDEOS_TAB }),
    timeoutMs: FETCH_MS,
  })
  const channel = answer.ok ? readChannelPage(channelId, await answer.json()) : null
  if (!channel) throw new Error(`No channel ${channelId}: status ${answer.status}`)
  return channel
}

export const youtubeChannelFeed = async (
  channelId: string,
  now = Date.now(),
): Promise<ParsedFeed> => channelToFeed(await youtubeChannel(channelId), now)
