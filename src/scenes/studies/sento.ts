import { ITEM } from '@/core/state/demo-ids'
import { P } from '../demo-hits'
import { cueOf, style } from '../fixture-builders'
import type { DemoStudy } from './study'

export const STUDY_SENTO: DemoStudy = {
  itemKey: ITEM.sento,
  cues: [
    cueOf({
      index: 1,
      blocks: [
        ['きんじょの', '近所の'],
        ['せんとうに', '銭湯に'],
        ['めっちゃ'],
        ['かよってる', '通ってる'],
        ['。'],
      ],
      hits: [P.meccha, P.teru],
    }),
    cueOf({
      index: 2,
      blocks: [
        ['ゆぶねに', '湯船に'],
        ['つかると、'],
        ['しごとのことを', '仕事のことを'],
        ['ぜんぶ', '全部'],
        ['わすれちゃう', '忘れちゃう'],
        ['んだよね。'],
      ],
      zh: '往浴池里一泡，工作上的事就全忘光了。',
      hits: [P.chau, [P.n2, 'んだよね']],
      styles: [style('futsu')],
    }),
    cueOf({
      index: 3,
      blocks: [
        ['ばんだいの', '番台の'],
        ['おばあちゃんは'],
        ['ことしで', '今年で'],
        ['はちじゅうはっさい', '八十八歳'],
        ['。'],
      ],
    }),
    cueOf({
      index: 4,
      blocks: [
        ['じょうれんさんの', '常連さんの'],
        ['すきな', '好きな'],
        ['のみものを', '飲み物を'],
        ['ぜんぶ', '全部'],
        ['おぼえている', '覚えている'],
        ['んだ。'],
      ],
      hits: [[P.n2, 'んだ']],
    }),
    cueOf({
      index: 5,
      blocks: [
        ['ふろあがりは', '風呂上がりは'],
        ['コーヒーぎゅうにゅうを', 'コーヒー牛乳を'],
        ['いっぽん', '一本'],
        ['。'],
      ],
    }),
    cueOf({
      index: 6,
      blocks: [
        ['この'],
        ['いっぽんの', '一本の'],
        ['ために'],
        ['かよってる', '通ってる'],
        ['きもする', '気もする'],
        ['んだよね。'],
      ],
      hits: [P.teru, [P.n2, 'んだよね']],
    }),
  ],
}
