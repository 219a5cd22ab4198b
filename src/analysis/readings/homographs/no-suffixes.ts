import { isTagged, type Lexicon, type Token } from '../../tokens'
import { wordOf } from '../cuts/recut'
import { changeEach } from '../rule'
import { isPredicate, wordsOf } from './homograph'

const ALSO_SUFFIXES = wordsOf(
  '兄 国 坂 城 墓 外 家 岸 店 旗 星 板 柱 橋 歌 汁 池 油 波 犬 玉 畑 皮 神 種 箱 粉 紙 網 罪 羽 船 草 薬 虫 街 袋 道 酒 ' +
    '鏡 雨 雪 音 風 馬 骨 魚 川 女 物 米 水 金 力 林 港 心 毛 声 車 島 釣り 帰り',
)

/** What no suffix follows: 昔, ここ, ちょっと, この and ？. */
const standsApart = (token: Token | undefined) =>
  token !== undefined &&
  token.surface !== '何' &&
  (/^(?:あと|あり)$/.test(token.surface) || APART.some(tag => isTagged(token, tag)))
const APART = wordsOf(
  '記号-一般 記号-句点 記号-読点 副詞 接続詞 感動詞 フィラー 連体詞 名詞-副詞可能 名詞-代名詞',
)

/** 昔川で泳いだ, ここ風通るね. Where a particle is left out, the dictionary takes nouns for suffixes. */
export const noSuffixes = (line: Token[], lexicon: Lexicon): Token[] =>
  changeEach((token, i, tokens) => {
    if (!isTagged(token, '名詞-接尾') || !ALSO_SUFFIXES.includes(token.surface)) return null
    const next = tokens[i + 1]
    const isNoun =
      isPredicate(next) || next?.pos === '副詞' || /^([がをはもで]|しか)$/.test(next?.surface ?? '')
    return isNoun && standsApart(tokens[i - 1]) ? wordOf(lexicon, token.surface, '名詞-一般') : null
  })(line)
