import { isKatakanaOnly, isTagged, type Token } from '../../tokens'
import {
  type FindRecut,
  isOneOf,
  isOver,
  isPlainEnd,
  type Miscut,
  type Place,
  type Rule,
  wordOf,
} from './recut'

// Captions are written as people speak, without 、 and 。, so that the tokenizer joins words of two
// sentences, or parts of what somebody called out.

/** 行きました, 高いです, 言ったでしょ, いいね: nothing but a new sentence can come. */
const isSentenceEnd = (token: Token | undefined) =>
  isOneOf('です ます でしょ でしょう じゃん ください やろ', token) ||
  (isTagged(token, '助詞-終助詞') && !isOneOf('の さ', token))

const startsAnew = (last: Token | undefined) =>
  !last || isSentenceEnd(last) || /^(?:記号|感動詞|フィラー)$/.test(last.pos)

/** はやっもう終わったの and こわっ何あれ: somebody cries out, and nothing was popular. */
const criedOut: FindRecut = (tokens, i, lexicon) => {
  // 敵弱っ: what ends so and isn't followed by て is no verb.
  const isVerb = isTagged(tokens[i], '動詞') && tokens[i]!.conj === '連用タ接続'
  if (!isVerb && !startsAnew(tokens[i - 1])) return null
  for (let text = '', count = 1; count <= 3 && i + count <= tokens.length; count++) {
    text += tokens[i + count - 1]!.surface
    if (!/(?:..|[一-龥])っ$/.test(text)) continue
    // はやって is a verb, and さっと an adverb.
    if (/^[てたちと]/.test(tokens[i + count]?.surface ?? '')) return null
    // 見よっか is 見ようか.
    if (tokens[i]!.conj === '未然ウ接続') return null
    const adjective = wordOf(lexicon, text.slice(0, -1), '形容詞-自立', 'ガル接続')
    return adjective && { count, to: [adjective, wordOf(lexicon, 'っ', '助動詞')] }
  }
  return null
}

/** 今日はね雨なんです, and no 春雨: a new sentence begins with no ending of a noun. */
const wholeNoun: FindRecut = (tokens, i, lexicon) => {
  const isMeant =
    isTagged(tokens[i], '名詞-接尾') &&
    (isTagged(tokens[i - 1], '助詞-終助詞') || isTagged(tokens[i - 1], '感動詞')) &&
    /^[一-龥]+$/.test(tokens[i]!.surface)
  return isMeant ? { count: 1, to: [wordOf(lexicon, tokens[i]!.surface, '名詞-一般')] } : null
}

/** 混んでてこの町, センスあるねこの人 and いいよこの店: no lever, cat or side. */
const thisOne: FindRecut = (tokens, i, lexicon) => {
  const end = /^(て|で|ね|し|か|よ|な|わ|じゃん)こ$/.exec(tokens[i]!.surface)?.[1]
  const last = tokens[i - 1]
  const isEnd = /^(?:動詞|形容詞|助動詞)$/.test(last?.pos ?? '') || isOneOf('て で', last)
  if (!end || !isEnd) return null
  const word = wordOf(lexicon, end, end === 'じゃん' ? '助動詞' : '助詞')
  return { count: 2, to: [word, wordOf(lexicon, 'この', '連体詞')] }
}

const startsSentence = ({ last }: Place) => isSentenceEnd(last)

/** 着きましたでは早速: another で would stand behind a noun. */
const startsBehindTa = ({ first, last }: Place) =>
  isSentenceEnd(last) || (last?.surface === 'た' && isTagged(first, '助動詞'))

/** 寝てただから, but 熱そうだから, which the tokenizer takes for a verb's plan. */
const startsBehindPlain = ({ last }: Place) =>
  isSentenceEnd(last) || (isPlainEnd(last) && last?.surface !== 'う') || last?.conj === '連用デ接続'

/** 寝て|た, 行っ|た */
const isBehindStem = ({ last }: Place) => isOneOf('て で', last) || last?.pos === '動詞'

