/*
 * Lists places where a sentence-opening word or an interjection was cut wrongly, and gives the
 * right words for each. An entry holds the wrong cut with spaces between its tokens, the right
 * words with their tags, an example sentence and, where the cut can also be right, a condition.
 * Conditions look only at the neighbours of the cut: last is the token before it and next the one
 * after, and either is undefined at the edge of the line, hence the optional chaining. The helpers
 * from recut judge whether last ends a sentence or next suits the new word, which keeps homographs
 * such as それ + に as they are.
 */
import {
  isOneOf,
  isOver,
  isPlainEnd,
  isSaying,
  type Miscut,
  opensSentence,
  type Place,
  startsAnew,
} from './recut'

// Words that begin a sentence, and interjections: それで, じゃあ, いいえ.

const isAddition = ({ last, next }: Place) =>
  startsAnew(last) && /^(名詞|形容詞|副詞|連体詞|接頭詞)$/.test(next?.pos ?? '')

/**
 * In every entry both sides spell the same characters, and only the boundaries and tags change:
 * じゃ|あいつ|も|の becomes じゃあ|いつも|の. Keep this when adding one. A cut may stand here more than once
 * with different conditions: だ から is joined at a sentence opening or behind a plain-ending ん, and
 * by a later entry behind そうそう or うんうん. それ に needs a fresh start and then 、 or a word that
 * isAddition accepts: in それに高いし the adjective 高い passes, while the verb in それに乗る fails, as does a
 * line that ends there. An entry without a condition doesn't look at its neighbours at all.
 */
