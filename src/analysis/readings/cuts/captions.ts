import { isKatakanaOnly, isTagged, type Token } from '../../tokens'
import {
  type FindRecut,
  isBehindVerb,
  isOneOf,
  isOver,
  isPlainEnd,
  isSentenceEnd,
  type Miscut,
  opensSentence,
  type Place,
  type Rule,
  startsAnew,
  wordOf,
  writtenAs,
} from './recut'

// Captions are written as people speak, without 、 and 。, so that the tokenizer joins words of two
// sentences, or parts of what somebody called out.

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

/** What no noun ends with, though the tokenizer takes some of these for an ending: 田中さん|次の方 */
const WHOLE = Array.from('人車店家次水顔手外声口魚橋犬角道体心雨池波酒兄風皮油話紙')

/** さん, おいしそう, 大丈夫, and まあ: behind these stands no ending such as じん and しゃ. */
const takesNoEnding = (last: Token | undefined) =>
  ['名詞-接尾-人名', '名詞-接尾-助動詞語幹', '名詞-接尾-特殊', '名詞-形容動詞語幹'].some(tag =>
    isTagged(last, tag),
  ) ||
  (last?.pos === '名詞' && /^(?!にほん)[ぁ-ん]{2,}$/.test(last.surface))

/** 今日はね雨なんです, and no 春雨: a new sentence begins with no ending of a noun. */
const wholeNoun: FindRecut = (tokens, i, lexicon) => {
  const { surface } = tokens[i]!
  const last = tokens[i - 1]
  if (!isTagged(tokens[i], '名詞-接尾') || !last) return null
  const isMeant =
    ((isTagged(last, '助詞-終助詞') || isTagged(last, '感動詞')) && /^[一-龥]+$/.test(surface)) ||
    (WHOLE.includes(surface) && takesNoEnding(last)) ||
    (surface === '次' && !isTagged(last, '名詞-数'))
  return isMeant ? { count: 1, to: [wordOf(lexicon, surface, '名詞-一般')] } : null
}

/** 混んでてこの町, センスあるねこの人 and いいよこの店: no lever, cat or side. */
const thisOne: FindRecut = (tokens, i, lexicon) => {
  const end = /^(て|で|ね|し|か|よ|な|わ|じゃん)こ$/.exec(tokens[i]!.surface)?.[1]
  const last = tokens[i - 1]
  const isEnd =
    /^(?:動詞|形容詞|助動詞|助詞-接続助詞)/.test(last?.posDetail ?? '') || isOneOf('で', last)
  if (!end || !isEnd) return null
  const word = wordOf(lexicon, end, end === 'じゃん' ? '助動詞' : '助詞')
  return { count: 2, to: [word, wordOf(lexicon, 'この', '連体詞')] }
}

/** んっ、なにこれ and んーっ涙出てきた: no ん of なん. */
const moan: FindRecut = (tokens, i, lexicon) => {
  const { surface } = tokens[i]!
  if (!/^ん[んー]*$/.test(surface) || !startsAnew(tokens[i - 1]) || tokens[i + 2]?.pos === '助詞')
    return null
  return { count: 2, to: [writtenAs(wordOf(lexicon, 'うん', '感動詞'), `${surface}っ`)] }
}

/** 着きましたでは早速: another で would stand behind a noun. But 召し上がったではありませぬか, するでもなく */
const startsWithDe = ({ first, last, next }: Place) =>
  last !== undefined &&
  (isSentenceEnd(last) || (startsAnew(last) && isTagged(first, '助動詞'))) &&
  !/^(?:あり|ない|なく|なし|なか|ござ|ねえ)/.test(next?.surface ?? '')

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

/** 俺の分ないんす|か, 何言ってん|すか, どう|すか */
const isPoliteEnough = ({ last }: Place) =>
  isOneOf('ん どう そう', last) || isTagged(last, '助動詞')

