type Show = { title: string; home: string; description: string; author: string; cover: string }

/** Returns the feed of a Japanese show, as the common podcast hosts write it. */
export const showFeed = (
  { title, home, description, author, cover }: Show,
  items: readonly string[],
  more = '',
) => `<?xml version="1.0" encoding="UTF-8"?>
<rss version="2.0" xmlns:itunes="http://www.itunes.com/dtds/podcast-1.0.dtd" xmlns:content="http://purl.org/rss/1.0/modules/content/" xmlns:podcast="https://podcastindex.org/namespace/1.0">
  <channel>
    <title>${title}</title>
    <link>${home}</link>
    <description>${description}</description>
    <language>ja</language>
    <itunes:author>${author}</itunes:author>
    <itunes:image href="${cover}"/>
    ${more}
    ${items.join('')}
  </channel>
</rss>`
