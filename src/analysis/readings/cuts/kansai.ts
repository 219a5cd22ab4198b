/*
 * Mends how the tokenizer cuts Kansai speech, along with some Kyushu speech and lines from old
 * plays. Where neighbouring words are enough to tell, a row of a table says what was cut and what
 * it is; where the answer hangs on a verb's dictionary form or on the rest of the line, a function
 * works it out. Both kinds end in one list of rules, whose order counts because the first that
 * applies wins. The line is mended from left to right, so conditions see corrected words before
 * the place in question, but words as the tokenizer cut them behind it.
 */
import { isTagged, type Token } from '../../tokens'
import {
  type FindRecut,
  isBehindVerb,
  isNegated,
  isOneOf,
  isOver,
  isPlainEnd,
  isSaying,
  type Miscut,
  type Place,
  type Rule,
  startsAnew,
  wordOf,
  writtenAs,
} from './recut'

// How people speak in Kansai.

/** せやな and でもせやな. */
const opensAnswer = ({ last }: Place) => startsAnew(last) || last?.pos === '接続詞'

/**
 * Goes by spelling alone, so で counts whether it belongs to a verb, as in 飲んで, or to a noun. Rows
 * use it to tell a helping verb from a full one: こう behind て is 動詞-非自立, as in 入ってこうへん, and
 * elsewhere 動詞-自立.
 */
const isBehindTe = ({ last }: Place) => isOneOf('て で', last)

/** In Kansai 言うて is 言って, and 買うとこ 買っておこう. */
const isOfU = ({ last }: Place) => last?.pos === '動詞' && last.surface.endsWith('う')

/**
 * Both sides are needed. In 忘れ|て|も|た, も has て before it and た behind, so it is the verb; in
 * 食べ|て|も|いい only the left side fits, and も stays a particle. `next` is the word behind the whole
 * cut, not the second word of it.
 */
const isFinished = (place: Place) => isBehindTe(place) && isOneOf('た たら て てん', place.next)

/** 知らん and 聞かへん, 食べん and できん. */
const isNot = (token: Token | undefined) =>
  isOneOf('ん へん ひん', token) ||
  (token?.pos === '動詞' && /^(?:体言接続特殊|未然特殊)$/.test(token.conj ?? ''))

/** What somebody or something was: 男前やった. */
const BEING =
  '人 子 男前 美人 男 女 先生 学生 嘘 うそ 最高 最悪 初めて やつ 奴 頃 時 日 ほう はず つもり もん とこ 夢 話 味 店 休み 雨'

/** ええ人やん and ええで, but ええ今日は and ええ大丈夫 begin with "yes". */
/** What people in Kansai call good; ええカーテンで仕切って begins with a yes. */
const GOOD_THINGS =
  '天気 人 子 男 女 匂い におい 香り 声 音 顔 色 味 形 年 歳 話 曲 歌 店 湯 風呂 酒 景色 眺め 機会 考え 気分 気持ち 加減 ' +
  '感じ 格好 かっこ 家 車 服 靴 肉 魚 時間 時代 身分 旦那 嫁 先生 友達 奥さん 兄ちゃん 姉ちゃん おっさん 場所 席 値段 勝負 試合 季節 月 風 空気 思い出 案 写真 カメラ もん'

/**
 * At the start of a sentence ええ may be "yes", so what follows has to speak for "good": ええ人やん
 * passes because 人 is in the list, ええカーテンで does not and falls to the 感動詞 row below. ええ、 falls
 * there too, as a comma fits no test. Further on in a sentence a noun, a particle, an auxiliary or
 * the end of the line is enough. The row that asks this must therefore stay in front of the one
 * for "yes".
 */
const isGood = ({ last, next }: Place) =>
  startsAnew(last)
    ? ['助', '名詞-非自立'].some(tag => isTagged(next, tag)) ||
      isOneOf(GOOD_THINGS, next) ||
      isOneOf('やつ 奴 で', next)
    : !next || /^(?:名詞|助詞|助動詞)$/.test(next.pos)

/** Those are done, in Kansai too: 宿題やったら. */
const DONE = 'ゲーム テニス サッカー 野球 ピアノ それ これ あれ 何'