const MISCUTS: readonly Miscut[] = [
  ['すか', 'す=っす 助動詞, か 助詞-副助詞', isPoliteEnough],
  ['すかっ て', 'す=っす 助動詞, か 助詞-副助詞, って 助詞-格助詞', isPoliteEnough],
  // 動いてないですただの呼吸です
  ['た だの', 'ただ 名詞-一般, の 助詞-連体化', ({ last }) => isSentenceEnd(last)],
  // もうさ人多すぎて
  ['さ 人', 'さ 助詞-終助詞, 人 名詞-一般', ({ last }) => last?.pos === '副詞'],
  // 結局何したかっつーと
  [
    'たかっ つーと',
    'た 助動詞 基本形, か 助詞-副助詞, っつーと=って 助詞-格助詞',
    ({ last }) => last?.pos === '動詞',
  ],
  ['かっ つーと', 'か 助詞-副助詞, っつーと=って 助詞-格助詞'],
  // 大したことねえ, but そんなことねえ、
  [
    'ねえ',
    'ねえ=ない 形容詞-自立 基本形',
    ({ first, last, next }) =>
      isTagged(first, '助詞') &&
      isOneOf('こと こた もん とこ 文句', last) &&
      next?.surface !== '、',
  ],
  // つかさ今日の一限出た, but つかささん
  [
    'つかさ',
    'つか=てか 接続詞, さ 助詞-終助詞',
    ({ last, next }) => startsAnew(last) && !/^(?:助|名詞-接尾)/.test(next?.posDetail ?? '記号'),
  ],
  // うそもうそんな休んでたっけ
  ['もうそ ん な', 'もう 副詞-一般, そんな 連体詞'],
  // 何これって言って
  [
    '何',
    '何 名詞-代名詞-一般',
    ({ first, next }) => isTagged(first, '名詞-数') && isOneOf('これ それ あれ', next),
  ],
  // 一人で寝ろってかいみたいな
  [
    'かい',
    'かい 助詞-終助詞',
    ({ last, next }) => isOneOf('って', last) && isOneOf('みたい', next),
  ],
  // 怖かったよう……
  [
    'よう',
    'よう 助詞-終助詞',
    ({ last, next }) => isOneOf('た ない だ てる', last) && isOneOf('… ！ ー', next),
  ],
  // おごったげるから元気出しな
  ['から元気', 'から 助詞-接続助詞, 元気 名詞-形容動詞語幹', ({ last }) => isPlainEnd(last)],
  // かっら鼻いった
  [
    'いっ た',
    'いった=いた 形容詞-自立 ガル接続',
    ({ last, next }) => isOneOf('鼻 頭 腰 喉 腹 足 舌 歯 膝 首 肩', last) && isOver(next),
  ],
  // 向こうもおつかれさまですって返してくれた
  ['お つかれ さ まで すっ て', 'おつかれさま 感動詞, です 助動詞 基本形, って 助詞-格助詞'],
  // 一人でやってくんで
  ['やってくん で', 'やっ 動詞-自立 連用タ接続 やる, てく 動詞-非自立 基本形, んで 助詞-接続助詞'],
  // 夜更かしラジオやってくよ
  [
    'やってく',
    'やっ 動詞-自立 連用タ接続 やる, てく 動詞-非自立 基本形',
    ({ next }) => next?.surface !== 'る',
  ],
  // は、はいっ！
  ['はいっ', 'はいっ=はい 感動詞', ({ last, next }) => startsAnew(last) && isOver(next)],
  // してたしてた
  [
    'し てた',
    'し 動詞-自立 連用形 する, て 動詞-非自立 連用形, た 助動詞 基本形',
    ({ last }) => last?.surface === 'た',
  ],
  // やめときな絶対ろくなもんじゃないって
  [
    'な',
    'な 助詞-終助詞',
    ({ first, last }) => isTagged(first, '助動詞') && isOneOf('とき どき', last),
  ],
  // びくってなってんの
  ['びく って', 'びくっ 副詞-一般, て=って 助詞-格助詞'],
  // 成長したいとかさ
  ['と か', 'とか 助詞-並立助詞', ({ last, next }) => isPlainEnd(last) && isOneOf('さ ね', next)],
  // 時効でしょもう
  ['で しょもう', 'でしょ 助動詞, もう 副詞-一般'],
  // もったいなーせっかく行ったのに
  ['もっ たい なー', 'もったいなー=もったいな 形容詞-自立 ガル接続'],
  // こわ捨てられたら泣く, but こわない
  [
    'こわ',
    'こわ 形容詞-自立 ガル接続',
    ({ first, last, next }) =>
      first.pos === '動詞' && startsAnew(last) && !/^(?:助|動詞-接尾)/.test(next?.posDetail ?? ''),
  ],
  // は嘘でしょ
  ['は', 'は=はあ 感動詞', ({ last, next }) => !last && isOneOf('嘘 うそ まじ マジ 何 なに', next)],
  // まじまじ血の気引いた
  [
    'まじまじ',
    'まじまじ=まじ 名詞-形容動詞語幹',
    ({ last, next }) =>
      startsAnew(last) && next?.surface !== 'と' && !/^見/.test(next?.surface ?? ''),
  ],
  // どしたどした
  [
    'どし',
    'ど=どう 副詞-助詞類接続, し 動詞-自立 連用形 する',
    ({ next }) => next?.surface === 'た',
  ],
  // 穴あけちゃって
  [
    '穴あけ',
    '穴 名詞-一般, あけ 動詞-自立 連用形 あける',
    ({ next }) => /^(?:動詞|助動詞|助詞-接続助詞)/.test(next?.posDetail ?? ''),
  ],
  // 風はびゅうびゅうとうなっている
  ['とう なっ', 'と 助詞-格助詞, うなっ 動詞-自立 連用タ接続', ({ last }) => last?.pos === '副詞'],
  ['はね', 'は 助詞-係助詞, ね 助詞-終助詞', isWaNe],
  ['はさ', 'は 助詞-係助詞, さ 助詞-終助詞', isTopic],
  ['はな', 'は 助詞-係助詞, な 助詞-終助詞', isTopic],
  [
    'はだし',
    'は 助詞-係助詞, だし 名詞-一般',
    ({ last, next }) => last?.pos === '名詞' && isOneOf('が を', next),
  ],
  ['ね え', 'ねえ 助詞-終助詞', ({ last }) => isOneOf('です ます っす じゃん た だ よ', last)],
  ['さき ほど', 'さきほど 副詞'],
  // 両足ともはいて歩く
  [
    'は い',
    'はい 動詞-自立 連用タ接続 はく',
    ({ last, next }) => last?.surface === 'とも' && next?.surface === 'て',
  ],
  ['は ねえ', 'は 助詞-係助詞, ねえ 助詞-終助詞', isTopic],
  ['へ え', 'へえ 感動詞', ({ last }) => last?.pos !== '名詞'],
  ['いや あ', 'いやあ 感動詞', ({ last }) => !last || isSentenceEnd(last) || last.surface === 'か'],
  // 森はなんで木が3つなの
  [
    'なん で',
    'なんで 副詞',
    ({ last, next }) =>
      next?.surface !== 'も' &&
      (opensSentence(last) ||
        last?.pos === '接続詞' ||
        (isOneOf('は が', last) && isTagged(next, '名詞-一般'))),
  ],
  // え嘘なんで, 靴濡れてるなんで
  [
    'な んで',
    'なんで 副詞',
    ({ last, next }) =>
      opensSentence(last) ||
      isOneOf('嘘 うそ ん お前 あいつ こいつ', last) ||
      // いやなんでだよ
      (isOneOf('いや', last) && isOneOf('だ そう', next)),
  ],
  // 走るかなんだ夢か
  [
    'な ん だ',
    'なんだ 感動詞',
    ({ last, next }) => opensSentence(last) && !!next && !/^助/.test(next.pos),
  ],
  // 雨降ってきたなんだよもう
  [
    'な ん',
    'なん 名詞-代名詞',
    ({ last, next }) => opensSentence(last) && isOneOf('だ だろ でし でしょ じゃ や', next),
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
  // 電話出たがらない
  [
    '出',
    '出 動詞-自立 連用形',
    ({ first, next }) => first.pos === '名詞' && next?.lemma === 'たい',
  ],
  // 性格なんだよなお前
  ['なお 前', 'な 助詞-終助詞, お前 名詞-代名詞', ({ last }) => isOneOf('よ だ た ん', last)],
  ['よも う', 'よ 助詞-終助詞, もう 副詞-一般'],
  // まあいいさ is no 言い.
  ['いい さ', 'いい 形容詞-自立 基本形, さ 助詞-終助詞', ({ next }) => isOver(next)],
  ['あの ひと', 'あの 連体詞, ひと 名詞-一般'],
  // もうこうなったら is no 猛攻.
  ['もうこう', 'もう 副詞-一般, こう 副詞-助詞類接続'],
  ['で は', 'では 接続詞', startsWithDe],
  ['で も', 'でも 接続詞', startsWithDe],
  ['で も', 'でも 接続詞', isHalfSaid],
  ['でも', 'でも 接続詞', isHalfSaid],
  // 寝てるでも肌が, but するでもなく
  [
    'でも',
    'でも 接続詞',
    ({ last, next }) =>
      last?.pos === '動詞' && isPlainEnd(last) && !!next && !isOneOf('なく ない なし', next),
  ],
  // 知らないそれで怒ってた, but それでいい
  [
    'それ で',
    'それで 接続詞',
    ({ last, next }) => isPlainEnd(last) && !isOneOf('いい 良い 十分 満足 合っ も は', next),
  ],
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
  // 心配もありますしねそうなんです
  ['しね', 'し 助詞-接続助詞, ね 助詞-終助詞', ({ last }) => isPlainEnd(last)],
  // 悲しいやら悔しいやらで
  [
    'で',
    'で 接続詞',
    ({ last, first }) => isSentenceEnd(last) && isTagged(first, '助動詞') && !isOneOf('やら', last),
  ],
  // 茹ですぎたかもちょっと硬い, but 来るかもわからない
  [
    'か も',
    'かも 助詞-副助詞',
    ({ last, next }) =>
      last?.conj === '基本形' && !/^(?:う$|しれ|知|分か|わか|決|覚え|聞)/.test(next?.surface ?? ''),
  ],
  // 二人羽織 is one word, and so are these: うまそう一口くれよ
  ...['二 人', '一 口'].map(
    (cut): Miscut => [
      cut,
      `${cut.replace(' ', '')} 名詞`,
      ({ last }) => !isTagged(last, '名詞-数'),
    ],
  ),
  // 続きは明日にしとこう
  ['と こう', 'とこ 動詞-非自立 未然ウ接続, う 助動詞', isBehindVerb],
  ['あご めん', 'あ 感動詞, ごめん 感動詞'],
  // この前子供が and その日雨が: behind these, nothing like 前社長 begins.
  ...['前 名詞-副詞可能', '下 名詞-一般', '中 名詞-非自立', '日 名詞-一般', '親 名詞-一般'].map(
    (noun): Miscut => [
      noun[0]!,
      noun,
      ({ first, last }) =>
        /^(?:接頭詞|名詞-固有名詞)/.test(first.posDetail) &&
        isOneOf('の この その あの ある', last),
    ],
  ),
  // 昼はうどんなんですけど, はちみつが大好きなくまでした
  ['はう どんな ん', 'は 助詞-係助詞, うどん 名詞, な 助動詞 体言接続, ん 名詞-非自立'],
  ['なく まで し', 'な 助動詞 体言接続, くま 名詞, でし 助動詞 連用形'],
  // カバン重い持って
  ['持 って', '持っ 動詞-自立 連用タ接続, て 助詞-接続助詞'],
  // お前歌うまいな
  ['歌う まい', '歌 名詞-一般, うまい 形容詞-自立 基本形', ({ next }) => isOneOf('な ね よ', next)],
  // もう十年がたった, but 敵がたった三人
  [
    'たった',
    'たっ 動詞-自立 連用タ接続 たつ, た 助動詞 基本形',
    ({ last, next }) =>
      last?.surface === 'が' &&
      !/^(?:名詞-数|助詞)/.test(next?.posDetail ?? '') &&
      !/^[一今]/.test(next?.surface ?? ''),
  ],
  // 無理じゃん勝てない
  ['じゃ ん', 'じゃん 助動詞', ({ next }) => !isTagged(next, '助動詞')],
  // 聞くっていうのは
  ['っ ていう', 'っていう 助詞-格助詞-連語'],
  // ミトコンドリアっていうのがいて
  [
    'って いう',
    'っていう 助詞-格助詞-連語',
    ({ last, next }) => next?.pos === '名詞' || (isPlainEnd(last) && !next),
  ],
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
  // 絶対モテますよその子 and オチが弱いよその話, but よその家 and 人はよその子に
  [
    'よそ の',
    'よ 助詞-終助詞, その 連体詞',
    ({ last }) => !isOver(last) && (last?.pos !== '助詞' || isOneOf('て で な から', last)),
  ],
  // 逃げないかなお電話
  [
    'なお',
    'な 助詞-終助詞, お 接頭詞-名詞接続',
    ({ last, next }) => isOneOf('か よ だ', last) && next?.pos === '名詞',
  ],
  // 私物持ちよすぎでしょ
  ['私物 持ち', '私 名詞-代名詞, 物持ち 名詞', ({ next }) => isOneOf('よ よすぎ いい よく', next)],
]

export const CAPTIONS: readonly Rule[] = [
  ...MISCUTS,
  [null, thisOne, 'の'],
  [null, criedOut],
  [null, moan, 'っ'],
  [null, wholeNoun],
]
