import { isTagged } from '../../tokens'
import { isOneOf, isOver, isPlainEnd, isSaying, type Miscut, type Place, startsAnew } from './recut'

// Particles and the ends of sentences, alone or joined to each other: のに, とか, かも, だから, そうだね.

/** 馬がはね、 is rare. */
const isOverBehindWa = ({ last, next }: Place) =>
  isOver(next) && !startsAnew(last) && !isOneOf('が を', last)

/** What one notices or compares, so that の is a thing: 電車が遅れたのに気づいた. */
const NOTICED =
  '気づく 気付く 気がつく 驚く びっくり 対する 比べる 合わせる 続く そっくり 似る'.split(' ')

/** What a thing is for: 作るのに使う. */
const PURPOSES = '使う かかる 必要 いい 良い 便利 時間 ちょうど 役立つ 最適 ぴったり'.split(' ')

/** 揺れるのに器用だ, but 通うのに不便, 覚えるのに大変. */
const GOOD_FOR =
  '不便 大変 有効 効果的 不向き 最高 十分 面倒 手頃 適切 最低 一苦労 苦労 静か 夢中 必死 精一杯'

/** What one does with one thing of several: 早いのに乗る, 大きいのにする. */
const CHOSEN =
  '乗る 乗れる する できる なる 決める 替える 換える 変える 取り替える 買い替える 切り替える 切り替わる 替わる 変わる'.split(
    ' ',
  )

function isAlthough({ last, next }: Place): boolean {
  // 九十過ぎてんのに
  const isFinished = isPlainEnd(last) || last?.conj === '体言接続特殊' || last?.surface === 'な'
  if (!last || !isFinished) return false
  if (!next || next.pos === '記号') return true
  // 黙ってるのには訳がある, 同じ面を向けているのにも理由がある
  if (isOneOf('は も', next)) return false
  if (last.pos === '形容詞' && last.lemma !== 'ない' && CHOSEN.includes(next.lemma)) return false
  const isState = last.pos === '形容詞' || /^(ない|たい|いる|ある|だ|.*てる)$/.test(last.lemma)
  const isTrait = isTagged(next, '名詞-形容動詞語幹') && !isOneOf(GOOD_FOR, next)
  const isMeant = last.lemma === 'た' || ((isState || isTrait) && !PURPOSES.includes(next.lemma))
  return isMeant && !NOTICED.includes(next.lemma)
}

/** もう、だから言ったのに, also without the comma. */
const BEFORE_A_REASON = 'もう まあ まぁ また ほんと 本当に ほんとに やっぱ やっぱり なんか'

