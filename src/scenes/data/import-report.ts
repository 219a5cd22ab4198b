import type { ArtSource } from '@/design/art/art-spec'
import { SHOWS } from '@/registry/samples'

type Show = { title: string; reason?: string; art?: ArtSource }

const group = <Outcome extends string>(outcome: Outcome, count: number, shows: Show[]) => ({
  outcome,
  count,
  shows,
})

export const IMPORT_REPORT = {
  fromLabel: '从苹果播客搬过来',
  total: 40,
  groups: [
    group('subscribed', 31, [
      { title: SHOWS.yurutto, art: { art: 'cover.yurutto' } },
      { title: SHOWS.tonari, art: { art: 'cover.tonari' } },
      { title: SHOWS.kansaiken, art: { art: 'cover.kansaiken' } },
      { title: '朝の5分ニュース', art: { art: 'cover.news5' } },
    ]),
    group('already', 4, []),
    group('unavailable', 3, [
      { title: 'ひとりごとラジオ', reason: '只在 Spotify 上' },
      { title: '朝の5分トーク', reason: '只在 Voicy 上' },
      { title: '夜ふかし雑談', reason: '没找到公开地址' },
    ]),
    group('broken', 1, [{ title: '週末のんびりラジオ', reason: '地址失效了' }]),
    group('notJa', 1, [{ title: 'Daily English Talk', reason: '英语节目' }]),
  ],
}
