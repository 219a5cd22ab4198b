import { isTagged, type Token } from '../../tokens'
import { isNegated, isOver, isVerbToo, type Miscut, type Place, ruleOf } from './miscut'
import { isOneOf, isSaying, type RecutRule } from './recut'

// What stands behind a verb in talk, one short word after another: 飲んじゃってさ, 言っとこうか.

const isScratched = ({ last }: Place) => isOneOf('汗 いびき 恥 絵 字', last)

const isBitten = ({ last }: Place) => isOneOf('よく 鼻 ガム 舌 爪 唇', last)

const isWorn = ({ last }: Place) =>
  isOneOf(
    '靴 くつ 靴下 くつした スカート ズボン パンツ ジーンズ デニム スニーカー ブーツ サンダル ヒール スリッパ タイツ 下駄',
    last,
  )

/** 飲ん, 呼ん, 泳い: what follows begins with で or じゃ. */
const isSoftened = ({ last }: Place) => last?.conj === '連用タ接続' && /[んい]$/.test(last.surface)

/** 気にせん, 食べん; 田中さんといて is being with somebody. */
const isNotDone = (token: Token | undefined) =>
  /ん$/.test(token?.surface ?? '') &&
  (/^(動詞|助動詞)$/.test(token!.pos) || token!.surface === 'がん')

const isLasting = ({ last }: Place) => isOneOf('雨 天気 電池 体 充電 バッテリー', last)

const isLie = ({ last }: Place) => isOneOf('嘘 うそ ウソ ため息 悪態 見当', last)

const isLost = ({ first, last }: Place) => isTagged(first, '形容詞') && isTagged(last, '名詞-一般')

const TO_EXPLAIN = 'だ です じゃ じゃん だろ でしょ だって だけど'