/** 財布やったら机の上にあるで is 財布だったら, as the rest of the line tells. */
const ifItIs: FindRecut = (tokens, i, lexicon) => {
  // At the start of a line there is no word before やっ, so the noun test below fails and the verb
  // is kept.
  const last = tokens[i - 1]
  // Nouns that take する are things one does, so やったら behind them stays a form of やる. The dictionary
  // does not tag everything one does that way, hence the extra list: ゲームやったら is "if you play".
  const isThing = isTagged(last, '名詞') && !isTagged(last, '名詞-サ変接続') && !isOneOf(DONE, last)
  // たら is left in place and only checked here. Nouns such as 男前 seldom get this far: their row in
  // the table turns やっ into an auxiliary in front of any form of た, without asking for further
  // signs of Kansai.
  if (!isThing || tokens[i + 1]?.surface !== 'たら') return null
  const isKansai = tokens.some(
    (token, k) =>
      isOneOf('へん ひん ねん やん やろ ええ あかん ほんま', token) ||
      (k > i + 1 &&
        isOneOf('で や わ', token) &&
        isPlainEnd(tokens[k - 1]) &&
        isOver(tokens[k + 1])),
  )
  // One word is swapped for one, so たら is the next to be looked at. Without a sign of Kansai, null
  // keeps the verb.
  return isKansai ? { count: 1, to: [wordOf(lexicon, 'やっ', '助動詞')] } : null
}

/** 食べよった is 食べた, said with some surprise, while 食べよっか is 食べようか. */
const surprised: FindRecut = (tokens, i, lexicon) => {
  // The word at i is the verb with よ stuck to it, as 食べよ in 食べよ|っ|た. The っ behind it is not tested
  // here: the row in `KANSAI` asks for it.
  const { surface, conj, lemma } = tokens[i]!
  // The word after っ decides: た or てん tells what happened, while 食べよ|っ|か has か and is left as it
  // is. Forms like 飲も end in another sound than よ and are left too.
  if (conj !== '未然ウ接続' || !surface.endsWith('よ') || !isOneOf('た てん', tokens[i + 2]))
    return null
  // Without its よ, 食べよ is 食べ. The dictionary form is handed on, so that the stem is looked up as a
  // form of the same verb and not of another spelled alike.
  const stem = wordOf(lexicon, surface.slice(0, -1), '動詞', '連用形', lemma)
  // 食べよ|っ becomes 食べ|よっ: the boundary moves by one letter, the text and the number of words stay
  // the same, and た is not touched.
  return { count: 2, to: [stem, wordOf(lexicon, 'よっ', '動詞-非自立')] }
}

/** 町奉行の手が回りやした: thieves in old plays say やす for ます, and 回り is no noun. */
const thievesSpeech: FindRecut = (tokens, i, lexicon) => {
  // The skipped second word is やし, which the row in `KANSAI` asks for. Near the end of a line the
  // slice is shorter, and `ta` is then undefined.
  const [stem, , ta] = tokens.slice(i, i + 3)
  // The tokenizer's own tag is not consulted, since it may say noun. What counts is whether the
  // dictionary also has this spelling as a verb in its 連用形, as it has 回り.
  const verb = wordOf(lexicon, stem!.surface, '動詞-自立', '連用形')
  // Without た, as in 雨やし, this may be や and し giving a reason, which the やし row in the table
  // handles when its turn comes. A noun that is no verb form as well is also left alone.
  if (ta?.surface !== 'た' || !verb) return null
  // The entry for まし is taken but keeps the spelling やし, so the text of the line does not change.
  // Both words are replaced at once, at the verb: the loop then goes on at た, and the やし row never
  // splits this one into や and し.
  return { count: 2, to: [verb, writtenAs(wordOf(lexicon, 'まし', '助動詞', '連用形'), 'やし')] }
}

/** なんで上がったんか忘れんねん is 忘れるのだ; nobody denies with ん in front of ねん but in 知らんねん. */
const willDo: FindRecut = (tokens, i, lexicon) => {
  // For 忘れ|ん|ねん these are 忘れ and 忘れる. ん is asked for by the row in `KANSAI`, not here.
  const { surface, lemma } = tokens[i]!
  // Only verbs whose dictionary form is this very spelling plus る pass: 忘れ plus る is 忘れる. In
  // 知ら|ん|ねん, 知ら plus る is not 知る, so its ん goes on denying.
  if (lemma !== `${surface}る` || tokens[i + 2]?.surface !== 'ねん') return null
  // Two words become one, 忘れん, a form of 忘れる itself, so that no separate ん is left to be taken for
  // "not". The line gets one word shorter, and ねん is looked at next.
  return { count: 2, to: [wordOf(lexicon, `${surface}ん`, '動詞', '体言接続特殊', lemma)] }
}

/**
 * The words of a cut are separated by spaces and must match the tokenizer's pieces exactly. In
 * what replaces them, the spelling in the text stands before = and the dictionary word it is taken
 * for behind it. Of rows that begin with the same word the first that applies wins, so きい ひん
 * behind て stands before the row without a condition, which would otherwise take both. Rows can
 * build on each other: in 出|へ|ん|で, へ and ん first become へん, and で, now behind へん, then passes as a
 * 終助詞.
 */