const isHalfSaid = ({ last }: Place) =>
  isSentenceEnd(last) ||
  isOneOf('けど けれど けども し だ かな まあ まぁ いや うん ああ あー えー', last)

/** ことになりました and たんですけど: the line begins in the middle of a sentence. */
const startsBefore =
  (words: string) =>
  ({ last, next }: Place) =>
    !last && isOneOf(words, next)

/** 今日はね朝から, but 馬がはねた. */
const isWaNe = ({ last, next }: Place) =>
  last !== undefined &&
  !isOneOf('が を', last) &&
  next?.surface !== 'を' &&
  !/^(?:助動詞|助詞-接続助詞|動詞-(?:非自立|接尾))/.test(next?.posDetail ?? '')

/** これはさ違うって, but 赤いはな. */
const isTopic = ({ last }: Place) =>
  isTagged(last, '名詞-代名詞') || isTagged(last, '名詞-副詞可能')

const isWork = ({ last }: Place) => last?.pos === '動詞' || isTagged(last, '名詞-サ変接続')

const MISCUTS: readonly Miscut[] = [
  ['はね', 'は 助詞-係助詞, ね 助詞-終助詞', isWaNe],
  ['はさ', 'は 助詞-係助詞, さ 助詞-終助詞', isTopic],
  ['はな', 'は 助詞-係助詞, な 助詞-終助詞', isTopic],
  [
    'はだし',
    'は 助詞-係助詞, だし 名詞-一般',
    ({ last, next }) => last?.pos === '名詞' && isOneOf('が を', next),
  ],
  ['ね え', 'ねえ 助詞-終助詞', ({ last }) => isOneOf('です ます じゃん た だ よ', last)],
  ['さき ほど', 'さきほど 副詞'],
  // 両足ともはいて歩く
  [
    'は い',
    'はい 動詞-自立 連用タ接続 はく',
    ({ last, next }) => last?.surface === 'とも' && next?.surface === 'て',
  ],
  ['は ねえ', 'は 助詞-係助詞, ねえ 助詞-終助詞', isTopic],
  ['ね え', 'ねえ 感動詞', ({ last }) => isPlainEnd(last) || isOneOf('ね わ の けど', last)],
  ['へ え', 'へえ 感動詞', ({ last }) => last?.pos !== '名詞'],
  ['じゃ あ', 'じゃあ 接続詞', startsBehindPlain],
  ['いや あ', 'いやあ 感動詞', ({ last }) => !last || isSentenceEnd(last) || last.surface === 'か'],
  // 森はなんで木が3つなの
  [
    'なん で',
    'なんで 副詞',
    ({ last, next }) =>
      isSentenceEnd(last) ||
      last?.pos === '接続詞' ||
      last?.conj === '基本形' ||
      (isOneOf('は が', last) && isTagged(next, '名詞-一般')),
  ],
  // え嘘なんで
  [
    'な んで',
    'なんで 副詞',
    ({ last, next }) =>
      isSentenceEnd(last) ||
      isOneOf('嘘 うそ ん', last) ||
      // いやなんでだよ
      (isOneOf('いや', last) && isOneOf('だ そう', next)),
  ],
  ['な ん だ', 'なんだ 感動詞', startsSentence],
  [
    '別 に',
    '別に 副詞',
    ({ last, next }) => isSentenceEnd(last) || !next || isOneOf('なん なんでも 何 なに 何も', next),
  ],
  // 時計もらったそっとしといて
  ['そっ と', 'そっと 副詞'],
  ['こ ない だ', 'こないだ 名詞'],
  // 起こせよいや無理だって
  ['よい や', 'よ 助詞-終助詞, いや 接続詞', ({ last }) => last?.pos === '動詞'],
  // ほんまやってめっちゃ
  [
    'やっ て',
    'や 助動詞, って 助詞-格助詞',
    ({ last }) => isOneOf('ほんま マジ まじ ほんと', last),
  ],
  // 控えなきゃなって言いながら
  [
    'なっ て',
    'な 助詞-終助詞, って 助詞-格助詞',
    ({ last }) => isOneOf('なきゃ なくちゃ なるほど', last),
  ],
  // 音ズレてるまじか, but in old books 許すまじ
  ['まじ', 'まじ 名詞-形容動詞語幹', ({ first, next }) => isTagged(first, '助動詞') && !!next],
  // わかるあれおいしい
  [
    'あれ',
    'あれ 名詞-代名詞',
    ({ first, last }) => isTagged(first, '助動詞') && last?.conj === '基本形',
  ],
  // あったっけない, but 鳥がないた
  [
    'ない',
    'ない 形容詞-自立 基本形',
    ({ first, next }) => isTagged(first, '動詞') && !/^[てたちと]/.test(next?.surface ?? ''),
  ],
  // 大丈夫なの話聞くよ is no 昔話.
  [
    '話',
    '話 名詞-サ変接続',
    ({ first, last }) => isTagged(first, '名詞-接尾') && last?.surface === 'の',
  ],
  // お前顔でかいから
  ['で かい', 'でかい 形容詞-自立 基本形', ({ next }) => !/^[てた]/.test(next?.surface ?? '')],
  // 次の日下の子も熱出した is about no Mr 日下.
  ['日下', '日 名詞, 下 名詞-一般', ({ last }) => last?.surface === 'の'],
  // どうしてますおもちゃで釣ってます
  ['どうして ます', 'どう 副詞, し 動詞-自立 連用形 する, て 助詞-接続助詞, ます 助動詞 基本形'],
  ['どうして た', 'どう 副詞, し 動詞-自立 連用形 する, て 助詞-接続助詞, た 助動詞 基本形'],
  // 目標高すぎる
  [
    '高',
    '高 形容詞-自立 ガル接続',
    ({ first, next }) =>
      isTagged(first, '名詞-接尾') &&
      isTagged(next, '動詞') &&
      /^(?:すぎ|過ぎ)/.test(next!.surface),
  ],
  // 箱でかっ and 震えてるやば
  [
    'で かっ',
    'でか 形容詞-自立 ガル接続, っ 助動詞',
    ({ next }) => !/^[てたち]/.test(next?.surface ?? ''),
  ],
  ['や ば', 'やば 形容詞-自立 ガル接続'],
  // どんな人性格の話
  ['人性 格', '人 名詞-一般, 性格 名詞-一般'],
  // 助詞はとがの違い asks about は and が, and no pigeon.
  [
    'はと が',
    'は 助詞-係助詞, と 助詞-並立助詞, が 助詞-格助詞',
    ({ next }) => isOneOf('の どっち どう', next),
  ],
  // 日焼け止め塗り忘れた
  [
    '塗り',
    '塗り 動詞-自立 連用形',
    ({ first, next }) => first.pos === '名詞' && isOneOf('忘れ 直し 直す すぎ', next),
  ],
  // 田中さんちの犬 lives at the Tanakas', and not in Chino.
  [
    'ちの',
    'ち 動詞-自立 体言接続特殊２, の 助詞-連体化',
    ({ last }) => isTagged(last, '名詞-接尾-人名') || last?.surface === 'ん',
  ],
  // 油は正義, and no Mr 正義
  [
    '正義',
    '正義 名詞-一般',
    ({ first, last }) => isTagged(first, '名詞-固有名詞') && isTagged(last, '助詞'),
  ],
  // 人間なんでもできる
  ['な ん で も', 'なんでも 副詞', ({ last }) => last?.pos === '名詞'],
  // ひずみが溜まってある日跳ね返る
  ['ある', 'ある 連体詞', ({ last, next }) => isOneOf('て で', last) && next?.surface === '日'],
  // 今さらさら
  ['今さら さら', '今 名詞-副詞可能, さらさら 副詞'],
  ['洗濯 物干し', '洗濯物 名詞-一般, 干し 動詞-自立 連用形'],
  // 変わったよな丸くなった
  [
    'よ な',
    'よ 助詞-終助詞, な 助詞-終助詞',
    ({ first, last }) => first.pos === '名詞' && last?.conj === '基本形',
  ],
  // 方向音痴なめんな
  ['な めん な', 'なめん 動詞-自立, な 助詞-終助詞'],
  // 一局で何手先まで読むの
  ['何 手先', '何 名詞-数, 手 名詞-接尾-助数詞, 先 名詞-一般'],
  // この数字なに日付
  ['日 付', '日付 名詞-一般', ({ last }) => isOneOf('なに 何', last)],
  // パスポート家に忘れた, but 小説家に
  [
    '家',
    '家 名詞-一般',
    ({ first, last, next }) =>
      isTagged(first, '名詞-接尾') &&
      isKatakanaOnly(last?.surface ?? '-') &&
      isOneOf('に で から まで', next),
  ],
  // 引っ越したいねって話
  ['た いね', 'たい 助動詞 基本形, ね 助詞-終助詞', ({ last }) => last?.conj === '連用形'],
  // 変な訳出て笑われる
  [
    'て',
    'て 助詞-接続助詞',
    ({ first, last }) =>
      isTagged(first, '助詞-格助詞') && (last?.conj === '連用形' || last?.surface === 'すぎ'),
  ],
  // 掃除ちゃんとして: nobody is called so.
  ['ちゃん と', 'ちゃんと 副詞', isWork],
  // 水を入れて蓋して
  [
    '蓋し',
    '蓋 名詞-一般, し 動詞-自立 連用形 する',
    ({ next }) => /^(?:て|た|ま|と)/.test(next?.surface ?? ''),
  ],
  // 一瞬でなくなる
  [
    'で なく なる',
    'で 助詞-格助詞, なくなる 動詞-自立 基本形',
    ({ last }) => isOneOf('一瞬 一日 一晩 秒 すぐ', last),
  ],
  // 電話出たがらない
  [
    '出',
    '出 動詞-自立 連用形',
    ({ first, next }) => first.pos === '名詞' && next?.lemma === 'たい',
  ],
  ['ええ やん', 'ええ 形容詞-自立 基本形, やん 助動詞'],
  // 性格なんだよなお前
  ['なお 前', 'な 助詞-終助詞, お前 名詞-代名詞', ({ last }) => isOneOf('よ だ た ん', last)],
  ['よも う', 'よ 助詞-終助詞, もう 副詞-一般'],
  // まあいいさ is no 言い.
  ['いい さ', 'いい 形容詞-自立 基本形, さ 助詞-終助詞', ({ next }) => isOver(next)],
  ['あの ひと', 'あの 連体詞, ひと 名詞-一般'],
  // もうこうなったら is no 猛攻.
  ['もうこう', 'もう 副詞-一般, こう 副詞-助詞類接続'],
  ['で は', 'では 接続詞', startsBehindTa],
  ['で も', 'でも 接続詞', startsBehindTa],
  ['で も', 'でも 接続詞', isHalfSaid],
  ['でも', 'でも 接続詞', isHalfSaid],
  // 寝てるでも肌が, but するでもなく
  [
    'でも',
    'でも 接続詞',
    ({ last, next }) =>
      last?.pos === '動詞' && isPlainEnd(last) && !!next && !isOneOf('なく ない なし', next),
  ],
  ['だ から', 'だから 接続詞', startsBehindPlain],
  // 知らないそれで怒ってた, but それでいい
  [
    'それ で',
    'それで 接続詞',
    ({ last, next }) => isPlainEnd(last) && !isOneOf('いい 良い 十分 満足 合っ も は', next),
  ],
  ['それ から', 'それから 接続詞', ({ last, next }) => isPlainEnd(last) && !isOneOf('は', next)],
  ['て か', 'てか 接続詞', ({ last }) => isPlainEnd(last)],
  // 寝てたしかも鍵開けて
  ['たしか も', 'た 助動詞 基本形, しかも 接続詞', isBehindStem],
  ['ただ から', 'た 助動詞 基本形, だから 接続詞', isBehindStem],
  ['あ ともう', 'あと 名詞-副詞可能, もう 副詞-一般'],
  [
    'なん だ',
    'な 助動詞 体言接続, ん 名詞-非自立, だ 助動詞 基本形',
    startsBefore('けど けれど から'),
  ],
  // ところがある日 begins a story.
  [
    'ところが',
    'ところ 名詞-非自立, が 助詞-格助詞',
    ({ last, next }) => !last && isOneOf('あっ あり ある ない', next) && next?.pos !== '連体詞',
  ],
  ['ことに', 'こと 名詞-非自立, に 助詞-格助詞', startsBefore('なり なっ なる し する')],
  ['たん', 'た 助動詞 基本形, ん 名詞-非自立', startsBefore('です だ')],
  // どうしたの具合悪いの
  [
    'どう し た の',
    'どう 副詞, し 動詞-自立 連用形 する, た 助動詞 基本形, の 助詞-終助詞',
    ({ next }) => !/^助/.test(next?.pos ?? ''),
  ],
  // 食べたの誰, どうだったの
  [
    'の',
    'の 助詞-終助詞',
    ({ first, last, next }) => isTagged(first, '助詞-連体化') && isPlainEnd(last) && isOver(next),
  ],
  ['の', 'の 名詞-非自立', ({ first, last }) => isTagged(first, '助詞-連体化') && isPlainEnd(last)],
  // これとかが, where the line ends
  [
    'が',
    'が 助詞-格助詞',
    ({ first, last }) =>
      isTagged(first, '助詞-接続助詞') && isOneOf('なんか とか だけ まで など ばっかり', last),
  ],
  ['か も しら ん', 'かも 助詞-副助詞, しら 動詞-自立 未然形 しる, ん 助動詞'],
  ['なる ほど', 'なるほど 感動詞', ({ last }) => startsAnew(last)],
  // 心配もありますしねそうなんです
  ['しね', 'し 助詞-接続助詞, ね 助詞-終助詞', ({ last }) => isPlainEnd(last)],
  ['だ けど', 'だけど 接続詞', startsSentence],
  ['で', 'で 接続詞', ({ last, first }) => isSentenceEnd(last) && isTagged(first, '助動詞')],
  // 茹ですぎたかもちょっと硬い, but 来るかもわからない
  [
    'か も',
    'かも 助詞-副助詞',
    ({ last, next }) =>
      last?.conj === '基本形' && !/^(?:う$|しれ|知|分か|わか|決|覚え|聞)/.test(next?.surface ?? ''),
  ],
  // 二人羽織 is one word.
  ['二 人', '二人 名詞-一般', ({ last }) => !isTagged(last, '名詞-数')],
  // 無理じゃん勝てない
  ['じゃ ん', 'じゃん 助動詞', ({ next }) => !isTagged(next, '助動詞')],
  // 聞くっていうのは
  ['っ ていう', 'っていう 助詞-格助詞-連語'],
  // ミトコンドリアっていうのがいて
  ['って いう', 'っていう 助詞-格助詞-連語', ({ next }) => next?.pos === '名詞'],
  // 話それました
  ['話そ れ', '話 名詞-サ変接続, それ 動詞-自立 連用形 それる'],
  // 店員がさめっちゃ怒ってて
  [
    'さ',
    'さ 助詞-終助詞',
    ({ first, last }) =>
      (isTagged(first, '副詞') && last !== undefined && last.pos !== '記号') ||
      (isTagged(first, '名詞-接尾') && (isTagged(last, '助詞') || last?.surface === 'あの')),
  ],
  // 絶対モテますよその子
  ['よそ の', 'よ 助詞-終助詞, その 連体詞', ({ last }) => isOneOf('です ます だ た', last)],
  // 私物持ちよすぎでしょ
  ['私物 持ち', '私 名詞-代名詞, 物持ち 名詞', ({ next }) => isOneOf('よ よすぎ いい よく', next)],
]

export const CAPTIONS: readonly Rule[] = [
  ...MISCUTS,
  [null, thisOne, 'の'],
  [null, criedOut],
  [null, wholeNoun],
]
