import type { StudyCue } from '@/analysis/item-study'
import { ITEM } from '@/core/state/demo-ids'
import { P } from '../demo-hits'
import { cueOf, style } from '../fixture-builders'
import { MOVING_DAY } from './shitamachi-2'
import type { DemoStudy } from './study'

/** The line on the player's main screens. It has its own end, because a pause follows. */
const SHOWCASE = cueOf({
  index: 86,
  at: '12:48',
  until: '12:55',
  text: 'さそって くれるんは めっちゃ うれしいねんけど、まあ、かんがえとくわ。',
  blocks: [
    ['さそってくれる', '誘ってくれる'],
    ['んは'],
    ['めっちゃ'],
    ['うれしい', '嬉しい'],
    ['ねんけど、'],
    ['まあ、'],
    ['かんがえとく', '考えとく'],
    ['わ。'],
  ],
  zh: '你来约我，我特别高兴。不过嘛，我考虑考虑吧。',
  hits: [P.n, P.meccha, P.nen, P.toku],
  subtext: {
    ruleId: 'subtext.polite.kangaete-oku',
    text: '考えとく',
    gist: '多半是委婉拒绝，别当真等回信',
  },
})

const CUES = [
  // The speakers discuss and quote a scene from the demo's local video.
  cueOf({
    index: 50,
    at: '10:25',
    text: 'で、きのうの ドラマ、みた？',
    kanjiLine: 'で、昨日のドラマ、見た？',
    hits: [P.de],
  }),
  cueOf({
    index: 51,
    at: '10:28',
    text: 'みた みた。ほんま わらった。',
    kanjiLine: '見た見た。ほんま笑った。',
    hits: [P.honma],
  }),
  cueOf({
    index: 52,
    at: '10:31',
    text: 'なんで？どの ばめん？',
    kanjiLine: 'なんで？どの場面？',
    hits: [P.nande],
  }),
  cueOf({
    index: 53,
    at: '10:34',
    text: 'しゅじんこうが ひっこしの ひを まちがえたんや。',
    kanjiLine: '主人公が引っ越しの日を間違えたんや。',
    hits: [[P.n, 'たんや'], P.ya],
  }),
  cueOf({
    index: 54,
    at: '10:39',
    text: 'あさから ずっと、そとで まつのは しんどい。',
    kanjiLine: '朝からずっと、外で待つのはしんどい。',
    hits: [P.shindoi],
  }),
  cueOf({
    index: 55,
    at: '10:43',
    ...MOVING_DAY.evening,
    blocks: [['もう'], ['ゆうがたやで', '夕方', '夕方やで'], ['。'], ['あかんわ。']],
    zh: '都傍晚了啊，这可不行。',
    styles: [style('kansai'), style('futsu')],
  }),
  cueOf({ index: 56, at: '10:48', ...MOVING_DAY.movers }),
  cueOf({ index: 57, at: '10:52', ...MOVING_DAY.tomorrow }),
  cueOf({
    index: 58,
    at: '10:57',
    text: 'わたしも おなじ こと、やるかも。',
    kanjiLine: '私も同じこと、やるかも。',
    hits: [P.kamo],
  }),
  cueOf({
    index: 59,
    at: '11:01',
    text: 'で、ふたりは はこの うえで なべを したんや。',
    kanjiLine: 'で、二人は箱の上で鍋をしたんや。',
    hits: [P.de, [P.n, 'たんや'], P.ya],
  }),
  cueOf({
    index: 60,
    at: '11:06',
    text: 'いい はなしじゃん。',
    kanjiLine: 'いい話じゃん。',
    hits: [P.jan],
  }),
  cueOf({
    index: 61,
    at: '11:09',
    until: '11:13',
    text: 'ともだちやねん。なべ ひとつで チャラや。',
    kanjiLine: '友だちやねん。鍋ひとつでチャラや。',
    hits: [P.yanen, [P.ya, 'チャラや']],
  }),

  cueOf({
    index: 67,
    at: '11:29',
    text: 'しゃあないやろ、からだ バキバキやねん。',
    kanjiLine: 'しゃあないやろ、体バキバキやねん。',
    zh: '没办法嘛，我浑身又酸又僵的。',
    hits: [P.shaanai, P.yaro, P.yanen],
  }),
  cueOf({
    index: 73,
    at: '11:54',
    text: 'ジム、まだ つづいてんの？',
    kanjiLine: 'ジム、まだ続いてんの？',
    zh: '健身房，你还在坚持去吗？',
    hits: [P.ten],
  }),
  cueOf({
    index: 77,
    at: '12:10',
    text: 'いつも みっかぼうずやねん。',
    kanjiLine: 'いつも三日坊主やねん。',
    zh: '我总是三天打鱼，两天晒网嘛。',
    hits: [P.yanen],
  }),

  // How to decline an invitation in Osaka.
  cueOf({
    index: 80,
    at: '12:21',
    text: 'ねえ、おおさかの ひとに さそわれたら、どう ことわる？',
    kanjiLine: 'ねえ、大阪の人に誘われたら、どう断る？',
    hits: [P.nee],
  }),
  cueOf({
    index: 81,
    at: '12:25',
    text: 'にちようの あさは みんなで はしってるねん。',
    blocks: [
      ['にちようの', '日曜の'],
      ['あさは', '朝は'],
      ['みんなで'],
      ['はしってる', '走ってる'],
      ['ねん。'],
    ],
    zh: '星期天早上，我们大家一起跑步呢。',
    hits: [P.teru, P.nen],
  }),
  cueOf({
    index: 82,
    at: '12:29',
    text: 'めっちゃ けんこうてきじゃん。',
    kanjiLine: 'めっちゃ健康的じゃん。',
    hits: [P.meccha, P.jan],
  }),
  cueOf({
    index: 83,
    at: '12:33',
    text: 'それで、かいしゃの せんぱいも さそったんや。',
    kanjiLine: 'それで、会社の先輩も誘ったんや。',
    hits: [[P.n, 'たんや'], P.ya],
  }),
  cueOf({
    index: 84,
    at: '12:38',
    text: 'わたしなら、ふたつへんじで さんかしちゃう。',
    kanjiLine: '私なら、二つ返事で参加しちゃう。',
    hits: [P.chau],
  }),
  cueOf({
    index: 85,
    at: '12:43',
    text: 'ところが、せんぱいの へんじは こう。',
    kanjiLine: 'ところが、先輩の返事はこう。',
  }),
  SHOWCASE,
  cueOf({ index: 87, at: '12:55', text: 'おっ、これは いけそうじゃん！', hits: [P.jan] }),
  cueOf({ index: 88, at: '12:58', text: 'ざんねん、はずれです。' }),
  cueOf({ index: 89, at: '13:01', text: 'えっ、だめなの？' }),
  cueOf({
    index: 90,
    at: '13:04',
    until: '13:08',
    text: 'しゃあない、これは もう おことわりやで。',
    hits: [P.shaanai, P.yade],
  }),
]

/** Extends a line to the beginning of the next one, unless that is missing here. */
const untilNext = (cue: StudyCue, place: number, cues: readonly StudyCue[]): StudyCue => {
  const next = cues[place + 1]
  return cue !== SHOWCASE && next?.index === cue.index + 1 ? { ...cue, end: next.begin } : cue
}

export const STUDY_EP128: DemoStudy = { itemKey: ITEM.ep128, cues: CUES.map(untilNext) }
