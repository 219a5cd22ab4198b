import { featuredOf } from '../../src/feeds/recs/featured'
import { serve } from './file'
import { studioFeed } from './studio'
import type { Sites } from './world'

/** Feeds of the shows that the app recommends, so that no test requests the real ones. */
export const featured: Sites = Object.fromEntries(
  featuredOf('ja')
    .filter(({ kind }) => kind !== 'youtube')
    .map(({ url, title }) => {
      const { host, pathname } = new URL(url)
      const feed = studioFeed({ show: title, episodes: 1 })
      return [host + pathname, serve(Buffer.from(feed), 'application/rss+xml; charset=utf-8')]
    }),
)