export const PARTICLES: readonly Miscut[] = [
  // 慌てなくていいからゆっくり
  ['から', 'から 助詞-接続助詞', ({ last }) => last?.pos === '形容詞' && isPlainEnd(last)],
  // 辞められないんだよなっていう話
  [
    'なっ ていう',
    'な 助詞-終助詞, っていう 助詞-格助詞-連語',
    ({ last }) => isPlainEnd(last) || isTagged(last, '助詞-終助詞') || isOneOf('です ます', last),
  ],
  // 花とか猫とかから始める, but 一時間とかからない
  [
    'と かから',
    'とか 助詞-並立助詞, から 助詞-格助詞',
    ({ next }) => next !== undefined && !isOneOf('ない ず なかっ なく ん ねえ', next),
  ],
  // お前、応募者やって。
  [
    'や って',
    'やっ 動詞-自立 連用タ接続 やる, て 助詞-接続助詞',
    ({ last, next }) =>
      /(?:役|係|鬼|者|官|員|司会|幹事)$/.test(last?.surface ?? '') && isOver(next),
  ],
  // 生でよし、焼いてよし
  ['で よし', 'で 助動詞 連用形 だ, よし 形容詞-自立 文語基本形', ({ next }) => isOver(next)],
  // 自分ちと間違える
  [
    'ちと',
    'ち 動詞-自立 体言接続特殊２, と 助詞-格助詞',
    ({ last, next }) =>
      (isTagged(last, '名詞-代名詞') || isOneOf('自分 友達 親 兄 姉 弟 妹 先輩', last)) &&
      isOneOf('間違え 一緒 同じ 近い 比べ 違う 違っ 反対 逆', next),
  ],
  // 行くとこ全部ついてってたから
  [
    'て って たから',
    'て 助詞-接続助詞, っ 動詞-非自立 連用タ接続, て 動詞-非自立 連用形 てる, た 助動詞 基本形, から 助詞-接続助詞',
    ({ last }) => last?.pos === '動詞',
  ],
  // いいね、そういうの。
  ['そう いう', 'そういう 連体詞', ({ next }) => isOneOf('の', next)],
  // 出せないのだって口が大きいのに: a new sentence gives the reason.
  [
    'だ って',
    'だって 接続詞',
    ({ last, next }) => last?.surface === 'の' && isTagged(next, '名詞-一般') && !isSaying(next),
  ],
  // 小さく見えちゃってねえ
  ['ちゃっ て ねえ', 'ちゃっ 動詞-非自立 連用タ接続, て 助詞-接続助詞, ねえ 助詞-終助詞'],
  // 袖はピッタリなんだけど
  [
    'なん だ',
    'な 助動詞 体言接続, ん 名詞-非自立, だ 助動詞 基本形',
    ({ last, next }) => isTagged(last, '副詞') && isOneOf('けど から よ ね が', next),
  ],
  // もう一戦だけやったら寝る
  [
    'やっ たら',
    'やっ 動詞-自立 連用タ接続 やる, たら 助動詞 仮定形',
    ({ first, last }) => isTagged(first, '助動詞') && last?.surface === 'だけ',
  ],
  // うちのなんか、外に出たがらない
  [
    'の なん か',
    'の 助詞-連体化, なんか 助詞-副助詞',
    ({ last, next }) => last?.pos === '名詞' && isOver(next),
  ],
  // 覚えているのは名前のことだけ
  ['だ け', 'だけ 助詞-副助詞', ({ last, next }) => last?.pos === '名詞' && isOver(next)],
  // パチスロ打ってただけ
  ['ただ け', 'た 助動詞 基本形, だけ 助詞-副助詞', ({ last }) => isOneOf('て で', last)],
  // いつ買ったのかも思い出せない, but 行くのかもしれない
  [
    'かも',
    'か 助詞-副助詞, も 助詞-係助詞',
    ({ last, next }) =>
      last?.surface === 'の' &&
      /^(?:思い出せ|覚え|分から|わから|分かん|わかん|知ら|はっきり|忘れ|怪し|定か)/.test(
        next?.surface ?? '',
      ),
  ],
  // 動くともさ。
  [
    'とも さ',
    'とも 助詞-接続助詞, さ 助詞-終助詞',
    ({ last, next }) => isPlainEnd(last) && isOver(next),
  ],
  // 一人ではじめて, but 芽がではじめて
  ['ではじめ て', 'で 助詞-格助詞-一般, はじめて 副詞', ({ last }) => isTagged(last, '名詞')],
  // 世間ではぐれてるって言う
  [
    'で はぐれ',
    'で 助詞-格助詞, は 助詞-係助詞, ぐれ 動詞-自立 連用形 ぐれる',
    ({ last }) => isOneOf('世間 世の中', last),
  ],
  // 兵は五十はおりましょう
  [
    'はおり',
    'は 助詞-係助詞, おり 動詞-自立 連用形 おる',
    ({ last, next }) => isTagged(last, '名詞-数') && isOneOf('ます ましょ', next),
  ],
  // 賢いやつらでしてね
  [
    'で し て',
    'でし 助動詞 連用形, て 助詞-接続助詞',
    ({ last, next }) =>
      isTagged(last, '名詞') && !isTagged(last, '名詞-サ変接続') && isOneOf('ね ねえ な', next),
  ],
  // 納豆だのなんだの
  ['だ の な ん だ の', 'だの 助詞-並立助詞, なん 名詞-代名詞, だの 助詞-並立助詞'],
  ['なん だ の', 'なん 名詞-代名詞, だの 助詞-並立助詞', ({ last }) => last?.surface === 'だの'],
  // 寝てたっていうオチ, 一週間しのいでたからね
  [
    'たっ ていう',
    'た 助動詞 基本形, っていう 助詞-格助詞-連語',
    ({ last }) => isTagged(last, '助詞-接続助詞') || last?.conj === '連用タ接続',
  ],
  [
    'たから',
    'た 助動詞 基本形, から 助詞-接続助詞',
    ({ last }) => isTagged(last, '助詞-接続助詞') || last?.conj === '連用タ接続',
  ],
  // どう過ごすかなんですよ
  [
    'かな ん',
    'か 助詞-副助詞, な 助動詞 体言接続, ん 名詞-非自立',
    ({ last, next }) => isPlainEnd(last) && isOneOf('です だ でし だっ', next),
  ],
  // テント立てんのに一時間かかる, while 知ってんのに三回も聞く is "although".
  [
    'のに',
    'の 名詞-非自立, に 助詞-格助詞',
    ({ last, next }) =>
      /ん$/.test(last?.surface ?? '') &&
      !isOneOf('てん でん', last) &&
      (isTagged(next, '名詞-数') || isOneOf('時間 手間 金 お金 必要 十分 何 けっこう 結構', next)),
  ],
  // 知ってんのにつけてくれない
  ['の につけ', 'のに 助詞-接続助詞, つけ 動詞-自立 連用形'],
  // 画数がどうとかお義母さんがうるさい
  ...['母', '父', '姉', '兄'].map(
    (who): Miscut => [`と かお 義${who}さん`, `とか 助詞-並立助詞, お義${who}さん 名詞`],
  ),
  // 明日休みだかんな, ぬけがけはなしだかんな and 見てっかんな: かん is から.
  [
    'だか ん',
    'だ 助動詞 基本形, かん=から 助詞-接続助詞',
    ({ next }) => isOneOf('な ね ねー なー', next),
  ],
  ['な しだか ん', 'なし 名詞-一般, だ 助動詞 基本形, かん=から 助詞-接続助詞'],
  [
    'か ん',
    'かん=から 助詞-接続助詞',
    ({ last, next }) => isPlainEnd(last) && isOneOf('な ね ねー なー', next),
  ],
  [
    'かんな',
    'かん=から 助詞-接続助詞, な 助詞-終助詞',
    ({ last, next }) => isPlainEnd(last) && !isTagged(next, '助詞-格助詞'),
  ],
  // 温泉とかいいらしい, ヨガとかね、
  ['と かい い', 'とか 助詞-並立助詞, いい 形容詞-自立 基本形'],
  ['と かね', 'とか 助詞-並立助詞, ね 助詞-終助詞', ({ next }) => isOver(next)],
  // 魚とかいた？
  [
    'と かい た',
    'とか 助詞-並立助詞, い 動詞-自立 連用形 いる, た 助動詞 基本形',
    ({ next }) => next?.surface === '？',
  ],
  // 二時間半とかざらじゃん
  ['と かざら', 'とか 助詞-並立助詞, ざら 名詞-一般'],
  // チャンネル回すとかもな
  [
    'と かも',
    'とか 助詞-並立助詞, も 助詞-係助詞',
    ({ last, next }) => isPlainEnd(last) && !/^(?:しれ|知)/.test(next?.surface ?? ''),
  ],
  // 恨みっこなしだからな, 年が同じだから, それ俺のだから, すぐだから待ってて; もうだから言ったのに begins anew.
  [
    'だから',
    'だ 助動詞 基本形, から 助詞-接続助詞',
    ({ last }) =>
      isOneOf('なし 同じ おなじ の', last) ||
      (isTagged(last, '副詞') && !isOneOf(BEFORE_A_REASON, last)),
  ],
  // 野球しようぜー
  ['うぜー', 'う 助動詞, ぜー=ぜ 助詞-終助詞', ({ last }) => last?.conj === '未然ウ接続'],
  // いいよというもの以外, but ひどいというものの
  [
    'も の',
    'もの 名詞-非自立',
    ({ last, next }) => isOneOf('という といった', last) && !isOneOf('の', next),
  ],
  // 同一人物だったのかっ
  ['のか っ', 'の 名詞-非自立, か 助詞-副助詞, っ 助動詞', ({ last }) => isPlainEnd(last)],
  // わしは医者なんじゃ
  [
    'んじゃ',
    'ん 名詞-非自立, じゃ 助動詞 基本形',
    ({ last, next }) => isOneOf('な', last) && isOver(next),
  ],
  // 熱でもあるの？ asks; 医者でもある is "also".
  [
    'で も',
    'でも 助詞-副助詞',
    ({ last, next }) =>
      isOneOf('熱 用 用事 文句 恨み 悩み 不満 予定 約束 秘密 事情 心当たり', last) &&
      isOneOf('ある あっ あん あり', next),
  ],
  // まだかいのう
  ['かい のう', 'かい 助詞-終助詞, のう 助詞-終助詞'],
  // 待ってって言った, 書くって言ってた; これ持ってって is 持っていって.
  [
    'っ て',
    'って 助詞-格助詞',
    ({ last, next }) =>
      (isOneOf('て で', last) && isTagged(last, '助詞') && isSaying(next)) ||
      (last?.pos === '動詞' && last.conj === '基本形') ||
      // 無理でしょって
      isOneOf('でしょ だろ やろ っしょ', last),
  ],
  // 縁談を断ったそうね
  ['そうね', 'そう 名詞-特殊, ね 助詞-終助詞', ({ last }) => isPlainEnd(last)],
  ['そう', 'そう 名詞-特殊', ({ last, next }) => isPlainEnd(last) && isOneOf('ね よ', next)],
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
  ['で も', 'でも 接続詞', ({ last }) => startsAnew(last)],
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
  // 簡単そうでしょ, but 本当そうだよ
  [
    'そう',
    'そう 名詞-接尾-助動詞語幹',
    ({ first, last, next }) =>
      isTagged(first, '副詞') &&
      isTagged(last, '名詞-形容動詞語幹') &&
      !isOneOf('ほんと 本当 ほんとう 確か 絶対', last) &&
      isOneOf('でしょ でしょう だろ だろう だ です じゃん な に', next),
  ],
  // 正直なところが好き
  [
    'ところが',
    'ところ 名詞-非自立, が 助詞-格助詞',
    ({ last }) => isOneOf('な の', last) || last?.pos === '形容詞',
  ],
  // 神かよ！
  ['かよ', 'か 助詞-副助詞, よ 助詞-終助詞', ({ last, next }) => !startsAnew(last) && isOver(next)],
  // 服を並べるのに朝になると違うのを着る
  ['の に 朝', 'のに 助詞-接続助詞, 朝 名詞-副詞可能'],
  // 雲みたいなのになる
  [
    'のに なる',
    'の 名詞-非自立, に 助詞-格助詞, なる 動詞-自立',
    ({ last }) => last?.surface === 'な',
  ],
  // いびきがうるさくて、自分ので起きた
  [
    'ので',
    'の 助詞-連体化, で 助詞-格助詞',
    ({ last }) => isOneOf('自分 私 俺 僕 君 お前 友達', last),
  ],
  // 絶対目合ったって今
  ['たって 今', 'た 助動詞 基本形, って 助詞-格助詞, 今 名詞-副詞可能'],
  // 寝ないって決めてたのに気づいたら朝だった
  ...['気づい たら', '気付い たら', '気づけ ば', '気付け ば'].map(
    (noticed): Miscut => [
      `の に ${noticed}`,
      `のに 助詞-接続助詞, ${noticed.replace(' ', ' 動詞-自立, ')}`,
      ({ last }) => last?.surface === 'た',
    ],
  ),
  // 黙って見てなってことだ
  [
    'なっ て',
    'な 助詞-終助詞, って 助詞-格助詞',
    ({ last }) => isOneOf('て で', last) && isTagged(last, '助詞-接続助詞'),
  ],
  // 書類は間違えてばっかだし。
  [
    'だし',
    'だ 助動詞 基本形, し 助詞-接続助詞',
    ({ last }) => isTagged(last, '助詞-副助詞') || isTagged(last, '名詞-非自立'),
  ],
  // いませんよいたら困る
  [
    'よい たら',
    'よ 助詞-終助詞, い 動詞-自立 連用形 いる, たら 助動詞 仮定形',
    ({ last }) => isOneOf('ん です ます だ', last),
  ],
  // 照れてねえし　帰るぞ
  [
    'し',
    'し 助詞-接続助詞',
    ({ first, last, next }) =>
      first.pos === '動詞' &&
      last?.pos === '助動詞' &&
      isOneOf('ねえ ねー ない た だ', last) &&
      isOver(next),
  ],
  // 七十万もの橋
  ['もの', 'も 助詞-係助詞, の 助詞-連体化', ({ last }) => isTagged(last, '名詞-数')],
  // 夢かあ夢ねえ
  ['ね え', 'ねえ 助詞-終助詞', ({ last }) => isTagged(last, '名詞-一般')],
  // 店員さん出てきたやな予感しかしない
  [
    'や な',
    'や 名詞-形容動詞語幹, な 助動詞 体言接続',
    ({ next }) => isOneOf('予感 感じ 奴 やつ 気 こと 夢 客 匂い 天気', next),
  ],
  // 大丈夫ですもう二十年やってる
  ['で すもう', 'です 助動詞 基本形, もう 副詞', ({ next }) => !isOneOf('を が の は', next)],
  // どう使うかも含めて説明する, 誰かも知らない
  [
    'かも',
    'か 助詞-副助詞, も 助詞-係助詞',
    ({ next }) =>
      isOneOf('含め 知ら 分から わから 決まっ 決め 覚え 忘れ 教え 大事 大切 重要 気', next),
  ],
  // 夜勤明けでして、, but 自分でして
  [
    'で し て',
    'でし 助動詞 連用形, て 助詞-接続助詞',
    ({ last, next }) =>
      last?.pos === '名詞' && isOver(next) && !isOneOf('自分 一人 二人 家 部屋 みんな', last),
  ],
  // てことは
  ['てこ と', 'て 助詞-格助詞, こと 名詞-非自立'],
  // 寒いしかなり遠い, 友達ともう会った
  ['しか なり', 'し 助詞-接続助詞, かなり 副詞', ({ last }) => isPlainEnd(last)],
  ['とも う', 'と 助詞, もう 副詞'],
  ['でも う', 'で 助詞, もう 副詞'],
  ['けども う', 'けど 助詞, もう 副詞'],
  ['しも う', 'し 助詞, もう 副詞'],
  // やんねえと玄関が開かない
  ['ね えと', 'ねえ 助動詞, と 助詞-接続助詞'],
  // 取り寄せってできますか
  [
    'っ て',
    'って 助詞-格助詞',
    ({ first, last }) => isTagged(first, '助動詞') && /[一-龥][ぁ-ん]$/.test(last?.surface ?? ''),
  ],
  // 週三とか。, お風呂につかるとか。
  [
    'と か',
    'とか 助詞-並立助詞',
    ({ last, next }) =>
      isOver(next) && (startsAnew(last) || /^(?:名詞|動詞|形容詞|助動詞)$/.test(last!.pos)),
  ],
  // 行きたいとことかある？
  ['と こと か', 'とこ 名詞, とか 助詞-並立助詞', ({ last }) => isPlainEnd(last)],
  // 言われてみれば、そうかも。
  ['か も', 'かも 助詞-副助詞', ({ next }) => isOver(next) || isOneOf('ね よ です だ な', next)],
  // お願いするかもしれません, but 誰かもしれない
  [
    'か も',
    'かも 助詞-副助詞',
    ({ last, next }) => isOneOf('しれ 知れ', next) && !isTagged(last, '名詞-代名詞'),
  ],
  // 悪役とかいいですね
  ['と かいい', 'とか 助詞-並立助詞, いい 形容詞-自立 基本形'],
  // 不便ではあるものの慣れた
  [
    'もの の',
    'ものの 助詞-接続助詞',
    ({ last, next }) => /^(?:ある|いる|た)$/.test(last?.lemma ?? '') && next?.pos === '動詞',
  ],
  // かもしんないけど
  ['かも しん ない', 'かも 助詞-副助詞, しん 動詞-自立 未然特殊, ない 助動詞 基本形'],
  // 攻撃してはな！
  ['はな', 'は 助詞-係助詞, な 助詞-終助詞', isOverBehindWa],
  ['はさ', 'は 助詞-係助詞, さ 助詞-終助詞', isOverBehindWa],
  // 雨がさ、 向こうがさ、
  ['雨がさ', '雨 名詞-一般, が 助詞-格助詞, さ 助詞-終助詞', ({ next }) => next?.surface === '、'],
  ['がさ', 'が 助詞-格助詞, さ 助詞-終助詞', ({ next }) => next?.surface === '、'],
  // すぐに行きますとも
  ['と も', 'とも 助詞', ({ last, next }) => last?.lemma === 'ます' && isOver(next)],
  // 喧嘩でもした？, 茶でも出してやれ
  [
    'で も',
    'でも 助詞-副助詞',
    ({ last, next }) =>
      (isTagged(last, '名詞-サ変接続') && next?.lemma === 'する') ||
      // 畑でもやれば
      (isOneOf('畑 釣り ヨガ ゴルフ テニス ギター ピアノ 趣味', last) &&
        /^(?:やる|始める|する)$/.test(next?.lemma ?? '')) ||
      (isOneOf('茶 飯 酒 水 コーヒー 菓子', last) && next?.pos === '動詞') ||
      // カツ丼でも食うか, but 家でも食べる and 誰でも食べられる
      (isTagged(last, '名詞-一般') &&
        !isOneOf('家 店 外 部屋 会社 職場 食堂 車 海 山 人 子供 子ども 大人 犬 猫 片手 生', last) &&
        /^(?:食う|食べる|取る|頼む|つまむ)$/.test(next?.lemma ?? '')) ||
      (last?.pos === '名詞' && isOneOf('どうぞ いかが どう', next)),
  ],
  // どこかお痒いところは
  ['かお 痒い', 'か 助詞-副助詞, お 接頭詞, 痒い 形容詞-自立 基本形'],
  // 寒いしお鍋食べたい
  [
    'しお',
    'し 助詞-接続助詞, お 接頭詞',
    ({ last, next }) => last?.pos === '形容詞' && isPlainEnd(last) && next?.pos === '名詞',
  ],
  // 金ねえよ, もうねえだろ
  ...['ねえ', 'ねー'].map(
    (not): Miscut => [
      not,
      `${not} 助動詞`,
      ({ first, last, next }) =>
        !isTagged(first, '助動詞') &&
        (isOneOf('よ な から し けど だろ だろう なら わけ ぞ ぜ ん んだ', next) ||
          (isOneOf('が しか こと 関係 問題 興味 やる気', last) && isOver(next))) &&
        (startsAnew(last) ||
          last?.pos === '名詞' ||
          last?.pos === '副詞' ||
          isOneOf('は も が しか じゃ', last)),
    ],
  ),
  // 改札出たとこのコンビニ
  [
    'と この',
    'とこ 名詞, の 助詞-連体化',
    ({ last, next }) => last?.lemma === 'た' && next?.pos === '名詞',
  ],
  // 今でさえ, ほんとのこと
  ['さえ', 'さえ 助詞', ({ first, last }) => first.pos === '動詞' && isOneOf('で に', last)],
  ['ほん と の', 'ほんと 名詞, の 助詞-連体化'],
  // わけないじゃん知らない人だし
  ['じゃ ん', 'じゃん 助動詞', ({ last }) => last?.lemma === 'ない'],
  // 歩くとかさ、
  ['と かさ', 'とか 助詞-並立助詞, さ 助詞-終助詞', ({ next }) => next?.surface === '、'],
  // なんですけどでも, いやでも
  [
    'でも',
    'でも 接続詞',
    ({ first, last }) =>
      isTagged(first, '助詞-副助詞') &&
      isOneOf('けど から し よ ね です ます いや うん ああ え', last),
  ],
  // やればいいってもんじゃなくて
  [
    'もんじゃ',
    'もん 名詞-非自立, じゃ 助詞',
    ({ last, next }) => isOneOf('って た な', last) || isPlainEnd(last) || next?.lemma === 'ない',
  ],
  // 水曜かあ, but 何かあったらしい
  ['か あ', 'かあ 助詞', ({ next }) => !/^っ/.test(next?.surface ?? '')],
  // どうせ休みだし。
  [
    'だし',
    'だ 助動詞 基本形, し 助詞-接続助詞',
    ({ first, next }) => first.pos === '動詞' && isOver(next) && next?.surface !== '、',
  ],
  // 寝てたって連絡あった
  [
    'て たって 連絡',
    'て 動詞-非自立 連用形, た 助動詞 基本形, って 助詞-格助詞, 連絡 名詞-サ変接続',
  ],
  // 温かいのでお願いします, いつものでいい
  [
    'ので',
    'の 名詞-非自立, で 助詞-格助詞',
    ({ last, next }) =>
      (isOneOf('お願い お願いします 大丈夫', next) && last?.pos === '形容詞') ||
      isOneOf('いつも', last) ||
      (isOneOf('さっき 普通', last) && !isOver(next)),
  ],
  // 前に住んでたとこと違う
  [
    'たと こと',
    'た 助動詞 基本形, とこ 名詞, と 助詞-格助詞',
    ({ last }) => isTagged(last, '助詞-接続助詞'),
  ],
  ['と こと', 'とこ 名詞, と 助詞-格助詞', ({ last }) => isPlainEnd(last)],
  // 寝てたらしくて, but 貧乏たらしくて
  ['たらしく', 'た 助動詞 基本形, らしく 助動詞', ({ last }) => isTagged(last, '助詞-接続助詞')],
  // 市販のにちょっと足す: behind a noun "although" is なのに.
  ['のに', 'の 助詞-連体化, に 助詞-格助詞-一般', ({ last }) => isTagged(last, '名詞')],
  // お金貸してって言われた, 置いといてって何回も; 持ってって is 持っていって.
  [
    'てっ て',
    'て 助詞-接続助詞, って 助詞-格助詞',
    ({ last, next }) => isSaying(next) || isOneOf('とい どい', last),
  ],
  // 早く来てって
  ['て っ て', 'て 助詞-接続助詞, って 助詞-格助詞', ({ last }) => isOneOf('とい どい 来', last)],
  // そんなこと言えば角が立つわな
  ['わな', 'わ 助詞-終助詞, な 助詞-終助詞', ({ last, next }) => isPlainEnd(last) && isOver(next)],
  // 魚が嫌いみたい, 夢みたい
  ['み たい', 'みたい 名詞-非自立', ({ last }) => last?.pos === '動詞' && last.conj === '連用形'],
  ['夢み たい', '夢 名詞-一般, みたい 名詞-非自立', ({ last }) => last?.surface !== 'を'],
  // 分かるってもんだ
  ['もん だ', 'もん 名詞-非自立, だ 助動詞 基本形', ({ last }) => last?.surface === 'って'],
  // なさいますかお聞かせください
  [
    'かお',
    'か 助詞-副助詞／並立助詞／終助詞, お 接頭詞-名詞接続',
    ({ last, next }) => isOneOf('です ます', last) && /^(動詞|形容詞)$/.test(next?.pos ?? ''),
  ],
  // 配当とかに目がくらむ
  [
    'と かに',
    'とか 助詞-並立助詞, に 助詞-格助詞-一般',
    ({ last }) => !isOneOf('えび エビ 海老 ホタテ いくら イクラ うに ウニ', last),
  ],
  // 書くとかになっちゃう
  ['と か に', 'とか 助詞-並立助詞, に 助詞-格助詞-一般'],
  // 百均のでも使える
  [
    'でも',
    'でも 助詞-副助詞',
    ({ first, last }) => first.pos === '接続詞' && last?.surface === 'の',
  ],
  // 取引をしたってわけさ。
  ['わけ さ', 'わけ 名詞-非自立, さ 助詞-終助詞', ({ next }) => isOver(next)],
  // 血迷うたか is 血迷ったか.
  [
    'たか',
    'た 助動詞 基本形, か 助詞-副助詞／並立助詞／終助詞',
    ({ last, next }) => last?.pos === '動詞' && /う$/.test(last.surface) && isOver(next),
  ],
  // 弁当箱出してって毎日言ってるのに
  [
    'て っ て',
    'て 助詞-接続助詞, って 助詞-格助詞',
    ({ next }) => isOneOf('毎日 毎回 いつも ずっと 何度 何', next),
  ],
  // 出てきて、でも言い出せなくて
  [
    'でも',
    'でも 接続詞',
    ({ first, last }) => isTagged(first, '助詞-副助詞') && last?.surface === '、',
  ],
  // 誰が責任取るんだって話だよ
  [
    'ん だって',
    'ん 名詞-非自立, だ 助動詞 基本形, って 助詞-格助詞',
    ({ next }) => isSaying(next) || isOneOf('話', next),
  ],
  // 病院連れてくって話
  [
    'て くっ て',
    'て 助詞-接続助詞, く 動詞-非自立 基本形, って 助詞-格助詞',
    ({ last }) => isOneOf('連れ 持っ 買っ', last),
  ],
  // 前に住んでたとこの大家さん
  [
    'たと この',
    'た 助動詞 基本形, とこ 名詞, の 助詞-連体化',
    ({ last }) => isOneOf('て で', last),
  ],
  // そこは笑うとこや。
  ['とこや', 'とこ 名詞, や 助動詞 基本形', ({ last }) => isPlainEnd(last)],
  // 必ず返すからさ、
  [
    'から さ',
    'から 助詞-接続助詞, さ 助詞-終助詞',
    ({ first, last }) => first.pos === '形容詞' && isPlainEnd(last),
  ],
  // 飼ってたのにそっくりだ
  ['のに', 'の 名詞-非自立, に 助詞-格助詞', ({ next }) => isOneOf('そっくり 似てる 似', next)],
  // 猫かなんかじゃないの
  [
    'じゃ',
    'じゃ 助詞-副助詞',
    ({ first, last, next }) =>
      first.pos === '接続詞' && last?.surface === 'なんか' && isOneOf('ない ねえ ね なく', next),
  ],
  // 彼氏にさ、
  ['さ', 'さ 助詞-終助詞', ({ first, next }) => first.lemma === 'する' && isOver(next)],
  // かけすぎないでね
  [
    'ない で',
    'ない 助動詞 連用デ接続, で 助詞-接続助詞',
    ({ next }) => !next || isOneOf('ね よ', next),
  ],
  // よく川で泳いでたな
  [
    'たな',
    'た 助動詞 基本形, な 助詞-終助詞',
    ({ last }) => isTagged(last, '助詞-接続助詞') && last?.surface === 'で',
  ],
  // 手伝うとかしてよ
  [
    'と かし',
    'とか 助詞-並立助詞, し 動詞-自立 連用形',
    ({ last, next }) =>
      last?.conj === '基本形' && last.pos === '動詞' && isOneOf('て たら ない', next),
  ],
  // 明日雨やって。
  [
    'やっ て',
    'や 助動詞 基本形, って 助詞-格助詞',
    ({ last, next }) => isOver(next) && isOneOf('雨 雪 晴れ 休み 嘘 ほんま 中止 無理 あかん', last),
  ],
  // 知ったこっちゃねえ
  [
    'ねえ',
    'ねえ 助動詞',
    ({ first, last }) => first.pos === '助詞' && last?.surface === 'こっちゃ',
  ],
  // 昼間っから酒かよ
  ['っ から', 'っから 助詞-格助詞', ({ last }) => isTagged(last, '名詞')],
  // 足ひねるとかついてない
  ['と かつい', 'とか 助詞-並立助詞, つい 動詞-自立 連用タ接続 つく'],
  // どうでもいいとこ
  ['とこ', 'とこ 名詞', ({ first, last }) => first.pos === '動詞' && last?.surface === 'いい'],
  // 結構なお味, いじわるなお姉さん
  [
    'なお',
    'な 助動詞 体言接続, お 接頭詞',
    ({ last, next }) =>
      ((isTagged(last, '名詞-形容動詞語幹') || isOneOf('結構', last)) && isTagged(next, '名詞')) ||
      (isTagged(last, '名詞') && isOneOf('姉さん 兄さん 母さん 父さん', next)),
  ],
  // 米が高いんだそうな。
  ['だそ う な', 'だ 助動詞 基本形, そう 名詞-特殊, な 助詞-終助詞', ({ next }) => isOver(next)],
  // 失敗しておけ、だそうです, 米の値が上がる一方だそうな; 声をだそうな is about crying out.
  [
    'だそ う',
    'だ 助動詞 基本形, そう 名詞-特殊',
    ({ last, next }) => startsAnew(last) || (last?.pos === '名詞' && isOneOf('です な で', next)),
  ],
  // もう遅いしねえ。 俺はしねえ is about doing.
  ['し ねえ', 'し 助詞-接続助詞, ねえ 助詞-終助詞', ({ last }) => isPlainEnd(last)],
  ['し ねぇ', 'し 助詞-接続助詞, ねぇ 助詞-終助詞', ({ last }) => isPlainEnd(last)],
  // 高いので買う
  [
    'の で',
    'ので 助詞-接続助詞',
    ({ last, next }) => isPlainEnd(last) && last?.pos === '形容詞' && next?.pos === '動詞',
  ],
  // 呼んでるのに来ない
  [
    'の に',
    'のに 助詞-接続助詞',
    ({ last, next }) =>
      isOneOf('てる でる', last) && !isOneOf('は も', next) && !NOTICED.includes(next?.lemma ?? ''),
  ],
  // どうやって読み込まれるかにも左右される
  [
    'かに',
    'か 助詞-副助詞, に 助詞-格助詞',
    ({ last, next }) => isPlainEnd(last) && isOneOf('も は よって よる かかっ', next),
  ],
  // 頭痛いんで帰ります, but 痛いんではない
  [
    'ん で',
    'んで 助詞-接続助詞',
    ({ last, next }) =>
      isPlainEnd(last) &&
      (isOver(next) ||
        isOneOf('ね さ', next) ||
        /^(?:動詞|形容詞|副詞|名詞|連体詞)$/.test(next!.pos)),
  ],
  // 立派な城だそうな, but 力をだそう
  [
    'だそ う',
    'だ 助動詞 基本形, そう 名詞-特殊-助動詞語幹',
    ({ last, next }) => !isOneOf('を も', last) && isOneOf('な だ です で じゃ', next),
  ],
]
