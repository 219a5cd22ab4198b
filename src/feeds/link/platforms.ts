import { hostOf, isOnHosts } from '@/core/net/host-names'

export type Platform = { key: string; name: string }

const PLATFORMS: (Platform & { hosts: string[] })[] = [
  { key: 'xiaoyuzhou', name: '小宇宙', hosts: ['xiaoyuzhoufm.com', 'xyzfm.space'] },
  { key: 'ximalaya', name: '喜马拉雅', hosts: ['ximalaya.com'] },
  { key: 'lizhi', name: '荔枝', hosts: ['lizhi.fm'] },
  { key: 'spotify', name: 'Spotify', hosts: ['spotify.com'] },
  { key: 'firstory', name: 'Firstory', hosts: ['firstory.me'] },
  { key: 'soundon', name: 'SoundOn', hosts: ['soundon.fm'] },
  { key: 'soundcloud', name: 'SoundCloud', hosts: ['soundcloud.com'] },
]

/** The podcast platform that hosts the URL, or null. */
export function podcastPlatformOf(url: string): Platform | null {
  const host = hostOf(url)
  const platform = host && PLATFORMS.find(({ hosts }) => isOnHosts(host, hosts))
  return platform ? { key: platform.key, name: platform.name } : null
}
