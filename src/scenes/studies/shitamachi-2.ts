import { ITEM } from '@/core/state/demo-ids'
import { P } from '../demo-hits'
import { cueOf } from '../fixture-builders'
import type { DemoStudy } from './study'

/** A scene that the demo podcast quotes. */
export const MOVING_DAY = {
  evening: {
    text: 'もう ゆうがたやで。あかんわ。',
    kanjiLine: 'もう夕方やで。あかんわ。',
    hits: [P.yade, P.akan],
  },
  movers: {
    text: 'マジ？ぎょうしゃは きょう くる はずだったのに。',
    kanjiLine: 'マジ？業者は今日来るはずだったのに。',
    hits: [P.maji],
  },
  tomorrow: {
    text: 'あ……ひっこし、あしたやねん。',
    kanjiLine: 'あ……引っ越し、明日やねん。',
    hits: [P.yanen],
  },
}

/** The line shown in the scenes comes first. */
export const STUDY_SHITAMACHI_2: DemoStudy = {
  itemKey: ITEM.shitamachi2,
  cues: [
    cueOf({
      index: 168,
      at: '12:30',
      ...MOVING_DAY.movers,
      blocks: [
        ['マジ？'],
        ['ぎょうしゃは', '業者は'],
        ['きょう', '今日'],
        ['くる', '来る'],
        ['はず'],
        ['だったのに。'],
      ],
      zh: '真的假的？搬家公司明明说好今天来的……',
      subtext: {
        ruleId: 'subtext.noni',
        text: 'のに',
        gist: '没说完的是不满或可惜：「本来……的」',
      },
    }),
    cueOf({ index: 169, at: '12:35', ...MOVING_DAY.tomorrow }),
    cueOf({ index: 167, at: '12:26', ...MOVING_DAY.evening }),
  ],
}
