import { isTagged, type Token } from '@/analysis/tokens'
import { type GlossTable, kindKey } from './words'

// 母に, 夏に, 取りに and 静かに: what particles say depends on what they stand behind.

const TIME = new RegExp(
  `(?:${[
    '(?:[\\d０-９〇一二三四五六七八九十百千何数幾]|半(?!分))+(?:年|月|日|時|分|秒|週|週間|時間|世紀|か月|ヶ月|カ月|[回度日年週周]目|時半|日間|歳|才|代|限)',
    '(?:[時日分年昼午]|朝)(?:過|す)ぎ|(?:午前|午後|日|週|月|年|今|途|夜|真夜|一日)(?:中|じゅう)|期間|時期|時代|時間|時刻|時点|世紀|年度|季節|シーズン|瞬間|間際|まぎわ|合間|最中|直前|直後|[みりた休連年月週夏冬春]明け|(?<![結始顛])末|終わり|タイム|隙|すき|同時|頃|(?<!と)ころ|ごろ|(?<!ご)とき|(?<!同)時|(?<![一-龥])際|折|たび|[今年毎]度|曜日?',
    '朝|昼|夜|晩|夕方|夕暮れ|日暮れ|夜明け|明け方|未明|早朝|深夜|正午|午前|午後|食前|食後|寝る前|放課後|休日|平日|祝日|週末|月末|年末|年始|月初|年明け|正月|お盆|クリスマス|誕生日|記念日|命日|連休|[春夏秋冬昼]休み|休み時間',
    '今度|次回|前回|初回|毎回|最初|最後|初め|はじめ|途中|帰り道?|行き|翌日|翌朝|翌年|翌週|当日|前日|後日|同日|同年|昔|大昔|過去|将来|未来|老後|晩年|[春夏秋冬]|(?<![朝夕毎])日|昨[日年夜]|今[日月年夜朝晩]|明日|先[月週]|来[月週年春]|去年',
    '(?:[るうくぐすつぬぶむただ]|寝る|(?:\\d|年|月|日|時|時間|分|週間)(?:以上|ほど|くらい|近くも?|も)?|(?:[食式会戦業習験雨合画春夏秋冬]|本番)の?|出発の|(?:ライブ|本番|コンサート|テスト|レッスン|オープン|デート|スタート)の?|結婚の?|開店|閉店|発売|直|以)(?:前|まえ)|(?:た|の|日|時間|分|年|月|週間|授業|仕事|練習|食事|卒業|放送|結婚|[死直以])後|(?<![背前])後|[そこ]の[前間]|(?:る|た|い|年|日|時間|分|[日年夏冬]の|留守の|休みの)間|あと|[いるたの]うち',
    '子供の頃|学生時代|現在|以来|以降|以内|[年月週日間]内|前半|後半|冒頭|[初中終]盤|[上中下]旬|一瞬|(?:遅|早)く|段階|機会|日没|日の出|閉館|開館|締め切り|期限',
  ].join('|')})$`,
)

/** 運転中, 食事の前 */
const isDuring = (tokens: readonly Token[], at: number) => {
  const before = tokens[at - 1]!.surface
  return (
    (before === '中' && isTagged(tokens[at - 2], '名詞-サ変接続')) ||
    /^(?!世界|日本|部屋|学校|全国|真ん|世の|背中|[空水山心連].$).{2,}中$/.test(before) ||
    (/^(?:前|後|あと|途中)$/.test(before) && isTagged(tokens[at - 3], '名詞-サ変接続'))
  )
}

const PART_OF_NOUN = /^(?:名詞|接頭詞)/

const textFrom = (tokens: readonly Token[], start: number, end: number) =>
  tokens
    .slice(start, end)
    .map(({ surface }) => surface)
    .join('')

/** What the noun before a particle names, the more usual first. 料理教室 is a 教室, and シェアハウス a ハウス. */
function kindsOfNoun(table: GlossTable, tokens: readonly Token[], end: number): string[] {
  const last = tokens[end - 1]!
  if (/^名詞-(?:固有名詞|接尾)-人名/.test(last.posDetail)) return ['人']
  if (!PART_OF_NOUN.test(last.posDetail)) return []
  let start = end - 1
  while (start > 0 && end - start < 4 && PART_OF_NOUN.test(tokens[start - 1]!.posDetail)) start--
  const name = textFrom(tokens, start, end)
  const shortest = Math.min(last.surface.length, /[ァ-ヶ]$/.test(name) ? 3 : 2)
  for (let at = 0; at <= name.length - shortest; at++) {
    const kinds = table.get(kindKey(name.slice(at)))
    if (kinds) return kinds
  }
  return isTagged(last, '名詞-固有名詞-地域') ? ['場所'] : []
}

/** The part of speech of に and で, with what it stands behind; null for other words, and behind anything else. */
export function particleKind(
  table: GlossTable,
  tokens: readonly Token[],
  at: number,
): string | null {
  const particle = tokens[at]
  const before = tokens[at - 1]
  if (!before || !isTagged(particle, '助詞-格助詞') || !/^[にで]$/.test(particle!.surface))
    return null
  const kinds = kindsOfNoun(table, tokens, at)
  if (particle!.surface === 'で') return kinds.length > 0 ? `助詞-格助詞-${kinds.join('')}` : null
  if (isTagged(before, '名詞-形容動詞語幹')) return '助詞-副詞化'
  if (kinds[0] === '人') return `助詞-格助詞-人${tokens[at + 1]?.surface === 'は' ? 'は' : ''}`
  if (isTagged(before, '動詞') && !/過ぎ|すぎ/.test(before.surface))
    return `助詞-格助詞-${before.conj === '連用形' ? '目的' : '動詞'}`
  const isTime =
    kinds[0] === '時' ||
    isDuring(tokens, at) ||
    TIME.test(textFrom(tokens, Math.max(0, at - 3), at))
  return isTime ? '助詞-格助詞-時' : null
}
