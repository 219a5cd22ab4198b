import { SHOW, SRC } from '@/core/state/demo-ids'
import type { ArtSource } from '@/design/art/art-spec'
import { FOUND, SHOWS } from '@/registry/samples'

/** A show in the podcast directory. */
export type CatalogShow = {
  key: string
  title: string
  art: ArtSource
  level?: string
  tags: string[]
  frequency?: string
  itemCount?: number
  /** Position in the directory's chart. */
  rank?: number
  /** Key of its source, if it is subscribed. */
  sourceKey?: string
}

export const CATALOG: CatalogShow[] = [
  {
    key: SHOW.yurutto,
    title: SHOWS.yurutto,
    art: { art: 'cover.yurutto' },
    level: 'N3',
    tags: ['学习者向', '慢速闲聊'],
    frequency: '每周一期',
    sourceKey: SRC.yurutto,
  },
  {
    key: SHOW.tonari,
    title: SHOWS.tonari,
    art: { art: 'cover.tonari' },
    level: 'N3',
    tags: ['两人闲聊'],
    frequency: '每周两期',
    sourceKey: SRC.tonari,
  },
  {
    key: SHOW.kansaiken,
    title: SHOWS.kansaiken,
    art: { art: 'cover.kansaiken' },
    level: 'N3',
    tags: ['关西腔多', '每期 20 分'],
    sourceKey: SRC.kansaiken,
  },
  {
    key: SHOW.kansaiben,
    title: '関西弁で話そう',
    art: { art: 'cover.kansaiben' },
    tags: ['关西腔'],
    frequency: '每周两期',
    itemCount: 312,
    rank: 1,
  },
  {
    key: SHOW.obachan,
    title: '大阪のおばちゃんラジオ',
    art: { art: 'cover.obachan' },
    tags: ['闲聊'],
    frequency: '每周一期',
    itemCount: 88,
    rank: 2,
  },
  {
    key: SHOW.kansaijin,
    title: '関西人の東京生活',
    art: { art: 'cover.kansaijin' },
    tags: ['关西腔'],
    frequency: '不定期',
    rank: 3,
  },
  {
    key: SHOW.otona,
    title: FOUND.podcast.title,
    art: { art: 'cover.otona' },
    tags: ['闲聊'],
    frequency: '每周一期',
    itemCount: 212,
  },
  {
    key: SHOW.dokushokai,
    title: '眠れない夜の読書会',
    art: { art: 'cover.dokushokai' },
    tags: [],
  },
  {
    key: SHOW.ekimae,
    title: '駅前日記',
    art: { char: '駅', bg: '#3F4B43', fg: '#E8EEE6', shape: 'square' },
    tags: [],
  },
]
