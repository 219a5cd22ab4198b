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

// What a sentence begins with, and what one calls out: それで, じゃあ, いいえ.

const isAddition = ({ last, next }: Place) =>
  startsAnew(last) && /^(名詞|形容詞|副詞|連体詞|接頭詞)$/.test(next?.pos ?? '')

export const CONJUNCTIONS_AND_INTERJECTIONS: readonly Miscut[] = [
  // 踏まれて、しかも謝られなかった
  ['しか も', 'しかも 接続詞'],
  // Nothing begins with だ: 昨日来た。だが、今日は来ない。
  ['だ が', 'だが 接続詞', ({ last }) => opensSentence(last)],
  [
    'だ から',
    'だから 接続詞',
    ({ last }) => opensSentence(last) || (isOneOf('ん', last) && isPlainEnd(last)),
  ],
  ['だ けど', 'だけど 接続詞', ({ last }) => opensSentence(last)],
  ['です から', 'ですから 接続詞', ({ last }) => isOver(last)],
  // はいなのかいいえなのか
  ['いい えな', 'いいえ 感動詞, な 助動詞 体言接続'],
  // 了解です！では駅で待ってます。
  ['で は', 'では 接続詞', ({ last }) => isOneOf('。 ！ ？ ! ?', last)],
  // そうそうそうそれでなんか急に
  [
    'それ で',
    'それで 接続詞',
    ({ last, next }) => isOneOf('そう', last) && isOneOf('なんか', next),
  ],
  // それで思い切って買った
  [
    'それ で',
    'それで 接続詞',
    ({ last, next }) => startsAnew(last) && isOneOf('思い切っ 思いきっ 慌て あわて', next),
  ],
  // 昨日はすいませんでした, but それで気がすみませんでした
  ...['すみ', 'すい'].map(
    (sorry): Miscut => [
      `${sorry} ませ ん`,
      `${sorry}ません 感動詞`,
      ({ last, next }) => isOneOf('でし', next) && !isOneOf('が も を に', last),
    ],
  ),
  // また上から電話だ is about the boss, and not about trousers.
  [
    'また上',
    'また 接続詞, 上 名詞-一般',
    ({ last, next }) => startsAnew(last) && isOneOf('から に へ が の', next),
  ],
  // そういえば昨日さ, but そういえばいい
  ['そう いえ ば', 'そういえば 接続詞', ({ next }) => !isOneOf('いい 良い よかっ 良かっ', next)],
  // でですね、最近また
  ['で です', 'で 接続詞, です 助動詞 基本形', ({ last }) => startsAnew(last)],
  // ビールお代わり、それとお新香ね
  [
    'それ と',
    'それと 接続詞',
    ({ last, next }) =>
      last?.surface === '、' &&
      /^(名詞-一般|接頭詞)/.test(next?.posDetail ?? '') &&
      !isOneOf('同じ 別 逆 反対', next),
  ],
  // ねえやだよ calls no maid.
  ['ねえや だ', 'ねえ 感動詞, や 名詞-形容動詞語幹, だ 助動詞 基本形', ({ last }) => !last],
  // たまにはいいこと言うね
  ['たま に', 'たまに 副詞', ({ last }) => !isOneOf('の を', last) && last?.pos !== '連体詞'],
  // なんだなんだ、騒がしいな
  ['なん だ なん だ', 'なんだ 感動詞, なんだ 感動詞', ({ last }) => startsAnew(last)],
  // なんだ、君か。
  ['なん だ', 'なんだ 感動詞', ({ last, next }) => startsAnew(last) && next?.surface === '、'],
  // 目が覚めてそれから眠れなかった, but 話はそれからだ
  ['それ から', 'それから 接続詞', ({ next }) => !isOneOf('だ です', next)],
  // 寝てるとこごめん
  ['と こごめん', 'とこ 名詞, ごめん 感動詞'],
  ['と こごめ ん', 'とこ 名詞, ごめん 感動詞'],
  // 安さのみならず
  ['のみ なら ず', 'のみならず 接続詞'],
  // そうそうだから図面を見せて
  ['だ から', 'だから 接続詞', ({ last }) => isOneOf('そうそう うんうん', last)],
  // それがまあ、三日で慣れてね
  [
    'それ が',
    'それが 接続詞',
    ({ last, next }) => startsAnew(last) && isOneOf('まあ まぁ ねえ ね さ なんと', next),
  ],
  // なるほどと思った
  ['なる ほど', 'なるほど 感動詞', ({ last }) => startsAnew(last)],
  // じゃあやめとこうかな
  ['じゃ あやめ', 'じゃあ 接続詞, やめ 動詞-自立 連用形'],
  // 思わずはいと答えた
  [
    'は いと',
    'はい 感動詞, と 助詞-格助詞',
    ({ next }) => isSaying(next) || next?.lemma === '答える',
  ],
  // それに高いし, おまけに雨まで; それに乗る is "it".
  [
    'それ に',
    'それに 接続詞',
    place => isAddition(place) || (startsAnew(place.last) && place.next?.surface === '、'),
  ],
  ['おまけ に', 'おまけに 接続詞', isAddition],
  // へいらっしゃい！
  ['へ いらっしゃい', 'へい 感動詞, らっしゃい 動詞-非自立 命令ｉ', ({ last }) => startsAnew(last)],
  // じゃあいつものとこで
  ['じゃ あいつ も の', 'じゃあ 接続詞, いつも 副詞, の 助詞-連体化'],
  // 音、なんか変じゃない？
  ['なん か', 'なんか フィラー', ({ last }) => startsAnew(last)],
  // それな、 んなわけあるか
  ['それ な', 'それな 感動詞', ({ last, next }) => startsAnew(last) && isOver(next)],
  [
    'ん な',
    'んな 連体詞',
    ({ last, next }) =>
      startsAnew(last) && isOneOf('わけ こと もん もの の 馬鹿 バカ ばか アホ', next),
  ],
  // んっ、おいしい
  ['ん っ', 'んっ=うん 感動詞', ({ last, next }) => startsAnew(last) && isOver(next)],
  // んだと、もういっぺん言ってみろ
  ['ん だ と', 'んだと 感動詞', ({ last, next }) => isOver(last) && isOver(next)],
  // 四十肩かな。えもうそんな年？
  ['えもう', 'え 感動詞, もう 副詞', ({ last }) => startsAnew(last)],
  // ははは、
  ['はは は', 'ははは 感動詞', ({ last, next }) => startsAnew(last) && isOver(next)],
]
