import { hasKanji, isTagged, type Token } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'
import { type GlossTable, inChineseCharacters } from './words'

const PEOPLE: readonly [kind: string, label: string][] = [
  ['名詞-固有名詞-人名-姓', '姓'],
  ['名詞-固有名詞-人名-名', '名字'],
  ['名詞-固有名詞-人名', '人名'],
]
const PLACE = '名詞-固有名詞-地域'
/** 早稲田大学, 東芝 and 江ノ島, but not スタバ. */
const IN_KANJI = /^[一-龥々ヶノ]+$/

/**
 * Whether the word is a name here. 森さん isn't a forest, 山本 is hardly ever the foot of a mountain,
 * and みお is hardly ever a waterway. But さくら alone can be the tree.
 */
export const isUsedAsName = (
  tokens: readonly Token[],
  { lemma, posDetail, tokenStart, tokenEnd }: Word,
  isCommonWord: boolean,
) =>
  PEOPLE.some(([kind]) => posDetail.startsWith(kind)) &&
  ((hasKanji(lemma) ? lemma.length > 1 && posDetail.endsWith('姓') : !isCommonWord) ||
    // 前島密
    (posDetail.endsWith('名') && isTagged(tokens[tokenStart - 1], '名詞-固有名詞-人名-姓')) ||
    /^(?:さん|くん|君|ちゃん|様|さま|氏|先生|選手|監督|部長|課長|社長)$/.test(
      tokens[tokenEnd]?.surface ?? '',
    ))

/** Writes a name in Chinese characters: 渡辺 is 渡边（姓）. */
export function nameInChinese({ lemma, posDetail }: Word, table: GlossTable): string[] {
  const [, label] = PEOPLE.find(([kind]) => posDetail.startsWith(kind)) ?? []
  const isPlace = posDetail.startsWith(PLACE)
  const isOther = posDetail.startsWith('名詞-固有名詞') && IN_KANJI.test(lemma)
  if (!label && !isPlace && !isOther) return []
  if (!hasKanji(lemma)) return [label ? '人名' : '地名']
  const name = inChineseCharacters(lemma, table).replace('ノ', '之').replace('ヶ', '')
  return [label ? `${name}（${label}）` : name]
}
