import { isTagged, type Lexicon, type Token } from '../tokens'
import { isOneOf, isPlainEnd, isSaying, type RecutRule, wordOf } from './recut'

// What the tokenizer often makes of the short words that follow one another in talk, and what they
// are.

type Place = {
  /** What stands before and behind. */
  last: Token | undefined
  next: Token | undefined
  /** The first of the words that are cut wrong. */
  first: Token
  lexicon: Lexicon
}

type Miscut = readonly [cut: string, words: string, when?: (place: Place) => boolean]

const isOver = (token: Token | undefined) => !token || token.pos === '記号'

/** 十分 before these is "enough"; 十分待つ is ten minutes. */
const ENOUGH_FOR =
  '使える 足りる 楽しい 楽しめる 食べれる 食べられる 美味しい おいしい 可愛い 間に合う 広い 高い 満足 ' +
  'きれい 綺麗 元気 あり得る'

const isScratched = ({ last }: Place) => isOneOf('汗 いびき 恥 絵 字', last)
const isBitten = ({ last }: Place) => isOneOf('よく 鼻 ガム 舌 爪 唇', last)

const isLost = ({ first, last }: Place) => isTagged(first, '形容詞') && isTagged(last, '名詞-一般')

const isDrunk = ({ last }: Place) =>
  isOneOf(
    '薬 くすり お茶 おちゃ 茶 ジュース 牛乳 ミルク 水 みず お酒 酒 ビール ワイン コーヒー',
    last,
  )

const TO_EXPLAIN = 'だ です じゃ じゃん だろ でしょ だって だけど'

/** What one notices or compares, so that の is a thing: 電車が遅れたのに気づいた. */
const NOTICED = '気づく 気付く 気がつく 驚く びっくり 対する 比べる 合わせる 続く'.split(' ')
/** What a thing is for: 作るのに使う. */
const PURPOSES = '使う かかる 必要 いい 良い 便利 時間 ちょうど 役立つ 最適 ぴったり'.split(' ')

function isAlthough({ last, next }: Place): boolean {
  if (!last || !(isPlainEnd(last) || last.surface === 'な')) return false
  if (!next || next.pos === '記号') return true
  const isState = last.pos === '形容詞' || ['ない', 'てる', 'いる', 'だ'].includes(last.lemma)
  const isMeant = last.lemma === 'た' || (isState && !PURPOSES.includes(next.lemma))
  return isMeant && !NOTICED.includes(next.lemma)
}

/** 出しといて is 出しておいて, where 出し is also a noun; 兄といて is "with". */
const isVerbToo = ({ last, lexicon }: Place) =>
  last !== undefined &&
  /[ぁ-ん]$/.test(last.surface) &&
  lexicon(last.surface).some(({ pos, conj }) => pos === '動詞' && conj === '連用形')

/** Names that the dictionary lacks come in pieces: み|お|ちゃんと. */
const isName = (token: Token | undefined) =>
  isTagged(token, '名詞-固有名詞-人名') ||
  (token?.pos === '名詞' && token.reading === '') ||
  (/^[ぁ-んァ-ヶ]$/.test(token?.surface ?? '') && !/^(助詞|助動詞)$/.test(token!.pos))

