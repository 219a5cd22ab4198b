import type { TokenFix } from './token-fix'

// Words that are hardly ever anything else. The tokenizer splits them where a sentence begins
// without punctuation before it.

const TORN = {
  接続詞: [
    '外で食べる それ|と|も 作る',
    '寒い それ|なら 帰ろう',
    '分かってる それ|でも 好き',
    'みんないる それ|で|は 始めよう',
    'そろそろ帰る じゃ|あ また',
    '好きだ なぜ|なら 楽しい',
  ],
  感動詞: [
    '朝だ さ|あ 起きて',
    'いただきます う|わ すごい',
    '開けます う|わあ すごい',
    '開けます う|わー すごい',
    '一万円 え|え そんなに',
    '来ますか いい|え 行きません',
    '行く ね|え ちょっと',
    '皆さん よう|こそ',
  ],
  副詞: [
    '買った そんな|に もういらない',
    '見た あんな|に 大きいの',
    '買った こんな|に',
    '食べる どんな|に まずくても',
    '帰る お先|に',
    'これ も|しかして 手作り？',
    '三十分待って やっ|と 入れた',
    '静かで とて|も よかった',
    '怒るな たか|が ゲーム',
    '俺 たしか|に 言った',
    '食べたい 無性|に',
    'あの店 二|度|と 行かない',
    '払った いくら|か',
  ],
  名詞: [
    'いえいえ 本|当 大丈夫',
    '薬 食|後 に飲む',
    'お飲み物 いか|が しますか',
    '知らないでしょ、 あん|た 。',
    '誰だ おめ|え',
    '私 か|か|と 痛い',
    '手を洗って おい|で',
  ],
} as const

export const SPLIT_WORDS: readonly TokenFix[] = Object.entries(TORN).flatMap(([pos, lines]) =>
  lines.map((line): TokenFix => {
    const torn = line.split(' ').find(part => part.includes('|'))!
    return [
      torn.replaceAll('|', ' '),
      `${torn.replaceAll('|', '')} ${pos}`,
      line.replaceAll(/[ |]/g, ''),
    ]
  }),
)
