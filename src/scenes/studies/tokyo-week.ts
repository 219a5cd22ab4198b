import { ITEM } from '@/core/state/demo-ids'
import { P } from '../demo-hits'
import { cueOf, style } from '../fixture-builders'
import type { DemoStudy } from './study'

export const STUDY_TOKYO_WEEK: DemoStudy = {
  itemKey: ITEM.tokyoWeek,
  cues: [
    cueOf({
      index: 54,
      at: '4:00',
      until: '4:03',
      text: 'かいしゃから、かえって きました。',
      kanjiLine: '会社から、帰ってきました。',
    }),
    cueOf({
      index: 55,
      at: '4:03',
      until: '4:06',
      text: 'さて、れいぞうこを あけます。',
      kanjiLine: 'さて、冷蔵庫を開けます。',
    }),
    cueOf({ index: 56, at: '4:06', until: '4:09', text: 'はい、このとおり。' }),
    cueOf({
      index: 57,
      at: '4:09',
      until: '4:12',
      text: 'これいじょう、なにも はいりません。',
      kanjiLine: 'これ以上、何も入りません。',
    }),
    cueOf({
      index: 58,
      at: '4:12',
      until: '4:17',
      text: 'きのう スーパーで めっちゃ かいすぎちゃって、れいぞうこ パンパンなんだよね。',
      blocks: [
        ['きのう', '昨日'],
        ['スーパーで'],
        ['めっちゃ'],
        ['かいすぎ', '買いすぎ'],
        ['ちゃって、'],
        ['れいぞうこ', '冷蔵庫'],
        ['パンパン'],
        ['なんだよね。'],
      ],
      zh: '昨天在超市一不小心买太多了，冰箱塞得满满当当。',
      hits: [P.meccha, P.chatte, [P.n2, 'んだよね']],
      styles: [style('futsu')],
    }),
    cueOf({ index: 59, at: '4:17', until: '4:20', text: 'とくに、これ。' }),
    cueOf({ index: 60, at: '4:20', until: '4:24', text: 'この こんにゃく、いつのだろう。' }),
    cueOf({ index: 61, at: '4:24', until: '4:27', text: 'とりあえず、カレーに します。' }),
    cueOf({
      index: 62,
      at: '4:27',
      until: '4:31',
      text: 'カレーなら、だいたい なんとか なります。',
    }),
  ],
}