const MISCUTS: readonly Miscut[] = [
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
  // ランナーがかえって、 and いそいでかえってきた
  [
    'かえって',
    'かえっ 動詞-自立 連用タ接続, て 助詞-接続助詞',
    ({ last, next }) => (isTagged(last, '助詞-格助詞') && isOver(next)) || next?.lemma === 'くる',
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
      // 気にせんといて is 気にしないで, and 来んといて 来ないで.
      (isVerbToo(place) || isNotDone(place.last)) && /^[てた]/.test(place.next?.surface ?? ''),
  ],
  [
    'と こう',
    'とこ 動詞-非自立 未然ウ接続, う 助動詞',
    place => isVerbToo(place) && !/^(名詞|動詞)$/.test(place.next?.pos ?? ''),
  ],
  // 思ったより, 思ってたより
  [
    'たより',
    'た 助動詞, より 助詞-格助詞',
    ({ last }) => last?.pos === '動詞' || isOneOf('て で', last),
  ],
  // 負けたってことだ, but 負けたって平気だ
  [
    'たって',
    'た 助動詞 基本形, って 助詞-格助詞-連語',
    ({ next }) => isOneOf('こと わけ 意味 話 いう 言う', next) || next?.lemma === '聞く',
  ],
  // 雨が来そう; the dictionary has a verb 来す.
  ['来そ う', '来 動詞-自立 連用形, そう 名詞-接尾-助動詞語幹'],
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
  // 財布なくした
  ['なく し', 'なくし 動詞-自立 連用形', isLost],
  // 終電なくなっちゃう
  ['なく なっ', 'なくなっ 動詞-自立 連用タ接続', isLost],
  ['なく なる', 'なくなる 動詞-自立 基本形', isLost],
  // わかんなくて
  [
    'なく',
    'なく 助動詞',
    ({ first, last }) => isTagged(first, '形容詞') && last?.conj === '未然特殊',
  ],
  // 熱出しちゃって, 泣き出しちゃって
  [
    '出 し',
    '出し 動詞-自立 連用形',
    ({ last, next }) => last?.pos === '名詞' && /^[てたちと]/.test(next?.surface ?? ''),
  ],
  [
    '出 し',
    '出し 動詞-非自立 連用形',
    ({ last, next }) => last?.conj === '連用形' && /^[てたちと]/.test(next?.surface ?? ''),
  ],
  // スカートはいてる
  ['は いてる', 'はい 動詞-自立 連用タ接続, てる 動詞-非自立 基本形', isWorn],
  ['は い て', 'はい 動詞-自立 連用タ接続, て 助詞-接続助詞', isWorn],
  // 嘘ついてる; 今日ついてる is being lucky.
  ['ついてる', 'つい 動詞-自立 連用タ接続, てる 動詞-非自立 基本形', isLie],
  ['ついて', 'つい 動詞-自立 連用タ接続, て 動詞-非自立 未然形', isLie],
  // 温泉入ってこうよ
  [
    'て こう',
    'てこ 動詞-非自立 未然ウ接続, う 助動詞',
    ({ last, next }) =>
      last?.conj === '連用タ接続' && (isOver(next) || isOneOf('よ か ぜ と って かな', next)),
  ],
  // そろそろこたつ出そうか
  [
    '出 そう',
    '出そ 動詞-自立 未然ウ接続, う 助動詞',
    ({ last, next }) =>
      isTagged(last, '名詞') && !isOneOf('涙 熱 鼻血 咳', last) && isOneOf('か ぜ よ', next),
  ],
  // 誰も期待できん
  [
    'で きん',
    'でき 動詞-自立 未然形, ん 助動詞',
    ({ last }) => isTagged(last, '名詞-サ変接続') || isTagged(last, '助詞'),
  ],
  // やらねえと終わらない
  [
    'ね えと',
    'ねえ 助動詞, と 助詞-接続助詞',
    ({ last }) => last?.pos === '動詞' && last.conj === '未然形',
  ],
  // 眠っていただけじゃ
  [
    'いただけ',
    'い 動詞-非自立 連用形, た 助動詞 基本形, だけ 助詞-副助詞',
    ({ last, next }) =>
      isOneOf('て で', last) && (isOver(next) || isOneOf('だ です じゃ で な の なら', next)),
  ],
  // 飲んじゃってさ, 呼んじゃう, 飲んでてよかった
  ['じゃ って', 'じゃっ 動詞-非自立 連用タ接続, て 助詞-接続助詞', isSoftened],
  ['じゃ う', 'じゃう 動詞-非自立 基本形', isSoftened],
  ['じゃ っ', 'じゃっ 動詞-非自立 連用タ接続', isSoftened],
  ['で て', 'で 動詞-非自立 連用形, て 助詞-接続助詞', isSoftened],
  ['でん', 'でん 動詞-非自立 体言接続特殊', isSoftened],
  // 言っとこうか, 貸しとこうか, やっとこうか, 始めとかないと
  ['と こう', 'とこ 動詞-非自立 未然ウ接続, う 助動詞', ({ last }) => last?.conj === '連用タ接続'],
  ['ど こう', 'どこ 動詞-非自立 未然ウ接続, う 助動詞', isSoftened],
  ['と こうか', 'とこ 動詞-非自立 未然ウ接続, う 助動詞, か 助詞-副助詞', isVerbToo],
  [
    'やっと こう',
    'やっ 動詞-自立 連用タ接続, とこ 動詞-非自立 未然ウ接続, う 助動詞',
    ({ next }) => isOver(next) || isOneOf('か よ ぜ と', next),
  ],
  [
    'とか ない',
    'とか 動詞-非自立 未然形, ない 助動詞 基本形',
    place => isVerbToo(place) && isOneOf('と で', place.next),
  ],
  // 行かなさすぎ
  [
    'すぎ',
    'すぎ 動詞-非自立 連用形',
    ({ first, last }) => isTagged(first, '名詞-接尾') && last?.surface === 'さ',
  ],
  // 間に合わなくない？, まだ迷えなくて
  [
    'なく',
    'なく 助動詞',
    ({ first, last }) =>
      isTagged(first, '形容詞') &&
      last?.pos === '動詞' &&
      /^(命令ｅ|仮定形|未然|体言)/.test(last.conj ?? ''),
  ],
  [
    'ない',
    'ない 助動詞 基本形',
    ({ first, last }) =>
      isTagged(first, '形容詞') &&
      last?.pos === '動詞' &&
      /^(命令ｅ|仮定形|未然)/.test(last.conj ?? ''),
  ],
  // 家にいるかもしんない
  ['いるか も', 'いる 動詞-自立 基本形, かも 助詞-副助詞'],
  // 子供分からないかも, 俺かけなよ
  ['分 から', '分から 動詞-自立 未然形', isNegated],
  ['か け', 'かけ 動詞-自立 未然形', isNegated],
  ['か け な', 'かけ 動詞-自立 連用形, な 助詞-終助詞', ({ next }) => isOneOf('よ', next)],
  // まだ二日しか経ってないじゃん
  [
    'ない',
    'ない 助動詞 基本形',
    ({ first, last, next }) =>
      first.lemma === '泣く' && isOneOf('て で', last) && /^じゃ/.test(next?.surface ?? ''),
  ],
  // 甘えてくるんだ
  ['くるん', 'くる 動詞-非自立 基本形, ん 名詞-非自立', ({ last }) => isOneOf('て で', last)],
  // 実家帰っちゃうんだよね; 帰るんちゃう is 違う.
  [
    'ちゃう',
    'ちゃう 動詞-非自立 基本形',
    ({ first, last }) => isTagged(first, '動詞-自立') && /^連用/.test(last?.conj ?? ''),
  ],
  // 社風が合わなそう
  [
    'なそ う',
    'な 助動詞 ガル接続, そう 名詞-接尾',
    ({ last }) => last?.pos === '動詞' && last.conj === '未然形',
  ],
  // 明日まで雨もつかな
  ['も つか な', 'もつ 動詞-自立 基本形, か 助詞-副助詞, な 助詞-終助詞', isLasting],
  // 彼女できたんだって
  ['で きたん', 'でき 動詞-自立 連用形, た 助動詞 基本形, ん 名詞-非自立'],
  // 秘密話しちゃった; 長話しちゃった has its own noun.
  [
    '話 し',
    '話し 動詞-自立 連用形',
    ({ first, next }) => isTagged(first, '名詞-接尾') && /^[てたちと]/.test(next?.surface ?? ''),
  ],
  // 終電まで付き合わされた
  ['付き 合わさ', '付き合わ 動詞-自立 未然形, さ 動詞-接尾 未然形'],
  // 顔にやけてるよ
  ['に やけ', 'にやけ 動詞-自立 連用形', ({ last }) => isOneOf('顔 口元', last)],
  // スマホしまえ。
  ['し まえ', 'しまえ 動詞-自立 命令ｅ', ({ next }) => isOver(next) || isOneOf('よ って', next)],
  // 先に始めててって言った
  [
    'て てっ て',
    'て 動詞-非自立 連用形, て 助詞-接続助詞, って 助詞-格助詞',
    ({ next }) => isSaying(next),
  ],
  // お腹へこませたい
  ['へ こま', 'へこま 動詞-自立 未然形', ({ last }) => isOneOf('お腹 腹 おなか', last)],
  ['目盛っ', '目 名詞-一般, 盛っ 動詞-自立 連用タ接続'],
  ['通り かかる', '通りかかる 動詞-自立 基本形'],
  ['通り かかっ', '通りかかっ 動詞-自立 連用タ接続'],
  // パズルはまった？
  [
    'は まっ',
    'はまっ 動詞-自立 連用タ接続',
    ({ last }) => isOneOf('パズル ゲーム アニメ ドラマ 韓ドラ 漫画 サウナ', last),
  ],
  // 学校、休みなんだって; それがなんだって is 何.
  [
    'なん だって',
    'な 助動詞 体言接続, ん 名詞-非自立, だ 助動詞 基本形, って 助詞-格助詞',
    ({ last }) => isTagged(last, '名詞') || isTagged(last, '助詞-副助詞'),
  ],
  [
    'なん だ',
    'な 助動詞 体言接続, ん 名詞-非自立, だ 助動詞 基本形',
    ({ last }) => isTagged(last, '名詞') || isTagged(last, '助詞-副助詞'),
  ],
  // スマホ見すぎなんじゃない？
  [
    'なん じゃ',
    'な 助動詞 体言接続, ん 名詞-非自立, じゃ 助詞',
    ({ last }) => isTagged(last, '名詞') || last?.surface === 'すぎ',
  ],
  ['酔い 止め', '酔い止め 名詞'],
  // バーベキューやろうって話
  ['や ろう', 'やろ 動詞-自立 未然ウ接続, う 助動詞', ({ last }) => isTagged(last, '名詞')],
  // ネタバレすんなし
  ['すん なし', 'すん 動詞-自立 未然特殊, な 助詞-終助詞, し 助詞-接続助詞'],
  // 傘持ってけって言ったのに
  ['て けっ て', 'てけ 動詞-非自立, って 助詞-格助詞'],
  // してるしてる、二人いる
  [
    'し てる',
    'し 動詞-自立 連用形, てる 動詞-非自立 基本形',
    ({ first }) => isTagged(first, '助詞'),
  ],
  // ボーナスもらい忘れた
  [
    'も らい',
    'もらい 動詞-自立 連用形',
    ({ next }) => next?.pos === '動詞' || isOneOf('な そう っぱなし たい すぎ', next),
  ],
  // 一撃で持ってかれた
  ['て かれ', 'てか 動詞-非自立 未然形, れ 動詞-接尾 連用形'],
  // さあ、歩き出そう; 熱が出そう, and 飛び出そうとした; 目が飛び出そう
  [
    '出 そう',
    '出そ 動詞-非自立 未然ウ接続, う 助動詞',
    ({ last }) => last?.pos === '動詞' && last.conj === '連用形',
  ],
  ['飛び出 そう', '飛び出そ 動詞-自立 未然ウ接続, う 助動詞', ({ next }) => isOneOf('と', next)],
  ['抜け出 そう', '抜け出そ 動詞-自立 未然ウ接続, う 助動詞', ({ next }) => isOneOf('と', next)],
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
  // 米洗って, 手洗いたい, 皿洗いたい
  ['洗 って', '洗っ 動詞-自立 連用タ接続, て 助詞-接続助詞'],
  ['手洗 いたい', '手 名詞-一般, 洗い 動詞-自立 連用形, たい 助動詞'],
  ['皿洗い たい', '皿 名詞-一般, 洗い 動詞-自立 連用形, たい 助動詞'],
  ['缶切り たい', '缶 名詞-一般, 切り 動詞-自立 連用形, たい 助動詞'],
  // よくかんで食べて, ガムかんでる
  ['かん で', 'かん 動詞-自立 連用タ接続, で 助詞-接続助詞', isBitten],
  ['か ん でる', 'かん 動詞-自立 連用タ接続, でる 動詞-非自立', isBitten],
  // ご飯よそっといて
  [
    'よ そっと い',
    'よそっ 動詞-自立 連用タ接続, とい 動詞-非自立 連用タ接続',
    ({ next }) => isOneOf('て た', next),
  ],
  ['翌 月払い', '翌月 名詞-副詞可能, 払い 名詞'],
  // 海の近くに住んでたんだ
  ['で たん', 'で 動詞-非自立 連用形, た 助動詞 基本形, ん 名詞-非自立', isSoftened],
  // 借りちゃえ
  ['ちゃ え', 'ちゃえ 動詞-非自立 命令ｅ', ({ last }) => last?.pos === '動詞'],
  // 話通しといた
  ['通 し', '通し 動詞-自立 連用形', ({ next }) => /^(とい|て|た|とく)/.test(next?.surface ?? '')],
  // 予約取り消しとこ。
  [
    'とこ',
    'とこ 動詞-非自立 未然ウ接続',
    place => isTagged(place.last, '名詞') && isVerbToo(place) && isOver(place.next),
  ],
]

export const VERB_ENDINGS: readonly RecutRule[] = MISCUTS.map(ruleOf)