/** Each word of `words` stands with its part of speech and, if need be, its form. */
const MISCUTS: readonly Miscut[] = [
  // 持って行きなって and 行こうかなって
  [
    'なっ て',
    'な 助詞-終助詞, って 助詞-格助詞',
    ({ last }) => last?.surface === 'か' || (last?.pos === '動詞' && last.conj === '連用形'),
  ],
  // 待ってって言った; これ持ってって is 持っていって.
  [
    'っ て',
    'って 助詞-格助詞',
    ({ last, next }) => isOneOf('て で', last) && isTagged(last, '助詞') && isSaying(next),
  ],
  // 出しとけって
  ['と けっ て', 'とけ 動詞-非自立, って 助詞-格助詞'],
  // 何言うてんねん, cut like 何してんねん
  [
    'てん',
    'てん 動詞-非自立 体言接続特殊',
    ({ first, last }) =>
      isTagged(first, '助詞') && last?.pos === '動詞' && /う$/.test(last.surface),
  ],
  // ご飯よそって, 腹へって
  [
    'よそ って',
    'よそっ 動詞-自立 連用タ接続, て 助詞-接続助詞',
    ({ last }) => isOneOf('ご飯 ごはん を', last),
  ],
  [
    'へ って',
    'へっ 動詞-自立 連用タ接続, て 助詞-接続助詞',
    ({ last }) => isOneOf('腹 お腹 おなか', last),
  ],
  // そんなに急がんでも
  ['急 がん', '急が 動詞-自立 未然形, ん 助動詞', ({ next }) => isOneOf('で でも と かて', next)],
  // 付き合ってるの？いつから？
  ['い つ から', 'いつ 名詞-代名詞, から 助詞-格助詞', ({ last }) => isOver(last)],
  // やらないよりまし
  [
    'より まし',
    'より 助詞-格助詞, まし 名詞-形容動詞語幹',
    ({ next }) => isOver(next) || isOneOf('だ です でしょ だろ か かも やろ じゃん な', next),
  ],
  // じゃあまたね
  ['じゃ あ', 'じゃあ 接続詞', ({ last }) => isOver(last)],
  // 足の骨折っちゃった
  ['骨折っ', '骨 名詞-一般, 折っ 動詞-自立 連用タ接続'],
  // そういえば昨日さ, but そういえばいい
  ['そう いえ ば', 'そういえば 接続詞', ({ next }) => !isOneOf('いい 良い よかっ 良かっ', next)],
  // おめでとう！いい一年に, これぐらいいいじゃん, 別々でもいいですか
  [
    'いい',
    'いい 形容詞-自立 基本形',
    ({ first, next }) =>
      first.pos === '動詞' &&
      (isOver(next) ||
        isOneOf('じゃん です よ ね けど から の と し か らしい', next) ||
        ['名詞-数', '名詞-一般', '名詞-サ変接続', '名詞-副詞可能', '接頭詞'].some(tag =>
          isTagged(next, tag),
        )),
  ],
  // いかがなさいますか
  [
    'いか が',
    'いかが 名詞',
    ({ next }) => ['なさる', 'いたす', 'する', 'お過ごし'].includes(next?.lemma ?? ''),
  ],
  // ランナーがかえって、 and いそいでかえってきた
  [
    'かえって',
    'かえっ 動詞-自立 連用タ接続, て 助詞-接続助詞',
    ({ last, next }) => (isTagged(last, '助詞-格助詞') && isOver(next)) || next?.lemma === 'くる',
  ],
  // こないださ、 and 昨日さ、, but 楽しさ
  [
    'さ',
    'さ 助詞-終助詞',
    ({ first, last }) =>
      isTagged(first, '名詞-接尾') &&
      (isTagged(last, '名詞-副詞可能') || isTagged(last, '名詞-代名詞')),
  ],
  // 大丈夫やって
  [
    'やっ て',
    'や 助動詞, って 助詞-格助詞',
    ({ last, next }) => isTagged(last, '名詞') && isOver(next),
  ],
  // うまくいったんだ
  [
    'いったん',
    'いっ 動詞-自立 連用タ接続, た 助動詞 基本形, ん 名詞-非自立',
    ({ next }) => isOneOf(TO_EXPLAIN, next),
  ],
  // 陸で暮らしていたんだ, 考えてはいたんだ
  [
    'いたん',
    'い 動詞-非自立 連用形, た 助動詞 基本形, ん 名詞-非自立',
    ({ last, next }) => isOneOf('て で', last) && isOneOf(TO_EXPLAIN, next),
  ],
  [
    'いたん',
    'い 動詞-自立 連用形, た 助動詞 基本形, ん 名詞-非自立',
    ({ next }) => isOneOf(TO_EXPLAIN, next),
  ],
  // 何やってんの, cut like やってんじゃん
  [
    'て ん',
    'てん 動詞-非自立 体言接続特殊',
    ({ first, last }) => isTagged(first, '助詞') && last?.pos === '動詞',
  ],
  [
    'で ん',
    'でん 動詞-非自立 体言接続特殊',
    ({ first, last }) => isTagged(first, '助詞') && last?.pos === '動詞',
  ],
  // 売り切れてんじゃね？
  ['て んじゃ', 'てん 動詞-非自立 体言接続特殊, じゃ 助詞'],
  ['んじゃ', 'ん 名詞-非自立, じゃ 助詞', ({ last }) => last?.pos === '動詞'],
  // 何すんだよ: nothing is over.
  [
    'すん',
    'すん 動詞-自立 体言接続特殊',
    ({ first, last }) =>
      first.lemma === 'すむ' &&
      (isOneOf('何 なに どう そう こう', last) || isTagged(last, '名詞-サ変接続')),
  ],
  // あんなに頼んだのに来なかった
  ['の に', 'のに 助詞-接続助詞', isAlthough],
  // 怒るでもなく
  ['で も', 'でも 助詞-副助詞', ({ last }) => last?.pos === '動詞' && last.conj === '基本形'],
  ['で も', 'でも 接続詞', ({ last }) => isOver(last)],
  // 黙ってちゃわからない
  [
    'ちゃわ から',
    'ちゃ 助詞, わから 動詞-自立 未然形',
    ({ next }) => isOneOf('ない なかっ ん ず ねえ', next),
  ],
  // 聞いてねえじゃん
  ['ね え', 'ねえ 助動詞', ({ last }) => last?.surface === 'て'],
  // 見てえ is 見たい.
  [
    'て え',
    'てえ 助動詞',
    ({ last, next }) =>
      last?.pos === '動詞' && last.conj === '連用形' && (isOver(next) || isTagged(next, '助詞')),
  ],
  [
    'と い',
    'とい 動詞-非自立 連用タ接続',
    place =>
      // 気にせんといて is 気にしないで.
      (isVerbToo(place) || (place.last?.surface === 'ん' && isTagged(place.last, '助動詞'))) &&
      /^[てた]/.test(place.next?.surface ?? ''),
  ],
  [
    'と こう',
    'とこ 動詞-非自立 未然ウ接続, う 助動詞',
    place => isVerbToo(place) && !/^(名詞|動詞)$/.test(place.next?.pos ?? ''),
  ],
  // 変なとこない？
  ['と こ', 'とこ 名詞', ({ last }) => last?.surface === 'な' || isPlainEnd(last)],
  // 思ったより, 思ってたより
  [
    'たより',
    'た 助動詞, より 助詞-格助詞',
    ({ last }) => last?.pos === '動詞' || isOneOf('て で', last),
  ],
  // 痩せたそうですね and 元気そうですね; elsewhere it is an answer.
  [
    'そうですね',
    'そう 名詞-特殊, です 助動詞 基本形, ね 助詞-終助詞',
    ({ last }) => isPlainEnd(last),
  ],
  [
    'そうですね',
    'そう 名詞-接尾-助動詞語幹, です 助動詞 基本形, ね 助詞-終助詞',
    ({ last }) =>
      isTagged(last, '名詞-形容動詞語幹') && !isOneOf('ほんと 本当 ほんとう 確か', last),
  ],
  // 正直なところが好き
  ['ところが', 'ところ 名詞-非自立, が 助詞-格助詞', ({ last }) => isOneOf('な の いい', last)],
  // もう一度目を通す
  [
    '度目',
    '度 名詞-接尾-助数詞, 目 名詞-一般',
    ({ last, next }) => last?.surface === '一' && next?.surface === 'を',
  ],
  // 負けたってことだ, but 負けたって平気だ
  [
    'たって',
    'た 助動詞 基本形, って 助詞-格助詞-連語',
    ({ next }) => isOneOf('こと わけ 意味 話 いう 言う', next),
  ],
  // 雨が来そう; the dictionary has a verb 来す.
  ['来そ う', '来 動詞-自立 連用形, そう 名詞-接尾-助動詞語幹'],
  // いい夢見てね
  [
    '夢見',
    '夢 名詞-一般, 見 動詞-自立 連用形',
    ({ last }) =>
      isTagged(last, '形容詞') || isTagged(last, '連体詞') || isTagged(last, '助詞-連体化'),
  ],
  // みおちゃんと遊ぶ; 宿題ちゃんとやった is "properly".
  ['ちゃんと', 'ちゃん 名詞-接尾-人名, と 助詞-並立助詞', ({ last }) => isName(last)],
  // 神かよ！
  ['かよ', 'か 助詞-副助詞, よ 助詞-終助詞', ({ last, next }) => !isOver(last) && isOver(next)],
  // この間貸した本
  ['この 間貸 し', 'この間 名詞-副詞可能, 貸し 動詞-自立 連用形'],
  // てことは
  ['てこ と', 'て 助詞-格助詞, こと 名詞-非自立'],
  // どちらからいらしたの？
  ['からい らし', 'から 助詞-格助詞, いらし 動詞-自立'],
  // いつから, 寒いしかなり遠い, 友達ともう会った
  ['いつか ら', 'いつ 名詞, から 助詞-格助詞'],
  ['しか なり', 'し 助詞-接続助詞, かなり 副詞', ({ last }) => isPlainEnd(last)],
  ['とも う', 'と 助詞, もう 副詞'],
  ['でも う', 'で 助詞, もう 副詞'],
  ['けども う', 'けど 助詞, もう 副詞'],
  ['しも う', 'し 助詞, もう 副詞'],
  // 先入ってて
  ['先入 って', '先 名詞, 入っ 動詞-自立 連用タ接続, て 助詞-接続助詞'],
  // 卵を割ってよく溶く; 食べてよくない is "may".
  [
    'よく',
    'よく 副詞',
    ({ first, last, next }) =>
      isTagged(first, '形容詞-非自立') &&
      isOneOf('て で', last) &&
      next?.pos === '動詞' &&
      next.lemma !== 'なる',
  ],
  // 息抜きしなよ
  [
    'しな',
    'し 動詞-自立 連用形, な 助詞-終助詞',
    ({ first, last, next }) =>
      isTagged(first, '名詞-接尾') &&
      isTagged(last, '名詞-サ変接続') &&
      (isOver(next) || isOneOf('よ ね', next)),
  ],
  // 誘ってみなよ
  [
    'みな',
    'み 動詞-非自立 連用形, な 助詞-終助詞',
    ({ last, next }) => isOneOf('て で', last) && (isOver(next) || isOneOf('よ ね', next)),
  ],
  // 新宿行きますか
  [
    '行き',
    '行き 動詞-自立 連用形',
    ({ first, next }) =>
      isTagged(first, '名詞-接尾') && ['ます', 'たい', 'やがる'].includes(next?.lemma ?? ''),
  ],
  // まだって何よ, 病院行きなよ
  ['ま だって', 'まだ 副詞, って 助詞-格助詞', ({ last }) => isOver(last)],
  [
    '行き な',
    '行き 動詞-自立 連用形, な 助詞-終助詞',
    ({ first, next }) => isTagged(first, '名詞-接尾') && (isOver(next) || isOneOf('よ ね', next)),
  ],
  // 傘持ってって。
  [
    'て って',
    'て 助詞-接続助詞, っ 動詞-非自立 連用タ接続, て 助詞-接続助詞',
    ({ last, next }) => isOneOf('持っ 連れ 寄っ 乗せ', last) && !isSaying(next),
  ],
  // 多めにとって
  [
    'にとって',
    'に 助詞-格助詞, とっ 動詞-自立 連用タ接続, て 助詞-接続助詞',
    ({ last }) => /め$/.test(last?.surface ?? ''),
  ],
  // 一緒にどうかなって
  [
    'どうか なっ て',
    'どう 副詞, か 助詞-副助詞, な 助詞-終助詞, って 助詞-格助詞',
    ({ next }) => isOver(next) || isSaying(next),
  ],
  // 私もそれください
  [
    'それ',
    'それ 名詞-代名詞',
    ({ first, next }) =>
      first.pos === '動詞' && ['くださる', 'ちょうだい'].includes(next?.lemma ?? ''),
  ],
  // つけとくときれいになる
  ['とき れい', 'と 助詞-接続助詞, きれい 名詞-形容動詞語幹'],
  // 財布なくした
  ['なく し', 'なくし 動詞-自立 連用形', isLost],
  // 目覚ましかけずに
  [
    '目覚まし',
    '目覚まし 名詞',
    ({ first, next }) => first.pos === '形容詞' && next?.pos === '動詞',
  ],
  // 使うかもって思う
  [
    'か もって',
    'かも 助詞-副助詞, って 助詞-格助詞',
    ({ last }) => last !== undefined && isPlainEnd(last),
  ],
  // 終電なくなっちゃう
  ['なく なっ', 'なくなっ 動詞-自立 連用タ接続', isLost],
  ['なく なる', 'なくなる 動詞-自立 基本形', isLost],
  // わかんなくて
  [
    'なく',
    'なく 助動詞',
    ({ first, last }) => isTagged(first, '形容詞') && last?.conj === '未然特殊',
  ],
  // 週三とか。
  ['と か', 'とか 助詞-並立助詞', ({ last, next }) => last?.pos === '名詞' && isOver(next)],
  // 知らないでしょ、あんた。
  ['あん た', 'あんた 名詞-代名詞', ({ last, next }) => isOver(last) && isOver(next)],
  // 転んでけがした
  ['けがし', 'けが 名詞, し 動詞-自立 連用形', ({ last }) => last?.surface !== 'を'],
  ['当たり 外れ', '当たり外れ 名詞'],
  // In kana: ジュースのんでる, こねこはないていた, なにもみずに, くつをかいにいく,
  // あついからきをつけて, おいてかないで, はなにみずをやる, ながいはなで
  ['の ん でる', 'のん 動詞-自立 連用タ接続, でる 動詞-非自立 基本形', isDrunk],
  ['の ん で', 'のん 動詞-自立 連用タ接続, で 助詞-接続助詞', isDrunk],
  ['の ん だ', 'のん 動詞-自立 連用タ接続, だ 助動詞 基本形', isDrunk],
  [
    'ない て',
    'ない 動詞-自立 連用タ接続, て 助詞-接続助詞',
    ({ next }) => next?.pos === '動詞' || isOver(next),
  ],
  [
    'みず に',
    'み 動詞-自立 未然形, ず 助動詞, に 助詞-格助詞',
    ({ last }) => isOneOf('を も', last),
  ],
  ['かい に', 'かい 動詞-自立 連用形, に 助詞-格助詞', ({ last }) => isOneOf('を', last)],
  ['からき を つけ', 'から 助詞-接続助詞, き 名詞-一般, を 助詞-格助詞, つけ 動詞-自立 連用形'],
  ['おい てか', 'おい 動詞-自立 連用タ接続, てか 動詞-非自立 未然形'],
  ['は なに', 'はな 名詞-一般, に 助詞-格助詞', ({ last, next }) => isOver(last) && !isOver(next)],
  ['は なで', 'はな 名詞-一般, で 助詞-格助詞', ({ last }) => isTagged(last, '形容詞')],
  // ボーナスもらい忘れた
  ['も らい', 'もらい 動詞-自立 連用形', ({ next }) => next?.pos === '動詞'],
  // 長続きのこつ, 持ち場につけ！
  ['のこ つ', 'の 助詞-連体化, こつ 名詞-一般'],
  [
    'つけ',
    'つけ 動詞-自立 命令ｅ',
    ({ first, last, next }) => first.pos === '名詞' && last?.surface === 'に' && isOver(next),
  ],
  ['わか れよ', 'わかれ 動詞-自立 命令ｅ, よ 助詞-終助詞'],
  // 一撃で持ってかれた
  ['て かれ', 'てか 動詞-非自立 未然形, れ 動詞-接尾 連用形'],
  // 俺についてこい
  [
    'について こい',
    'に 助詞-格助詞, つい 動詞-自立 連用タ接続, て 助詞-接続助詞, こい 動詞-非自立 命令ｉ',
  ],
  // さあ、歩き出そう; 熱が出そう, and 飛び出そうとした; 目が飛び出そう
  [
    '出 そう',
    '出そ 動詞-非自立 未然ウ接続, う 助動詞',
    ({ last }) => last?.pos === '動詞' && last.conj === '連用形',
  ],
  ['飛び出 そう', '飛び出そ 動詞-自立 未然ウ接続, う 助動詞', ({ next }) => isOneOf('と', next)],
  ['抜け出 そう', '抜け出そ 動詞-自立 未然ウ接続, う 助動詞', ({ next }) => isOneOf('と', next)],
  // 今朝風呂入った, 今朝顔洗った, 今度外で食べよう
  ['今 朝風呂', '今朝 名詞-副詞可能, 風呂 名詞-一般'],
  ['今 朝顔', '今朝 名詞-副詞可能, 顔 名詞-一般'],
  ['今 度外', '今度 名詞-副詞可能, 外 名詞-一般'],
  ['今 度胸', '今度 名詞-副詞可能, 胸 名詞-一般'],
  ['全 部外', '全部 名詞-副詞可能, 外 名詞-一般'],
  ['全 部首', '全部 名詞-副詞可能, 首 名詞-一般'],
  ['大 体外', '大体 名詞-副詞可能, 外 名詞-一般'],
  // 今日家来ない？, 目見えない
  ['家来 ない', '家 名詞-一般, 来 動詞-自立 未然形, ない 助動詞'],
  ['目見え ない', '目 名詞-一般, 見え 動詞-自立 未然形, ない 助動詞'],
  ['手痛い', '手 名詞-一般, 痛い 形容詞-自立 基本形', ({ next }) => next?.pos !== '名詞'],
  // 何いってんの
  [
    'いってん',
    'いっ 動詞-自立 連用タ接続, てん 動詞-非自立 体言接続特殊',
    ({ next }) => isOneOf(`の ${TO_EXPLAIN}`, next),
  ],
  ['がん ばってん', 'がんばっ 動詞-自立 連用タ接続, てん 動詞-非自立 体言接続特殊'],
  // それやって。 ちょっととって。 それとって。
  [
    'や って',
    'やっ 動詞-自立 連用タ接続, て 助詞-接続助詞',
    ({ last, next }) => isOneOf('それ これ あれ', last) && isOver(next),
  ],
  [
    'と って',
    'とっ 動詞-自立 連用タ接続, て 助詞-接続助詞',
    ({ last, next }) => last?.pos === '副詞' && isOver(next),
  ],
  ['それと って', 'それ 名詞-代名詞, とっ 動詞-自立 連用タ接続, て 助詞-接続助詞'],
  // もうしてる, もうこない; 山田ともうします is 申す.
  ['もうし', 'もう 副詞, し 動詞-自立 連用形', ({ last }) => last?.surface !== 'と'],
  ['もうこ ない', 'もう 副詞, こ 動詞-自立 未然形, ない 助動詞'],
  ['あ いたい', 'あい 動詞-自立 連用形, たい 助動詞 基本形'],
  ['あ いたく', 'あい 動詞-自立 連用形, たく 助動詞'],
  ['てつ だって', 'てつだっ 動詞-自立 連用タ接続, て 助詞-接続助詞'],
  ['ある い て', 'あるい 動詞-自立 連用タ接続, て 助詞-接続助詞'],
  // 嫌いって何？
  ['嫌 いっ て', '嫌い 名詞-形容動詞語幹, って 助詞-格助詞'],
  // 百均のでも使える
  [
    'でも',
    'でも 助詞-副助詞',
    ({ first, last }) => first.pos === '接続詞' && last?.surface === 'の',
  ],
  // 来る人いる？ 来る十月三日 is きたる.
  [
    '来る',
    '来る 動詞-自立 基本形',
    ({ first, next }) =>
      first.pos === '連体詞' && !isTagged(next, '名詞-数') && !/月$/.test(next?.surface ?? ''),
  ],
  // いびきかく人
  ['かく 人', 'かく 動詞-自立 基本形, 人 名詞-一般', isScratched],
  ['かく 子', 'かく 動詞-自立 基本形, 子 名詞-一般', isScratched],
  ['かく', 'かく 動詞-自立 基本形', isScratched],
  ['今後 輩', '今 名詞-副詞可能, 後輩 名詞-一般'],
  // 舌やけどした
  [
    'や けど し',
    'やけど 名詞, し 動詞-自立 連用形',
    ({ last }) => isOneOf('舌 手 指 足 口 腕', last),
  ],
  ['何 月', '何 名詞-数, 月 名詞-接尾-助数詞', ({ next }) => next?.surface !== 'が'],
  // 米洗って, 手洗いたい, 皿洗いたい
  ['洗 って', '洗っ 動詞-自立 連用タ接続, て 助詞-接続助詞'],
  ['手洗 いたい', '手 名詞-一般, 洗い 動詞-自立 連用形, たい 助動詞'],
  ['皿洗い たい', '皿 名詞-一般, 洗い 動詞-自立 連用形, たい 助動詞'],
  ['缶切り たい', '缶 名詞-一般, 切り 動詞-自立 連用形, たい 助動詞'],
  // よくかんで食べて, ガムかんでる
  ['かん で', 'かん 動詞-自立 連用タ接続, で 助詞-接続助詞', isBitten],
  ['か ん でる', 'かん 動詞-自立 連用タ接続, でる 動詞-非自立', isBitten],
  // 毎日本を読む, 一日本を読んでた
  ['毎 日本', '毎日 名詞-副詞可能, 本 名詞-一般'],
  ['一 日本', '一 名詞-数, 日 名詞-接尾-助数詞, 本 名詞-一般'],
  // あの人は我が強い; 我が家 is "our house".
  ['我が', '我 名詞, が 助詞-格助詞', ({ next }) => next?.lemma === '強い'],
  // ご飯よそっといて
  [
    'よ そっと い',
    'よそっ 動詞-自立 連用タ接続, とい 動詞-非自立 連用タ接続',
    ({ next }) => isOneOf('て た', next),
  ],
  ['翌 月払い', '翌月 名詞-副詞可能, 払い 名詞'],
  // 全員、配置につけ！
  [
    'につけ',
    'に 助詞-格助詞, つけ 動詞-自立 命令ｅ',
    ({ last, next }) => isTagged(last, '名詞') && isOver(next),
  ],
  // 孫の手を引く; 孫の手で背中をかく is a back scratcher.
  ['孫の手', '孫 名詞-一般, の 助詞-連体化, 手 名詞-一般', ({ next }) => next?.surface === 'を'],
  // 日にあたって暖まる; 結婚にあたって is "on the occasion of".
  [
    'にあたって',
    'に 助詞-格助詞, あたっ 動詞-自立 連用タ接続, て 助詞-接続助詞',
    ({ last }) => isOneOf('日 ひ おひさま お日様 日光 風 かぜ 火 光 雨', last),
  ],
  // 逃げ足の速いやつめ
  ['や つめ', 'やつ 名詞, め 名詞-接尾', ({ last }) => isPlainEnd(last) || isOneOf('な', last)],
  // もう十分だ is enough, not ten minutes.
  [
    '十 分',
    '十分 名詞-形容動詞語幹',
    ({ last, next }) =>
      isOneOf('もう それで これで あれで それだけで これだけで', last) ||
      (last?.pos !== '名詞' && ENOUGH_FOR.split(' ').includes(next?.lemma ?? '')),
  ],
]

const ruleOf = ([cut, words, when]: Miscut): RecutRule => {
  const surfaces = cut.split(' ')
  const count = surfaces.length
  return [
    surfaces[0]!,
    (tokens, i, lexicon) => {
      if (surfaces.some((surface, k) => tokens[i + k]?.surface !== surface)) return null
      const place = { first: tokens[i]!, last: tokens[i - 1], next: tokens[i + count], lexicon }
      if (when && !when(place)) return null
      const to = words.split(', ').map(word => {
        const [surface, posDetail, conj] = word.split(' ')
        return wordOf(lexicon, surface!, posDetail!, conj)
      })
      return { count, to }
    },
  ]
}

export const MISCUT_RULES: readonly RecutRule[] = MISCUTS.map(ruleOf)
