import { ITEM } from '@/core/state/demo-ids'
import { P } from '../demo-hits'
import { cueOf, style } from '../fixture-builders'
import type { DemoStudy } from './study'

/** The line shown in the scenes comes first. */
export const STUDY_EP57: DemoStudy = {
  itemKey: ITEM.ep57,
  cues: [
    cueOf({
      index: 142,
      at: '21:07',
      blocks: [
        ['てめえ、'],
        ['なに', '何'],
        ['やってんだよ'],
        ['って、'],
        ['てんちょうに', '店長に'],
        ['どなられた', '怒鳴られた'],
        ['んす'],
        ['よ。'],
      ],
      zh: '店长冲我吼：你小子，搞什么名堂！',
      hits: [P.temee, [P.ten, 'やってん'], P.tte, [P.su, 'たんす']],
      styles: [style('ranbo'), style('dansei'), style('futsu')],
    }),
    cueOf({
      index: 143,
      at: '21:12',
      text: 'しょにちで それは、しんどい。',
      kanjiLine: '初日でそれは、しんどい。',
      hits: [P.shindoi],
    }),
    cueOf({
      index: 141,
      at: '21:03',
      text: 'その みせ、なんで やめたの？',
      kanjiLine: 'その店、なんで辞めたの？',
      hits: [P.nande],
    }),
  ],
}
