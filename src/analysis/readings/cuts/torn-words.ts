import type { Miscut } from './recut'

// Words that are hardly ever anything else. The tokenizer tears them where a sentence begins and no mark
// stands before it: 外で食べるそれとも作る.

const TORN = {
  接続詞: 'それ|と|も それ|なら それ|でも それ|で|は じゃ|あ なぜ|なら',
  感動詞: 'さ|あ う|わ う|わあ う|わー う|おお え|え い|いえ いい|え ね|え よう|こそ',
  副詞: 'そんな|に あんな|に こんな|に どんな|に お先|に も|しかして ず|っ|と やっ|と とて|も たか|が た|ぶん たしか|に 無性|に 二|度|と なんで|も いくら|か',
  名詞: '本|当 食|後 いか|が あん|た おめ|え か|か|と おい|で',
} as const

export const TORN_WORDS: readonly Miscut[] = Object.entries(TORN).flatMap(([pos, words]) =>
  words
    .split(' ')
    .map((word): Miscut => [word.replaceAll('|', ' '), `${word.replaceAll('|', '')} ${pos}`]),
)
