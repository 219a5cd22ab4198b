import { ITEM } from '@/core/state/demo-ids'
import { clock } from '../fixture-builders'

export type CardToken = {
  top: string
  /** Written form below the reading, if it differs. */
  bottom: string | null
  /** Footnote number of the token that the card explains. */
  footnote?: number
  /** Standard form of a colloquial token. */
  to?: string
}

/** A share card. */
export type CardContent = {
  key: string
  rows: CardToken[][]
  zh: string
  /** What is really meant. */
  subtext?: string
  note: string
  origin: { kind: 'line'; itemKey: string; cue: number; positionMs: number } | { kind: 'proverb' }
  /** The note in the ink style. That style also shows the brand, unless `inkBrand` is false. */
  inkQuote: string
  inkBrand?: boolean
  /** Indices of the tokens that begin a line in the ink style. If missing, it keeps the rows. */
  inkBreaks?: number[]
}

const kana = (top: string): CardToken => ({ top, bottom: null })
const kanji = (top: string, bottom: string): CardToken => ({ top, bottom })

export const CARD_CONTENTS: CardContent[] = [
  {
    key: 'card-ep128-086',
    rows: [
      [kanji('さそって', '誘って'), kana('くれる'), kana('ん'), kana('は')],
      [kana('めっちゃ'), kanji('うれしい', '嬉しい'), kana('ねん'), kana('けど、')],
      [kana('まあ、'), { ...kanji('かんがえとく', '考えとく'), footnote: 1 }, kana('わ。')],
    ],
    zh: '你来约我，我特别高兴。不过嘛，我考虑考虑吧。',
    subtext: '多半是委婉拒绝，别当真等回信',
    note: '「とく」是「ておく」说快了：先这么放着，回头再说。',
    origin: { kind: 'line', itemKey: ITEM.ep128, cue: 86, positionMs: clock('12:48') },
    inkQuote: '大阪人说「考えとく」，多半就是不去了。',
    inkBrand: false,
  },
  {
    key: 'card-ep128-077',
    rows: [
      [kana('いつも'), kanji('みっかぼうず', '三日坊主')],
      [{ ...kana('やねん'), footnote: 1, to: 'なんだ' }, kana('。')],
    ],
    zh: '我总是三天打鱼，两天晒网嘛。',
    note: '「三日坊主」：出家三天就还俗的和尚，指做事没长性的人。',
    origin: { kind: 'line', itemKey: ITEM.ep128, cue: 77, positionMs: clock('12:10') },
    inkQuote: '出家三天就还俗的和尚，说的就是我。',
    inkBreaks: [1],
  },
  {
    key: 'card-proverb-ishi',
    rows: [
      [
        kanji('いし', '石'),
        kana('の'),
        kanji('うえ', '上'),
        kana('にも'),
        kanji('さんねん', '三年'),
      ],
    ],
    zh: '冰冷的石头，坐上三年也会暖。',
    note: '再难的事，坚持下去总会有结果。',
    origin: { kind: 'proverb' },
    inkQuote: '再难的事，坚持下去总会有结果。',
  },
]

export type ShareCard = { contentKey: string; moreStyles: number }

export const SHARE_CARD: ShareCard = { contentKey: 'card-ep128-086', moreStyles: 4 }