const MISCUTS: readonly Miscut[] = [
  // そんなあほな！
  ['あ ほな', 'あほ 名詞-形容動詞語幹, な 助動詞 体言接続 だ'],
  ['そんなあ ほな', 'そんな 連体詞, あほ 名詞-形容動詞語幹, な 助動詞 体言接続 だ'],
  // 言うたらあかんて言われた, 明日来るて, but 会うて is 会って
  [
    'て',
    'て=って 助詞-格助詞',
    place =>
      isTagged(place.first, '助詞-接続助詞') &&
      isPlainEnd(place.last) &&
      !isOfU(place) &&
      (isOver(place.next) || isSaying(place.next)),
  ],
  // わしがやっとくけん and 明日は仕事やけん, as in Hakata, where を is ば, の is と and 行きたい 行きたか
  ['やっと くけん', 'やっ 動詞-自立 連用タ接続 やる, とく 動詞-非自立 基本形, けん 助詞-接続助詞'],
  ['やけん', 'や 助動詞 基本形, けん 助詞-接続助詞', ({ last }) => last?.pos === '名詞'],
  [
    'ば',
    'ば=を 助詞-格助詞',
    ({ first, last, next }) =>
      isTagged(first, '助詞') && last?.pos === '名詞' && next?.pos === '動詞',
  ],
  [
    'と よ',
    'と=の 助詞-終助詞, よ 助詞-終助詞',
    ({ last, next }) => isPlainEnd(last) && isOver(next),
  ],
  [
    'た か',
    'たか=たい 助動詞 基本形',
    ({ last, next }) =>
      last?.conj === '連用形' &&
      isTagged(last, '動詞-自立') &&
      /[^し]$/.test(last.surface) &&
      last.lemma !== `${last.surface}る` &&
      isOver(next),
  ],
  // びびってなんかないやい！
  ['やい', 'やい=よ 助詞-終助詞', ({ last, next }) => isPlainEnd(last) && isOver(next)],
  // お前、昨日も言うとった
  [
    'とっ',
    'とっ 動詞-非自立 連用タ接続',
    place => isOfU(place) && isOneOf('た たら て', place.next),
  ],
  // 言わしまへん, 知らしまへん
  ...['言わ', '知ら', '行か', '分から', 'わから', 'いら'].map(
    (verb): Miscut => [`${verb}し まへん`, `${verb} 動詞-自立 未然形, しまへん=へん 助動詞`],
  ),
  // 話してみなって
  ['みな', 'み 動詞-非自立 連用形, な 助詞-終助詞', isBehindTe],
  // 泣くんじゃねえや
  ['ねえや', 'ねえ=ない 助動詞 基本形, や 助詞-終助詞', ({ last }) => isOneOf('じゃ も が', last)],
  // せやった？
  ['せ やっ', 'せ=そう 副詞-助詞類接続, やっ 助動詞', ({ last }) => startsAnew(last)],
  // 弟が「寝かせて」言いよった
  ['言いよっ', '言い 動詞-自立 連用形 言う, よっ 動詞-非自立'],
  // 帰ってきいひん
  ['きい ひん', 'きい=こ 動詞-非自立 未然形 くる, ひん 助動詞', isBehindTe],
  ['きい ひん', 'きい=こ 動詞-自立 未然形 くる, ひん 助動詞'],
  // よい嫁をもろうた
  ['もろう た', 'もろう=もらっ 動詞-自立 連用タ接続 もらう, た 助動詞 基本形'],
  ['え え よええ よ', 'ええ 形容詞-自立, よ 助詞-終助詞, ええ 形容詞-自立, よ 助詞-終助詞'],
  // 走れや！刺されんで！
  [
    'れ んで',
    'れん=れる 動詞-接尾 基本形, で 助詞-終助詞',
    ({ last, next }) => last?.pos === '動詞' && next?.surface === '！',
  ],
  // 聞いたら喜びまさあ, as craftsmen in old plays say
  [
    'ま さあ',
    'まさあ=ます 助動詞 基本形',
    ({ last }) => /[いきしちにびみりえけせてねべめれ]$/.test(last?.surface ?? ''),
  ],
  // なんじゃそりゃ
  [
    'じゃ',
    'じゃ 助動詞',
    ({ last, next }) => isOneOf('なん 何', last) && isOneOf('そりゃ こりゃ あれ それ これ', next),
  ],
  [
    'あん だ と',
    'あん=なん 名詞-代名詞, だ 助動詞 基本形, と 助詞-格助詞',
    ({ last }) => startsAnew(last),
  ],
  // 起こしてやんない
  ['やん', 'やん 動詞-非自立 未然特殊', place => isBehindTe(place) && isNegated(place)],
  ['けえ へん', 'けえ=こ 動詞-自立 未然形 くる, へん 助動詞'],
  // 昔からそうやったなあ
  [
    'やっ',
    'やっ 助動詞',
    ({ first, last, next }) =>
      first.pos === '動詞' && isOneOf('そう こう どう', last) && next?.surface === 'た',
  ],
  // ここで何をしておる
  ['おる', 'おる 動詞-非自立 基本形', isBehindTe],
  // 困ってしもうた, as old people and tales have it too
  ...['しも う た', 'しも うた'].map(
    (cut): Miscut => [cut, 'しもう=しまっ 動詞-非自立 連用タ接続, た 助動詞 基本形', isBehindTe],
  ),
  ...['しも う て', 'しも うて'].map(
    (cut): Miscut => [cut, 'しもう=しまっ 動詞-非自立 連用タ接続, て 助詞-接続助詞', isBehindTe],
  ),
  // ええ天気やし、 gives a reason as well: nothing is "done" behind a finished sentence.
  [
    'やし',
    'や 助動詞 基本形, し 助詞-接続助詞',
    ({ first, last, next }) =>
      first.lemma === 'やす' &&
      next?.lemma !== 'ない' &&
      !(next?.surface === 'ねえ' && (last?.conj === '連用形' || last?.surface === '来')),
  ],
  [
    'し',
    'し 助詞-接続助詞',
    ({ first, last, next }) =>
      first.lemma === 'する' &&
      (isPlainEnd(last) || last?.surface === 'や') &&
      next?.lemma !== 'ない' &&
      // 見てたしてた
      !next?.surface.startsWith('て'),
  ],
  // アホ言うとらんと, 誰も持っとらんかった
  [
    'と らん',
    'とら 動詞-非自立 未然形, ん 助動詞',
    ({ last }) =>
      last?.conj === '連用タ接続' || (last?.pos === '動詞' && last.surface.endsWith('う')),
  ],
  // 思ってたんと違う
  [
    'たんと',
    'た 助動詞 基本形, ん 名詞-非自立, と 助詞-格助詞',
    ({ last }) => last?.pos === '動詞' || isOneOf('て', last),
  ],
  // 行くねやったら, 知ってんねやけど
  ['ね やっ たら', 'ね 助詞-終助詞, やっ 助動詞 連用形, たら 助動詞 仮定形'],
  ['ね やけど', 'ね 助詞-終助詞, や 助動詞 基本形, けど 助詞-接続助詞'],
  // カレーやけど。 has burnt nobody.
  [
    'やけど',
    'や 助動詞 基本形, けど 助詞-接続助詞',
    ({ last, next }) =>
      last?.pos === '名詞' && isOver(next) && !isOneOf('手 足 指 舌 顔 腕 口', last),
  ],
  // わしにはようわからん, 今日はよう寝た; 朝はよう起きた is early.
  [
    'はよう',
    'は 助詞-係助詞, よう 副詞',
    ({ last, next }) =>
      /^(?:名詞|助詞)$/.test(last?.pos ?? '') &&
      next?.pos === '動詞' &&
      !/^(?:起きる|来る|帰る|行く|出る|する)$/.test(next.lemma),
  ],
  // なんかあったんか？
  [
    'あっ たんか',
    'あっ 動詞-自立 連用タ接続 ある, た 助動詞 基本形, ん 名詞-非自立, か 助詞-副助詞',
  ],
  // これで終いや, 恋でもしとるんちゃう？
  ['終 いや', '終い=仕舞い 名詞-一般, や 助動詞 基本形'],
  ['で もし とる', 'でも 助詞-副助詞, し 動詞-自立 連用形 する, とる 動詞-非自立 基本形'],
  // 気ぃつけなはれや
  ['な はれ', 'なはれ=なさい 動詞-非自立 命令ｉ'],
  // 手ぇ動かし
  ['手ぇ動 かし', '手ぇ=手 名詞-一般, 動かし 動詞-自立 連用形'],
  // 照れんでもええじゃろう
  ['え え', 'ええ 形容詞-自立 基本形', ({ last }) => isOneOf('も', last)],
  // なくすやつ、おらんで
  [
    'おら んで',
    'おら 動詞-自立 未然形 おる, ん 助動詞, で 助詞-終助詞',
    ({ last }) => !last || isOneOf('、 は も が', last),
  ],
  // 買うたん？ is 買ったの？
  ['たん', 'た 助動詞 基本形, ん 名詞-非自立', ({ last }) => last?.pos === '動詞'],
  // 勉強せえへんからやん
  [
    'やん',
    'やん 助動詞',
    ({ first, last, next }) => first.pos === '動詞' && isOneOf('から', last) && isOver(next),
  ],
  // 声出さんでもええ
  ['出 さん で も', '出さ 動詞-自立 未然形, ん 助動詞, で 助詞-格助詞, も 助詞-係助詞'],
  // この犬かわいない？ is かわいくない.
  ['かわ い ない', 'かわい 形容詞-自立 ガル接続, ない 助動詞 基本形'],
  // せやな is そうだな, and no form of する.
  ...['せ', 'そ'].flatMap((so): Miscut[] => [
    [`${so} や`, `${so}や=そう 副詞-助詞類接続`, opensAnswer],
    [
      so,
      `${so}=そう 副詞-助詞類接続`,
      ({ last, next }) => startsAnew(last) && isOneOf('やろ やん', next),
    ],
  ]),
  // ええですから今のうちに
  ['ええ です から', 'ええ 感動詞, ですから 接続詞', ({ last, next }) => !last && !isOver(next)],
  ...['え え', 'ええ'].flatMap((ee): Miscut[] => [
    [ee, 'ええ 形容詞-自立', isGood],
    [ee, 'ええ 感動詞', ({ last }) => startsAnew(last)],
  ]),
  ['え えん ちゃ うん', 'ええ 形容詞-自立, ん 名詞-非自立, ちゃう 動詞-自立, ん 名詞-非自立'],
  ['も うえ え', 'もう 副詞-一般, ええ 形容詞-自立'],
  ['ちゃ うかっ', 'ちゃう 動詞-自立, かっ 助動詞'],
  // それちゃうで, but 道それちゃう
  [
    'それ ちゃう',
    'それ 名詞-代名詞, ちゃう 動詞-自立',
    ({ last, next }) =>
      startsAnew(last) && (isOver(next) || isOneOf('で ねん やろ やん んか', next)),
  ],
  ['言 うとく', '言う 動詞-自立 連用タ接続, とく 動詞-非自立 基本形'],
  ['あか ん く', 'あかん 感動詞, く 助動詞 連用テ接続'],
  [
    'せん と い て',
    'せ 動詞-自立 未然ヌ接続, ん 助動詞, とい 動詞-非自立 連用タ接続, て 助詞-接続助詞',
  ],
  // 喜んでるんやったらええ
  [
    'やっ',
    'やっ 助動詞',
    ({ first, last, next }) =>
      first.pos === '動詞' && isTagged(last, '名詞-非自立') && isOneOf('たら た', next),
  ],
  // 忘れてもた and 忘れてもうた are 忘れてしまった.
  ['も', 'も 動詞-非自立', isFinished],
  ['もう', 'もう 動詞-非自立', isFinished],
  ['も うた', 'もう 動詞-非自立, た 助動詞 基本形', isBehindTe],
  [
    'も うたっ て',
    'もう 動詞-非自立, た 助動詞 基本形, って 助詞-格助詞',
    ({ last, next }) => isOneOf('て で', last) && (isOver(next) || isSaying(next)),
  ],
  ['も うたわ', 'もう 動詞-非自立, た 助動詞 基本形, わ 助詞-終助詞', isBehindTe],
  ['も うて ん', 'もう 動詞-非自立, てん 動詞-非自立 体言接続特殊', isBehindTe],
  ['も うてる', 'もう 動詞-非自立, てる 動詞-非自立 基本形', isBehindTe],
  ['も うて', 'もう 動詞-非自立, て 助詞-接続助詞', isBehindTe],
  ['もて', 'も 動詞-非自立, て 助詞-接続助詞', isBehindTe],
  // はよ寝なあかんで, 飲みすぎたらあかん
  ['なあ かん', 'な 助動詞 ガル接続, あかん 感動詞'],
  ['あ かん', 'あかん 感動詞', ({ last }) => isOneOf('たら だら て で ちゃ', last)],
  // 知らんかった is 知らなかった, and 知らんかってん 知らなかったんだ.
  ['かっ', 'かっ 助動詞', ({ first, last }) => first.pos === '動詞' && isNot(last)],
  ['か って ん', 'かっ 助動詞, てん 助詞-終助詞', ({ last }) => isNot(last)],
  // やりませんかって、声かけられた
  ['ませ ん か って', 'ませ 助動詞, ん 助動詞, か 助詞-副助詞, って 助詞-格助詞'],
  ['か って', 'かっ 助動詞, て 助詞-接続助詞', ({ last, next }) => isNot(last) && isOver(next)],
  [
    'こん かっ',
    'こ 動詞-自立 未然形 くる, ん 助動詞, かっ 助動詞',
    ({ last }) => isOneOf('と に も は て', last),
  ],
  // はよせな遅れる, はよしいや, but それはよしてくれ
  [
    'は よせ な',
    'はよ 形容詞-自立, せ 動詞-自立 未然ヌ接続, な 助詞',
    ({ last }) => !isTagged(last, '名詞'),
  ],
  ['は よし いや', 'はよ 形容詞-自立, しい 動詞-自立 命令ｒｏ, や 助動詞 基本形'],
  ['はよ し', 'は 助詞-係助詞, よし 動詞-自立 連用形 よす', ({ last }) => isTagged(last, '名詞')],
  // 貸したった漫画, せっかく作ったったのに
  ['たった', 'たっ 動詞-非自立 連用タ接続 たる, た 助動詞 基本形', isBehindVerb],
  // 荷物抱えとったら is 抱えていたら; 書きとったら writes down.
  [
    'とっ',
    'とっ 動詞-非自立 連用タ接続',
    ({ first, last }) =>
      isTagged(first, '動詞-自立') && last?.pos === '動詞' && last.lemma === `${last.surface}る`,
  ],
  // 傘持ってかんでええの？
  ['て かん で', 'てか 動詞-非自立 未然形, ん 助動詞, で 助詞-接続助詞'],
  // 言うたかて, うちかて忙しい
  ['たか て', 'た 助動詞 基本形, かて 助詞', ({ last }) => last?.pos === '動詞'],
  ['うちかて', 'うち 名詞-一般, かて 助詞'],
  // 先月も言うてたやん
  ['て た やん', 'て 動詞-非自立 連用形, た 助動詞 基本形, やん 助動詞'],
  // なんでわかんねん
  ['わか ん ねん', 'わかん 動詞-自立 体言接続特殊, ねん 助詞-終助詞'],
  // なんで怒ってはるの？
  [
    'はるの',
    'はる 動詞-非自立 基本形, の 助詞-終助詞',
    ({ last }) => isOneOf('て で くれ もろ', last),
  ],
  // どこ見て歩いとんじゃ
  [
    'とん',
    'とん 動詞-非自立',
    place => isBehindVerb(place) && isOneOf('じゃ ねん の のに', place.next),
  ],
  // 隣座っといたる, 教えたったら
  [
    'と いたる',
    'とい 動詞-非自立, たる 動詞-非自立 基本形',
    ({ last }) => last?.conj === '連用タ接続',
  ],
  [
    'たっ',
    'たっ 動詞-非自立 連用タ接続 たる',
    place => isBehindVerb(place) && isOneOf('た たら て', place.next),
  ],
  // 買うたはええけど, 細かいことはええんじゃ
  [
    'はええ',
    'は 助詞-係助詞, ええ 形容詞-自立',
    ({ last }) =>
      isOneOf('た に たまに こと 事 そこ 根 性格 天気 顔 頭 味 匂い 声 値段 景色', last) ||
      isTagged(last, '名詞-代名詞'),
  ],
  // 阪神また負けとるやん
  ['負け とる', '負け 動詞-自立 連用形, とる 動詞-非自立 基本形'],
  // 何しとるん？はよせんと遅れるよ
  [
    'は よせん',
    'はよ 形容詞-自立, せ 動詞-自立 未然ヌ接続 する, ん 助動詞 基本形',
    ({ last }) => startsAnew(last),
  ],
  // 寒うなってきたけぇ
  ...['たけぇ', 'たけえ'].map(
    (ta): Miscut => [ta, `た 助動詞 基本形, ${ta.slice(1)}=けえ 助詞-接続助詞`, isBehindVerb],
  ),
  // ようけ炊いたから
  ['よう け', 'ようけ=ぎょうさん 副詞'],
  // こっち来て座り。
  [
    '座り',
    '座り 動詞-自立 連用形',
    ({ first, last, next }) => first.pos === '名詞' && isOneOf('て で', last) && isOver(next),
  ],
  ['よか よ か', 'よか 形容詞-自立, よか 形容詞-自立', ({ last }) => startsAnew(last)],
  // なんちゅうか
  [
    'ちゅうか',
    'ちゅう=っちゅう 助詞-格助詞, か 助詞-副助詞',
    ({ last }) => last?.surface === 'なん',
  ],
  // 元気ないやん, 自信ないやんか
  ['な いやん', 'ない 形容詞-自立 基本形, やん 助動詞 基本形'],
  // ゆっくりしてき
  [
    'してき',
    'し 動詞-自立 連用形, てき 動詞-非自立',
    ({ last, next }) => isTagged(last, '副詞') && isOver(next),
  ],
  // 聞いてへん, 帰られへんで, 聞いてへんし
  [
    'へん',
    'へん 助動詞',
    ({ first, last }) => first.pos === '名詞' && (last?.pos === '動詞' || isOneOf('て で', last)),
  ],
  [
    'へんし',
    'へん 助動詞, し 助詞-接続助詞',
    ({ last }) => last?.pos === '動詞' || last?.surface === 'て',
  ],
  // やめときって
  ['とき', 'とき 動詞-非自立 連用形', place => place.first.pos === '名詞' && isBehindVerb(place)],
  // これじゃ帰られへんで
  ['で', 'で 助詞-終助詞', ({ last, next }) => isOneOf('へん ねん や ええ', last) && isOver(next)],
  // 何やっとんねん
  [
    'やっと ん',
    'やっ 動詞-自立 連用タ接続, とん 動詞-非自立',
    ({ next }) => isOneOf('ねん の', next),
  ],
  // 昨日も飲んで帰ってきよってん
  ['きよ っ', 'き 動詞-非自立 連用形 くる, よっ 動詞-非自立', ({ last }) => isOneOf('て で', last)],
  // あんたんとこの息子さん
  ['と この', 'とこ 名詞, の 助詞-連体化', ({ last }) => last?.surface === 'ん'],
  // どこで買わはったん？
  [
    'はっ たん',
    'はっ 動詞-非自立 連用タ接続, た 助動詞 基本形, ん 名詞-非自立',
    ({ last }) => last?.pos === '動詞' || last?.surface === 'て',
  ],
  // 俺かて行きたい
  ['か て', 'かて 助詞', ({ last }) => last?.pos === '名詞' || last?.lemma === 'た'],
  [
    'と きって',
    'とき 動詞-非自立 連用形, って 助詞-格助詞',
    ({ last }) => last?.pos === '動詞' && last.conj === '連用形',
  ],
  // なんかあったん？
  ['あっ たん', 'あっ 動詞-自立 連用タ接続 ある, た 助動詞 基本形, ん 名詞-非自立'],
  // あんたとはやっとられんわ
  [
    'やっと られ',
    'やっ 動詞-自立 連用タ接続 やる, とら 動詞-非自立 未然形, れ 動詞-接尾 未然形',
    isNegated,
  ],
  // 親切にしたったんか
  [
    'したっ た',
    'し 動詞-自立 連用形, たっ 動詞-非自立 連用タ接続 たる, た 助動詞 基本形',
    ({ last }) => isOneOf('に', last),
  ],
  // 男前やったやろ, 好きやったのに; ゲームやった is 遊んだ.
  [
    'やっ',
    'やっ 助動詞',
    ({ first, last, next }) =>
      first.pos === '動詞' &&
      next?.lemma === 'た' &&
      (isTagged(last, '名詞-形容動詞語幹') || isOneOf(BEING, last)),
  ],
  // お腹痛なってきた
  ['お 腹痛 なっ', 'お腹 名詞-一般, 痛 形容詞-自立 ガル接続, なっ 動詞-自立 連用タ接続 なる'],
  ['頭痛 なっ', '頭 名詞-一般, 痛 形容詞-自立 ガル接続, なっ 動詞-自立 連用タ接続 なる'],
  // もう半年なん？, 学生なん？ 何なん？ is "what".
  [
    'なん',
    'な 助動詞 体言接続, ん 名詞-非自立',
    ({ last, next }) =>
      isTagged(last, '名詞') && !isTagged(last, '名詞-代名詞') && next?.surface === '？',
  ],
  // 自分で考えや
  [
    '考え',
    '考え 動詞-自立 連用形',
    ({ first, last, next }) =>
      first.pos === '名詞' && isOneOf('で も 、', last) && isOneOf('や', next),
  ],
  // 近寄らんとこ is 近寄らないでおこう.
  [
    'とこ',
    'とこ 動詞-非自立 未然ウ接続',
    ({ first, last, next }) =>
      first.pos === '名詞' && last?.surface === 'ん' && isTagged(last, '助動詞') && isOver(next),
  ],
  // うちとこの息子, おばちゃんとこの子
  [
    'と この',
    'とこ 名詞, の 助詞-連体化',
    ({ last }) => isOneOf('うち わし おばちゃん おじちゃん ばあちゃん じいちゃん お隣 隣', last),
  ],
  // こないぎょうさんもろてもええの？
  ['こ ない', 'こない 副詞', ({ next }) => isOneOf('ぎょうさん ようけ なっ なる に 遅う', next)],
  // そりが合わへんくて
  [
    'く',
    'く 助動詞 連用テ接続',
    ({ last }) => isOneOf('へん ひん ん', last) && last?.pos === '助動詞',
  ],
  // In Kyushu, すぐわかるけん is すぐわかるから.
  ['け ん', 'けん 助詞-接続助詞', ({ last }) => isPlainEnd(last)],
  ['けん', 'けん 助詞-接続助詞', ({ first, last }) => first.pos === '動詞' && isPlainEnd(last)],
  ['じゃ けん', 'じゃ 助動詞, けん 助詞-接続助詞', ({ next }) => isOver(next)],
  // 内容入ってこうへん
  ['こう', 'こう 動詞-非自立 未然形', place => isBehindTe(place) && isOneOf('へん', place.next)],
  ['こう', 'こう 動詞-自立 未然形', ({ next }) => isOneOf('へん', next)],
  // 飴ちゃんいるか？
  ['いるか', 'いる 動詞-自立 基本形, か 助詞-副助詞', ({ next }) => next?.surface === '？'],
  // 元気出しいや
  ['出し いや', '出し 動詞-自立 連用形, い 動詞-非自立 連用形, や 助動詞 基本形'],
  // しゃあないやっちゃなあ
  ['やっ ちゃ', 'やっちゃ 名詞', ({ last }) => isPlainEnd(last) || isOneOf('ええ', last)],
  // まだ言うとるんかいな
  [
    'とる',
    'とる 動詞-非自立 基本形',
    ({ first, last }) =>
      isTagged(first, '動詞-自立') &&
      last?.pos === '動詞' &&
      (/う$/.test(last.surface) || last.lemma === `${last.surface}る`),
  ],
  // 嘘泣きやめい
  ['や めい', 'やめい 動詞-自立'],
  // 電話出へんかった
  ['へ ん', 'へん 助動詞', ({ last }) => isOneOf('出 来 見 寝', last)],
  // もう食べなあかん
  [
    'な',
    'な 助動詞 ガル接続',
    ({ first, last, next }) =>
      first.pos === '助詞' && last?.pos === '動詞' && isOneOf('あかん', next),
  ],
  // 電話出んかった
  ['出 ん かっ', '出 動詞-自立 未然形, ん 助動詞, かっ 助動詞'],
  ['来 ん かっ', '来 動詞-自立 未然形, ん 助動詞, かっ 助動詞'],
  // ゲームすな
  [
    'すな',
    'す 動詞-自立 文語基本形, な 助詞-終助詞',
    ({ last, next }) => isTagged(last, '名詞') && isOver(next),
  ],
  // 冷風しか出えへん
  ['え へん', 'えへん 助動詞', ({ last }) => isOneOf('出 寝 来 け せ', last)],
  ['えへん', 'えへん 助動詞', ({ last }) => isOneOf('出 寝 来 け せ', last)],
  // 今日仕事どやった？
  ['ど やっ', 'ど 副詞, やっ 助動詞', ({ next }) => next?.surface === 'た'],
  // せっかくやし買うとこか
  ['とこ', 'とこ 動詞-非自立 未然ウ接続', place => isOfU(place) && isOneOf('か', place.next)],
  // 荷物忘れんときや
  [
    'とき',
    'とき 動詞-非自立 連用形',
    ({ first, last, next }) => first.pos === '名詞' && isNot(last) && isOneOf('や', next),
  ],
  // 食券先買うといたほうがええ
  ['と いた', 'とい 動詞-非自立 連用タ接続, た 助動詞 基本形', isOfU],
  [
    'と い',
    'とい 動詞-非自立 連用タ接続',
    place => isOfU(place) && isOneOf('た て たら', place.next),
  ],
  // 何言うとんねん
  ['と ん', 'とん 動詞-非自立', place => isOfU(place) && isOneOf('ねん の じゃ や', place.next)],
  // 当たったんやって
  [
    'やっ て',
    'や 助動詞 基本形, って 助詞-格助詞',
    ({ last }) => isOneOf('ん', last) && isTagged(last, '名詞'),
  ],
  // 知らんおっちゃんと抱き合うた
  ['おっ ちゃんと', 'おっちゃん 名詞, と 助詞-格助詞'],
  // ふんわり感がのうなる
  ['の うなる', 'のう 形容詞-自立, なる 動詞-自立 基本形', ({ last }) => isOneOf('が', last)],
  [
    'の うなっ',
    'のう 形容詞-自立, なっ 動詞-自立 連用タ接続 なる',
    ({ last }) => isOneOf('が', last),
  ],
  // 前見ときや, 割り箸入れとき
  [
    'とき',
    'とき 動詞-非自立 連用形',
    ({ first, last, next }) =>
      first.pos === '名詞' &&
      isOneOf('見 寝 着 出 入れ', last) &&
      (isOver(next) || isOneOf('や', next)),
  ],
  // 声でかいて、
  ['で かい て', 'でかい 形容詞-自立 基本形, て 助詞-格助詞', ({ next }) => isOver(next)],
  // 動画とか見いひんから
  ['見 い ひん', '見い=見 動詞-自立 未然形 見る, ひん 助動詞'],
  // 朝起きひんくて
  ['朝起き ひん', '朝 名詞-副詞可能, 起き 動詞-自立 未然形, ひん 助動詞'],
  // 昨日のうちに言うときいな
  ['と きい', 'とき 動詞-非自立 連用形, い 動詞-非自立 連用形', isOfU],
]

/**
 * The table comes first, so that やっ is settled by its neighbours where they suffice, and `ifItIs`
 * searches the whole line only for what is left. The rows with null are for any word and are tried
 * after the rows for a particular one. Their third field is the word that must stand directly
 * behind; the functions skip that word without testing it, so changing the field changes what they
 * accept.
 */
export const KANSAI: readonly Rule[] = [
  ...MISCUTS,
  ['やっ', ifItIs],
  [null, surprised, 'っ'],
  [null, willDo, 'ん'],
  [null, thievesSpeech, 'やし'],
]