export const CONJUNCTIONS_AND_INTERJECTIONS: readonly Miscut[] = [
  ['しか も', 'しかも 接続詞', '踏まれて、しかも謝られなかった'],
  // No clause begins with the copula だ: 昨日来た。だが、今日は来ない。
  ['だ が', 'だが 接続詞', '試合には負けただが悔いはない', ({ last }) => opensSentence(last)],
  [
    'だ から',
    'だから 接続詞',
    'いつでもできんだから',
    ({ last }) => opensSentence(last) || (isOneOf('ん', last) && isPlainEnd(last)),
  ],
  ['だ けど', 'だけど 接続詞', '行きたいだけど眠い', ({ last }) => opensSentence(last)],
  ['です から', 'ですから 接続詞', '高いです。ですから買いません。', ({ last }) => isOver(last)],
  ['いい えな', 'いいえ 感動詞, な 助動詞 体言接続', '答えはいいえなの？'],
  [
    'それ で',
    'それで 接続詞',
    'そうそうそうそれでなんか急に',
    ({ last, next }) => isOneOf('そう', last) && isOneOf('なんか', next),
  ],
  [
    'それ で',
    'それで 接続詞',
    '暑いよねそれで思い切って、',
    ({ last, next }) => startsAnew(last) && isOneOf('思い切っ 思いきっ 慌て あわて', next),
  ],
  // それで気がすみませんでした is 気が済む, not an apology.
  ...['すみ', 'すい'].map(
    (sorry): Miscut => [
      `${sorry} ませ ん`,
      `${sorry}ません 感動詞`,
      `昨日は${sorry}ませんでした`,
      ({ last, next }) => isOneOf('でし', next) && !isOneOf('が も を に', last),
    ],
  ),
  // また上から電話だ is また + 上 (the boss), not 股上 (the rise of trousers).
  [
    'また上',
    'また 接続詞, 上 名詞-一般',
    '署長、また上から電話です',
    ({ last, next }) => startsAnew(last) && isOneOf('から に へ が の', next),
  ],
  // そういえば昨日さ is "by the way", but そういえばいい is "just say so".
  [
    'そう いえ ば',
    'そういえば 接続詞',
    'そういえば昨日さ',
    ({ next }) => !isOneOf('いい 良い よかっ 良かっ', next),
  ],
  [
    'で です',
    'で 接続詞, です 助動詞 基本形',
    'でですね、最近また',
    ({ last }) => startsAnew(last),
  ],
  [
    'それ と',
    'それと 接続詞',
    'ビールお代わり、それとお新香ね',
    ({ last, next }) =>
      last?.surface === '、' &&
      /^(名詞-一般|接頭詞)/.test(next?.posDetail ?? '') &&
      !isOneOf('同じ 別 逆 反対', next),
  ],
  // ねえやだよ is ねえ + やだ, not 姉や (maid).
  [
    'ねえや だ',
    'ねえ 感動詞, や 名詞-形容動詞語幹, だ 助動詞 基本形',
    'ねえやだよ',
    ({ last }) => !last,
  ],
  [
    'たま に',
    'たまに 副詞',
    'たまにはいいこと言うね',
    ({ last }) => !isOneOf('の を', last) && last?.pos !== '連体詞',
  ],
  [
    'なん だ なん だ',
    'なんだ 感動詞, なんだ 感動詞',
    'なんだなんだ、騒がしいな',
    ({ last }) => startsAnew(last),
  ],
  [
    'なん だ',
    'なんだ 感動詞',
    'なんだ、君か。',
    ({ last, next }) => startsAnew(last) && next?.surface === '、',
  ],
  // 目が覚めてそれから眠れなかった is "after that", but 話はそれからだ is それ + から.
  [
    'それ から',
    'それから 接続詞',
    '目が覚めてそれから眠れなかった',
    ({ next }) => !isOneOf('だ です', next),
  ],
  ['と こごめん', 'とこ 名詞, ごめん 感動詞', '忙しいとこごめんほんと'],
  ['と こごめ ん', 'とこ 名詞, ごめん 感動詞', '寝てるとこごめん'],
  ['のみ なら ず', 'のみならず 接続詞', '安さのみならず'],
  [
    'だ から',
    'だから 接続詞',
    'そうそうだから図面を見せて',
    ({ last }) => isOneOf('そうそう うんうん', last),
  ],
  [
    'それ が',
    'それが 接続詞',
    'それがまあ、三日で慣れてね',
    ({ last, next }) => startsAnew(last) && isOneOf('まあ まぁ ねえ ね さ なんと', next),
  ],
  ['なる ほど', 'なるほど 感動詞', 'あるなるほどね', ({ last }) => startsAnew(last)],
  ['じゃ あやめ', 'じゃあ 接続詞, やめ 動詞-自立 連用形', 'じゃあやめとこうかな'],
  [
    'は いと',
    'はい 感動詞, と 助詞-格助詞',
    '全員はいと答えた',
    ({ next }) => isSaying(next) || next?.lemma === '答える',
  ],
  // それに高いし is "besides", but それに乗る is それ + に (onto it).
  [
    'それ に',
    'それに 接続詞',
    'それに高いし',
    place => isAddition(place) || (startsAnew(place.last) && place.next?.surface === '、'),
  ],
  ['おまけ に', 'おまけに 接続詞', 'おまけに雨まで', isAddition],
  [
    'へ いらっしゃい',
    'へい 感動詞, らっしゃい 動詞-非自立 命令ｉ',
    'へいらっしゃい！',
    ({ last }) => startsAnew(last),
  ],
  ['じゃ あいつ も の', 'じゃあ 接続詞, いつも 副詞, の 助詞-連体化', 'じゃあいつものとこで'],
  ['なん か', 'なんか フィラー', '音、なんか変じゃない？', ({ last }) => startsAnew(last)],
  ['それ な', 'それな 感動詞', 'それな、', ({ last, next }) => startsAnew(last) && isOver(next)],
  [
    'ん な',
    'んな 連体詞',
    'んなわけあるか',
    ({ last, next }) =>
      startsAnew(last) && isOneOf('わけ こと もん もの の 馬鹿 バカ ばか アホ', next),
  ],
  [
    'ん だ と',
    'んだと 感動詞',
    'んだと、もういっぺん言ってみろ',
    ({ last, next }) => isOver(last) && isOver(next),
  ],
  ['えもう', 'え 感動詞, もう 副詞', '寝るえもうかい', ({ last }) => startsAnew(last)],
  [
    'はは は',
    'ははは 感動詞',
    'また負けたははは、',
    ({ last, next }) => startsAnew(last) && isOver(next),
  ],
]
