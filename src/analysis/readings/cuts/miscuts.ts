/*
 * Puts right the short words of everyday talk that the tokenizer joins, splits or tags wrongly. A
 * table pairs the pieces it makes with the words they are, often with a condition on the
 * neighbours, because the same letters can be right elsewhere. Longer decisions, such as whether の
 * and に mean "although" or whether a name stands in front of ちゃん, have functions of their own. At
 * the end, `ruleOf` turns the rows into rules that compare the pieces, ask the condition and only
 * then look up the new words. Nothing is remembered between calls: an answer depends on the tokens
 * and the dictionary alone.
 */
import { isTagged, type Lexicon, type Token } from '../../tokens'
import { isOver, isVerbToo, type Miscut, type Place, ruleOf } from './miscut'
import { isOneOf, isPlainEnd, isSaying, type RecutRule } from './recut'

// Particles, adverbs and other short words of talk, and what the tokenizer often makes of them.

/** 十分 before these is "enough"; 十分待つ is ten minutes. */
const ENOUGH_FOR =
  '使える 足りる 楽しい 楽しめる 食べれる 食べられる 美味しい おいしい 可愛い 間に合う 広い 高い 満足 ' +
  'きれい 綺麗 元気 あり得る'

/** 馬がはね、 is rare. */
const isOverBehindWa = ({ last, next }: Place) =>
  isOver(next) && !isOver(last) && !isOneOf('が を', last)

/**
 * それに and おまけに add something only when they open a sentence and what they add follows directly.
 * それに高いし has an adjective behind it and becomes a conjunction; それに乗る has a verb, so それ stays a
 * pronoun with its particle. With nothing behind, or with a comma, the answer is no as well, since
 * neither is among the listed parts of speech. The word in front must be a symbol or missing, so
 * 私もそれに is left alone.
 */
const isAddition = ({ last, next }: Place) =>
  isOver(last) && /^(名詞|形容詞|副詞|連体詞|接頭詞)$/.test(next?.pos ?? '')

/** What one notices or compares, so that の is a thing: 電車が遅れたのに気づいた. */
const NOTICED = '気づく 気付く 気がつく 驚く びっくり 対する 比べる 合わせる 続く'.split(' ')

/** What a thing is for: 作るのに使う. */
const PURPOSES = '使う かかる 必要 いい 良い 便利 時間 ちょうど 役立つ 最適 ぴったり'.split(' ')

/** What one does with one thing of several: 早いのに乗る, 大きいのにする. */
const CHOSEN = '乗る 乗れる する 決める 替える 換える 変える 取り替える'.split(' ')

/**
 * Decides whether の and に are joined into one のに, "although", or stay a thing and its particle.
 * The tests run from what is before the の to what is behind the に, and the first clear answer
 * returns. 頼んだのに来なかった passes them all: た ends a sentence, 来る is neither chosen, a purpose nor
 * noticed. A false answer changes nothing in the line, so doubtful cases keep the tokenizer's cut.
 */
function isAlthough({ last, next }: Place): boolean {
  // 九十過ぎてんのに
  const isFinished = isPlainEnd(last) || last?.conj === '体言接続特殊' || last?.surface === 'な'
  // "Although" needs a whole statement in front. Besides plain ends, な lets 静かなのに through, and
  // 体言接続特殊 the てん of 過ぎてんのに. At the start of a line there is no statement at all. Past this point
  // `last` is known to exist, and the tests below read its fields without asking again.
  if (!last || !isFinished) return false
  // With nothing more to come, there is no verb that the に could belong to: いいのに。 is a wish or a
  // complaint. This has to come before the tests below, which read the dictionary form of the next
  // word. It is also the one way for a plain verb to pass, as in 来るのに。
  if (!next || next.pos === '記号') return true
  // 早いのに乗る is "take the fast one". This must return early: an adjective counts as a state below,
  // and 乗る is in neither of the other two lists, so the line would otherwise end up as "although
  // it is fast". Behind other words the list is not asked, so 頼んだのに乗る can still be "although".
  if (last.pos === '形容詞' && CHOSEN.includes(next.lemma)) return false
  // Something that is so, rather than something one does, can be contrasted with what follows.
  // Dictionary forms are compared, so the な of 静かな counts through だ, and 知ってる through てる, which
  // the pattern also accepts on its own because the part before it may be empty.
  const isState = last.pos === '形容詞' || /^(ない|いる|だ|.*てる)$/.test(last.lemma)
  // た is enough by itself, whatever purpose follows, because what a thing is for is seldom told in
  // the past. A state passes only if no purpose follows, so 寝てるのにちょうどいい stays "just right for
  // sleeping". 作る is neither, so 作るのに使う fails here, and so does any other plain verb that has a
  // word behind it.
  const isMeant = last.lemma === 'た' || (isState && !PURPOSES.includes(next.lemma))
  // This list overrules even た. In 電車が遅れたのに気づいた the た makes `isMeant` true, but 気づく is what one
  // does with a fact, so の remains a thing and に its particle. The dictionary form is compared,
  // which is why 気づいた is found under 気づく.
  return isMeant && !NOTICED.includes(next.lemma)
}

