import { SHOW, SRC } from '@/core/state/demo-ids'
import type { ArtSource } from '@/design/art/art-spec'
import { FOUND, SHOWS } from '@/registry/samples'

/** The page for adding a subscription. */
export type AddPage = {
  /** The show whose link is in the clipboard. */
  clipboard: string
  /** Genres of the shows in the chart. */
  chartGenres: string[]
}

export const ADD_PAGE: AddPage = {
  clipboard: SHOW.otona,
  chartGenres: ['关西腔', '闲聊', '读书'],
}

export type LatestEntry = {
  title: string
  episodeNo?: number
  durationMin?: number
  readMinutes?: number
}

export type FoundShow = {
  kind: 'podcast' | 'youtube' | 'site' | 'otherLang' | 'already'
  link: string
  title: string
  art: ArtSource
  language: string
  frequency: string
  itemCount?: number
  /** Whether the site's articles can be read in full. */
  fullText?: boolean
  latest: LatestEntry[]
  /** Only set for a show that is already subscribed. */
  sourceKey?: string
}

/** The result for a pasted link. */
export type AddResult = FoundShow | { kind: 'noFeed' | 'broken'; link: string }

export const ADD_RESULTS: AddResult[] = [
  {
    kind: 'podcast',
    link: FOUND.podcast.link,
    title: FOUND.podcast.title,
    art: { art: 'cover.otona' },
    language: 'ja',
    frequency: '每周一期',
    itemCount: 212,
    latest: [
      { title: '終電を逃した夜の過ごし方', episodeNo: 212, durationMin: 38 },
      { title: 'ひとり旅の荷物は軽く', episodeNo: 211, durationMin: 41 },
      { title: '大人になってからの習いごと', episodeNo: 210, durationMin: 35 },
    ],
  },
  {
    kind: 'youtube',
    link: FOUND.youtube.link,
    title: FOUND.youtube.title,
    art: { char: 'こ', bg: '#5A4A6E', fg: '#F1E9F7', shape: 'circle' },
    language: 'ja',
    frequency: '每周一期',
    itemCount: 186,
    latest: [
      { title: '谷中銀座を歩く', durationMin: 14 },
      { title: '雨の日の神保町', durationMin: 11 },
      { title: '早朝の築地', durationMin: 16 },
    ],
  },
  {
    kind: 'site',
    link: FOUND.site.link,
    title: FOUND.site.title,
    art: { char: '路', bg: '#3F4B43', fg: '#E8EEE6', shape: 'square' },
    language: 'ja',
    frequency: '每周两篇',
    fullText: true,
    latest: [
      { title: '朝の喫茶店で出会う人たち', readMinutes: 4 },
      { title: '商店街の古本屋', readMinutes: 6 },
      { title: '路地裏の猫たち', readMinutes: 3 },
    ],
  },
  { kind: 'noFeed', link: FOUND.nofeed.link },
  {
    kind: 'otherLang',
    link: FOUND.lang.link,
    title: FOUND.lang.title,
    art: { art: 'cover.chatcafe' },
    language: 'en',
    frequency: '每周一期',
    itemCount: 98,
    latest: [
      { title: 'Small talk at work', durationMin: 22 },
      { title: 'Ordering coffee like a local', durationMin: 18 },
      { title: 'Weekend plans', durationMin: 20 },
    ],
  },
  {
    kind: 'already',
    link: FOUND.already.link,
    title: SHOWS.yurutto,
    art: { art: 'cover.yurutto' },
    language: 'ja',
    frequency: '每周一期',
    itemCount: 131,
    latest: [
      { title: '新しい部屋の話', episodeNo: 131, durationMin: 26 },
      { title: 'はじめての敬語', episodeNo: 130, durationMin: 31 },
      { title: '関西出身の友だち', episodeNo: 129, durationMin: 24 },
    ],
    sourceKey: SRC.yurutto,
  },
  { kind: 'broken', link: FOUND.broken.link },
]
