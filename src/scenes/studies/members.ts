import { ITEM } from '@/core/state/demo-ids'
import { cueOf } from '../fixture-builders'
import type { DemoStudy } from './study'

/** The article's summary. The site shows the rest only to its members. */
export const STUDY_MEMBERS: DemoStudy = {
  itemKey: ITEM.members,
  cues: [
    cueOf({
      index: 1,
      blocks: [
        ['よあけまえの', '夜明け前の'],
        ['だいどころで', '台所で'],
        ['ゆをわかす', '湯を沸かす'],
        ['おとが', '音が'],
        ['する。'],
      ],
    }),
    cueOf({
      index: 2,
      blocks: [
        ['まどから', '窓から'],
        ['みえる', '見える'],
        ['まちは', '町は'],
        ['まだ'],
        ['ねむっている', '眠っている'],
        ['。'],
      ],
    }),
  ],
}