/** Names that the dictionary lacks come in pieces: み|お|ちゃんと. */
const isName = (token: Token | undefined, lexicon: Lexicon) =>
  isTagged(token, '名詞-固有名詞-人名') ||
  // あい is also a verb.
  (/^[ぁ-ん]{2,}$/.test(token?.surface ?? '') &&
    lexicon(token!.surface).some(word => isTagged(word, '名詞-固有名詞-人名-名'))) ||
  (token?.pos === '名詞' && token.reading === '') ||
  (/^[ぁ-んァ-ヶ]$/.test(token?.surface ?? '') && !/^(助詞|助動詞)$/.test(token!.pos))

/**
 * A cut matches only the very pieces it lists, so one word may need several rows: なんでも comes as
 * なん|で|も and as なん|でも. The tag of the first piece can matter too: いい is changed only where it was
 * taken for a verb, よく only where it is 形容詞-非自立. Where one cut begins like another, the longer one
 * stands first: もうし|まっ is もう|しまっ, but the shorter row for もうし would fit there as well and make し a
 * form of する. A new row should be placed with that in mind.
 */
const MISCUTS: readonly Miscut[] = [
  // 持って行きなって and 行こうかなって
  [
    'なっ て',
    'な 助詞-終助詞, って 助詞-格助詞',
    ({ last }) => last?.surface === 'か' || (last?.pos === '動詞' && last.conj === '連用形'),
  ],
  // 待ってって言った, 書くって言ってた; これ持ってって is 持っていって.
  [
    'っ て',
    'って 助詞-格助詞',
    ({ last, next }) =>
      (isOneOf('て で', last) && isTagged(last, '助詞') && isSaying(next)) ||
      (last?.pos === '動詞' && last.conj === '基本形') ||
      // 無理でしょって
      isOneOf('でしょ だろ やろ', last),
  ],
  // 目を通していただく and 火を通してから; 話を通して分かる is "by".
  [
    'を通して',
    'を 助詞-格助詞-一般, 通し 動詞-自立 連用形, て 助詞-接続助詞',
    ({ last }) => isOneOf('目 火 筋 袖 糸 客', last),
  ],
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
  // そういえば昨日さ, but そういえばいい
  ['そう いえ ば', 'そういえば 接続詞', ({ next }) => !isOneOf('いい 良い よかっ 良かっ', next)],
  // おめでとう！いい一年に, これぐらいいいじゃん, 別々でもいいですか
  [
    'いい',
    'いい 形容詞-自立 基本形',
    ({ first, next }) =>
      first.pos === '動詞' &&
      (isOver(next) ||
        isOneOf('じゃん です っす よ ね けど から の と し か らしい', next) ||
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
  // こないださ、 and 昨日さ、, but 楽しさ
  [
    'さ',
    'さ 助詞-終助詞',
    ({ first, last }) =>
      isTagged(first, '名詞-接尾') &&
      (isTagged(last, '名詞-副詞可能') || isTagged(last, '名詞-代名詞')),
  ],
  // 大丈夫さ。 and 簡単さ！, but この静かさ、
  [
    'さ',
    'さ 助詞-終助詞',
    ({ last, next }) =>
      isOver(next) &&
      isOneOf(
        '大丈夫 だいじょうぶ 簡単 かんたん 平気 元気 楽勝 最高 完璧 無理 だめ ダメ 幸せ',
        last,
      ),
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
  // 変なとこない？
  ['と こ', 'とこ 名詞', ({ last }) => last?.surface === 'な' || isPlainEnd(last)],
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
  // みおちゃんと遊ぶ; 宿題ちゃんとやった is "properly".
  [
    'ちゃんと',
    'ちゃん 名詞-接尾-人名, と 助詞-並立助詞',
    ({ last, lexicon }) => isName(last, lexicon),
  ],
  // くるみちゃんと遊ぶ
  [
    'ちゃんと',
    'ちゃん 名詞-接尾-人名, と 助詞-並立助詞',
    ({ last, next }) =>
      /^[ぁ-ん]+$/.test(last?.surface ?? '') &&
      ['遊ぶ', '会う', '話す', '行く', '帰る', '一緒', '付き合う', 'けんか'].includes(
        next?.lemma ?? '',
      ),
  ],
  // あいちゃんとまいちゃんは
  [
    'ちゃ ん',
    'ちゃん 名詞-接尾-人名',
    ({ last, next, lexicon }) => isName(last, lexicon) && isTagged(next, '助詞'),
  ],
  // 神かよ！
  ['かよ', 'か 助詞-副助詞, よ 助詞-終助詞', ({ last, next }) => !isOver(last) && isOver(next)],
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
    ({ last, next }) => isOneOf('持っ 連れ 寄っ 乗せ 乗っ 食べ', last) && !isSaying(next),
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
      first.pos === '動詞' &&
      (['くださる', 'ちょうだい', 'しまう'].includes(next?.lemma ?? '') ||
        // それ始めます
        /^(始め|はじめ|続け|つづけ|過ぎ|出す|直す|切る|入れ)/.test(next?.lemma ?? '')),
  ],
  // つけとくときれいになる
  ['とき れい', 'と 助詞-接続助詞, きれい 名詞-形容動詞語幹'],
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
  // 週三とか。
  ['と か', 'とか 助詞-並立助詞', ({ last, next }) => last?.pos === '名詞' && isOver(next)],
  // 知らないでしょ、あんた。
  ['あん た', 'あんた 名詞-代名詞', ({ last, next }) => isOver(last) && isOver(next)],
  // 行きたいとことかある？
  ['と こと か', 'とこ 名詞, とか 助詞-並立助詞', ({ last }) => isPlainEnd(last)],
  // 何なのよもう
  ['よも う', 'よ 助詞-終助詞, もう 副詞', ({ last }) => isOneOf('の わ だ です', last)],
  // 別に怒ってない
  [
    '別 に',
    '別に 副詞',
    ({ last, next }) =>
      isOver(last) || isOneOf('いや いえ でも', last) || isOneOf('いい いらない', next),
  ],
  // どうしてもって言うなら
  ['どうして もって', 'どうしても 副詞, って 助詞-格助詞', ({ next }) => isSaying(next)],
  // 言われてみれば、そうかも。
  ['か も', 'かも 助詞-副助詞', ({ next }) => isOver(next) || isOneOf('ね よ です だ な', next)],
  // 三十分待ってやっと入れた
  ['やっ と', 'やっと 副詞', ({ first, last }) => first.pos === '動詞' && isOneOf('て で', last)],
  // 毎日帰りが遅い
  ['毎 日帰り', '毎日 名詞-副詞可能, 帰り 名詞-一般'],
  // 目が覚めて、それから眠れなかった
  ['それ から', 'それから 接続詞', ({ last }) => isOver(last)],
  // なんでもないよ, でも何でもう帰るの？
  ['なん で も', 'なんでも 副詞'],
  // なんだ、君か。
  ['なん だ', 'なんだ 感動詞', ({ last, next }) => isOver(last) && next?.surface === '、'],
  // ていうか、髪切った？
  ['ていう か', 'ていうか 接続詞', ({ last }) => isOver(last)],
  ['っていう か', 'っていうか 接続詞', ({ last }) => isOver(last)],
  // なんでもいいって言うのが一番困る
  ['なん でも', 'なんでも 副詞'],
  // やだやだ、帰りたくない
  [
    'や だ',
    'や 名詞-形容動詞語幹, だ 助動詞',
    ({ first, last }) => isTagged(first, '助詞') && last?.surface === 'だ',
  ],
  // それとこれとは話が別
  ['それと', 'それ 名詞-代名詞, と 助詞-並立助詞', ({ next }) => isOneOf('これ あれ', next)],
  // かもしんないけど, わかんなさすぎ
  ['かも しん ない', 'かも 助詞-副助詞, しん 動詞-自立 未然特殊, ない 助動詞 基本形'],
  [
    'な さ',
    'な 助動詞 ガル接続, さ 名詞-接尾-特殊',
    ({ first, last }) => isTagged(first, '形容詞') && last?.conj === '未然特殊',
  ],
  ['すぎ て', 'すぎ 動詞-非自立 連用形, て 助詞-接続助詞', ({ last }) => last?.surface === 'さ'],
  // どうしろってのよ
  ['ど うしろ', 'どう 副詞, しろ 動詞-自立'],
  // 何ですって
  ['何で すっ て', '何 名詞-代名詞, です 助動詞 基本形, って 助詞-格助詞'],
  // 死者ってなんで静かなの
  ['ってな んで', 'って 助詞-格助詞, なんで 副詞'],
  // それはね、 攻撃してはな！
  ['はね', 'は 助詞-係助詞, ね 助詞-終助詞', isOverBehindWa],
  ['はな', 'は 助詞-係助詞, な 助詞-終助詞', isOverBehindWa],
  ['はさ', 'は 助詞-係助詞, さ 助詞-終助詞', isOverBehindWa],
  // 雨がさ、 向こうがさ、
  ['雨がさ', '雨 名詞-一般, が 助詞-格助詞, さ 助詞-終助詞', ({ next }) => next?.surface === '、'],
  ['がさ', 'が 助詞-格助詞, さ 助詞-終助詞', ({ next }) => next?.surface === '、'],
  // 時間なんてないし。
  [
    'ないし',
    'ない 形容詞-自立 基本形, し 助詞-接続助詞',
    ({ last, next }) => isOver(next) || isTagged(last, '助詞'),
  ],
  // 残してはおるが, 到着してはおらん
  ['はおる', 'は 助詞-係助詞, おる 動詞-非自立 基本形', ({ last }) => isOneOf('て で', last)],
  ['はおら', 'は 助詞-係助詞, おら 動詞-非自立 未然形', ({ last }) => isOneOf('て で', last)],
  // すぐに行きますとも
  ['と も', 'とも 助詞', ({ last, next }) => last?.lemma === 'ます' && isOver(next)],
  ['それ じゃあ', 'それじゃあ 接続詞', ({ last }) => isOver(last)],
  // なんていうか、
  ['なん ていう', 'なんて 副詞, いう 動詞-自立 基本形', ({ last }) => isOver(last)],
  // 今から寝るとこ, するとかしないとか
  ['すると こ', 'する 動詞-自立 基本形, とこ 名詞'],
  ['すると か', 'する 動詞-自立 基本形, とか 助詞-並立助詞'],
  // どうかお考え直しください
  ['どう かお', 'どうか 副詞, お 接頭詞', ({ next }) => /^(名詞|動詞)$/.test(next?.pos ?? '')],
  // 安さのみならず
  ['のみ なら ず', 'のみならず 接続詞'],
  // 気まずいったらない
  ['っ たら', 'ったら 助詞', ({ last }) => last?.pos === '形容詞' && isPlainEnd(last)],
  // いつも知らない車が止まってる
  ['いつ も', 'いつも 副詞'],
  // なるほどと思った
  ['なる ほど', 'なるほど 感動詞', ({ last }) => isOver(last)],
  // よろしくって言ってた
  ['よろしくっ て', 'よろしく 副詞, って 助詞-格助詞', ({ next }) => isSaying(next)],
  // うちの夫ときたら
  [
    'とき たら',
    'と 助詞-格助詞, き 動詞-自立 連用形, たら 助動詞',
    ({ last }) => isTagged(last, '名詞'),
  ],
  // 温かいのでお願いします, いつものでいい
  [
    'ので',
    'の 名詞-非自立, で 助詞-格助詞',
    ({ last, next }) =>
      (isOneOf('お願い お願いします 大丈夫', next) && last?.pos === '形容詞') ||
      (isOneOf('いつも さっき 普通', last) && !isOver(next)),
  ],
  // 欲しいものないし。
  ['な いし', 'ない 形容詞-自立 基本形, し 助詞-接続助詞', ({ next }) => isOver(next)],
  // そんなことしよる
  [
    'ことし',
    'こと 名詞-非自立, し 動詞-自立 連用形',
    ({ last }) => isTagged(last, '連体詞') || isPlainEnd(last),
  ],
  // 思わずはいと答えた
  [
    'は いと',
    'はい 感動詞, と 助詞-格助詞',
    ({ next }) => isSaying(next) || next?.lemma === '答える',
  ],
  // 行くなんていう話
  [
    'なん ていう',
    'なんて 助詞-副助詞, いう 動詞-自立 基本形',
    ({ last }) => isPlainEnd(last) || isTagged(last, '名詞'),
  ],
  ['万 歳', '万歳 名詞-一般'],
  // 食べやしない
  [
    'やし ない',
    'や 助詞, し 動詞-自立 未然形, ない 助動詞 基本形',
    ({ last }) => last?.conj === '連用形',
  ],
  // 友達といた, 彼といて楽しい
  [
    'とい',
    'と 助詞-格助詞, い 動詞-自立 連用形',
    place =>
      /^名詞-(一般|代名詞|固有名詞|接尾)/.test(place.last?.posDetail ?? '') && !isVerbToo(place),
  ],
  // 誰かいたら
  [
    'かい',
    'か 助詞-副助詞, い 動詞-自立 連用形',
    ({ last, next }) => isOneOf('誰 だれ 何 なに', last) && /^[たてなま]/.test(next?.surface ?? ''),
  ],
  // 椅子にかけて待ってて; 明日にかけて is "until".
  [
    'にかけて',
    'に 助詞-格助詞, かけ 動詞-自立 連用形, て 助詞-接続助詞',
    ({ last }) => isOneOf('先 椅子 いす ソファ ソファー ベンチ 何 なに 壁 ハンガー 肩', last),
  ],
  // いい感じじゃん
  [
    '感じ',
    '感じ 名詞',
    ({ first, last, next }) =>
      first.pos === '動詞' &&
      isOneOf('いい な の こんな そんな あんな どんな 悪い', last) &&
      isOneOf('じゃん だ で が の かな', next),
  ],
  // お金貸してって言われた, 置いといてって何回も; 持ってって is 持っていって.
  [
    'てっ て',
    'て 助詞-接続助詞, って 助詞-格助詞',
    ({ last, next }) => isSaying(next) || isOneOf('とい どい', last),
  ],
  ['て っ て', 'て 助詞-接続助詞, って 助詞-格助詞', ({ last }) => isOneOf('とい どい', last)],
  // そんなこと言えば角が立つわな
  ['わな', 'わ 助詞-終助詞, な 助詞-終助詞', ({ last, next }) => isPlainEnd(last) && isOver(next)],
  // だいぶいいみたい, 魚が嫌いみたい, 夢みたい
  ['いい み たい', 'いい 形容詞-自立 基本形, みたい 名詞-非自立'],
  ['み たい', 'みたい 名詞-非自立', ({ last }) => last?.pos === '動詞' && last.conj === '連用形'],
  ['夢み たい', '夢 名詞-一般, みたい 名詞-非自立', ({ last }) => last?.surface !== 'を'],
  // 深いため息をついた
  ['ため 息', 'ため息 名詞'],
  // 歌詞が意味深すぎる
  ['意味 深', '意味深 名詞'],
  // いいねつけてね
  ['いい ね', 'いいね 名詞', ({ next }) => isOneOf('つけ 押し を が の もらっ くれ し', next)],
  // それに高いし, おまけに雨まで; それに乗る is "it".
  ['それ に', 'それに 接続詞', isAddition],
  ['おまけ に', 'おまけに 接続詞', isAddition],
  // 割と好き
  ['割 と', '割と 副詞', ({ last }) => !isTagged(last, '名詞')],
  // 一番手がかかる時期
  ['一 番手 が', '一番 名詞-副詞可能, 手 名詞-一般, が 助詞-格助詞'],
  // 掃除しちゃうのなんでだろ
  ['な んで', 'なんで 副詞', ({ next }) => isOneOf('だろ だっけ', next)],
  // 土曜ってなんか予定ある？
  ['ってな ん か', 'って 助詞-格助詞, なんか 助詞-副助詞'],
  ['ってな ん だ', 'って 助詞-格助詞, なん 名詞-代名詞, だ 助動詞 基本形'],
  // 自転車圏内の人
  ['圏 内の人', '圏内 名詞, の 助詞-連体化, 人 名詞-一般'],
  // まずいって言ってた
  ['まず いっ て', 'まずい 形容詞-自立 基本形, って 助詞-格助詞', ({ next }) => isSaying(next)],
  // 長続きのこつ, 持ち場につけ！
  ['のこ つ', 'の 助詞-連体化, こつ 名詞-一般'],
  [
    'つけ',
    'つけ 動詞-自立 命令ｅ',
    ({ first, last, next }) => first.pos === '名詞' && last?.surface === 'に' && isOver(next),
  ],
  ['わか れよ', 'わかれ 動詞-自立 命令ｅ, よ 助詞-終助詞'],
  // 俺についてこい
  [
    'について こい',
    'に 助詞-格助詞, つい 動詞-自立 連用タ接続, て 助詞-接続助詞, こい 動詞-非自立 命令ｉ',
  ],
  // 今朝風呂入った, 今朝顔洗った, 今度外で食べよう
  ['今 朝風呂', '今朝 名詞-副詞可能, 風呂 名詞-一般'],
  ['今 朝顔', '今朝 名詞-副詞可能, 顔 名詞-一般'],
  ['今 度外', '今度 名詞-副詞可能, 外 名詞-一般'],
  ['今 度胸', '今度 名詞-副詞可能, 胸 名詞-一般'],
  ['全 部外', '全部 名詞-副詞可能, 外 名詞-一般'],
  ['全 部首', '全部 名詞-副詞可能, 首 名詞-一般'],
  ['大 体外', '大体 名詞-副詞可能, 外 名詞-一般'],
  ['も うつけ', 'もう 副詞, つけ 動詞-自立 連用形'],
  // もうしまっちゃった
  ['もうし まっ', 'もう 副詞, しまっ 動詞-自立 連用タ接続 しまう'],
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
  // 毎日本を読む, 一日本を読んでた
  ['毎 日本', '毎日 名詞-副詞可能, 本 名詞-一般'],
  ['一 日本', '一 名詞-数, 日 名詞-接尾-助数詞, 本 名詞-一般'],
  // あの人は我が強い; 我が家 is "our house".
  ['我が', '我 名詞, が 助詞-格助詞', ({ next }) => next?.lemma === '強い'],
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
  // 音、なんか変じゃない？
  ['なん か', 'なんか フィラー', ({ last }) => isOver(last)],
]

/**
 * Keeps the order of the table. Each rule starts with the first piece of its cut, and the rest is
 * compared when the rule is tried. For もうこ|ない that means one more word to compare, a count of 2,
 * and three words in return: もう, こ and ない. The condition sees the word behind the whole cut as
 * `next`, here the one after ない. Cuts are split once, when the rules are built, but the new words
 * are read on every match, because the dictionary comes with the call.
 */
export const MISCUT_RULES: readonly RecutRule[] = MISCUTS.map(ruleOf)
