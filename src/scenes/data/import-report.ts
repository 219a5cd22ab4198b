import type { ImportReport } from '@/feeds/opml/import-report'
import { SHOWS } from '@/registry/samples'

export const IMPORT_REPORT: ImportReport = {
  fromLabel: '从苹果播客搬过来',
  total: 40,
  groups: [
    {
      outcome: 'subscribed',
      count: 31,
      shows: [
        { title: SHOWS.yurutto, art: { art: 'cover.yurutto' } },
        { title: SHOWS.tonari, art: { art: 'cover.tonari' } },
        { title: SHOWS.kansaiken, art: { art: 'cover.kansaiken' } },
        { title: '朝の5分ニュース', art: { art: 'cover.news5' } },
      ],
    },
    { outcome: 'already', count: 4, shows: [] },
    {
      outcome: 'unavailable',
      count: 3,
      shows: [
        { title: 'ひとりごとラジオ', reason: '只在 Spotify 上' },
        { title: '朝の5分トーク', reason: '只在 Voicy 上' },
        { title: '夜ふかし雑談', reason: '没找到公开地址' },
      ],
    },
    {
      outcome: 'broken',
      count: 1,
      shows: [{ title: '週末のんびりラジオ', reason: '地址失效了' }],
    },
    { outcome: 'notJa', count: 1, shows: [{ title: 'Daily English Talk', reason: '英语节目' }] },
  ],
}
