type Show = {
  title: string
  lang?: string
  home?: string
  description?: string
  author?: string
  cover?: string
}

const element = (name: string, text?: string) => (text ? `<${name}>${text}</${name}>` : '')

/** Returns the feed of a show, in Japanese by default, as the common podcast hosts write it. */
export const showFeed = (
  { title, lang = 'ja', home, description, author, cover }: Show,
  items: readonly string[],
  more = '',
) => `<?xml version="1.0" encoding="UTF-8"?>
<rss version="2.0" xmlns:itunes="http://www.itunes.com/dtds/podcast-1.0.dtd" xmlns:content="http://purl.org/rss/1.0/modules/content/" xmlns:podcast="https://podcastindex.org/namespace/1.0">
  <channel>
    <title>${title}</title>
    ${element('link', home)}
    ${element('description', description)}
    <language>${lang}</language>
    ${element('itunes:author', author)}
    ${cover ? `<itunes:image href="${cover}"/>` : ''}
    ${more}
    ${items.join('')}
  </channel>
</rss>`

export type Episode = {
  id: string
  title?: string
  /** URL of the audio. */
  sound: string
  /** URL of the subtitles, in the SubRip format. */
  subtitles?: string
  /** Further elements. */
  more?: string
}

/** Returns an episode for `showFeed`. */
export const episodeItem = ({ id, title = id, sound, subtitles, more = '' }: Episode) => `<item>
      <title>${title}</title>
      <guid isPermaLink="false">${id}</guid>
      <enclosure url="${sound}" length="1" type="audio/mpeg"/>
      ${subtitles ? `<podcast:transcript url="${subtitles}" type="application/x-subrip"/>` : ''}
      ${more}
    </item>`

/** Returns SubRip subtitles in which each line, of up to ten, lasts a second. */
export const subtitlesOf = (lines: readonly string[]) =>
  lines.map((line, i) => `${i + 1}\n00:00:0${i},000 --> 00:00:0${i},900\n${line}\n`).join('\n')
