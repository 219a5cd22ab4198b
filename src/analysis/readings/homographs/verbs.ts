import { isTagged } from '../../tokens'
import { type Homograph, type Place, wordsOf } from './homograph'

// Verbs and adjectives.

const SUFFERED = wordsOf('被害 損害 損失 迷惑 不利益 打撃 影響 恩恵 災難')
const UNFOLDING = wordsOf(
  '毛先 毛穴 瞳孔 差 点差 花 桜 梅 バラ つぼみ 傘 心 距離 間 本 ページ ファイル アプリ サイト 画面 メール リンク 会 会議 パーティー 画像 動画 ノート 辞書 教科書',
)
const VIEWS = wordsOf('景色 視界 道 運 運命 展望 未来 前 視野 世界')
const HUNGRY = wordsOf('お腹 おなか 腹 小腹')
const CROWDED = wordsOf('電車 バス 道 道路 車内 店内')
const IMAGINED = wordsOf(
  '夢 未来 将来 将来像 理想 弧 軌跡 放物線 曲線 カーブ 世界 世界観 物語 人生 社会 時代 心理 心情 歴史 人間 日常 関係 ' +
    '青春 恋 恋愛 愛 戦争 生活 暮らし 成長 葛藤 姿 様子 人間模様 絆 友情 ドラマ 半生 生涯 一生 ビジョン 構想 シナリオ 幸せ 悲劇 問題',
)
const POURED = wordsOf('お茶 茶 酒 お酒 ビール ワイン コーヒー')
const SPICY = wordsOf(
  'カレー ラーメン 料理 食べ物 もの もん 物 やつ 味 ソース スープ 鍋 麺 キムチ 唐辛子 わさび ワサビ 韓国料理 ' +
    '四川料理 麻婆豆腐 大根おろし 大根 玉ねぎ 生姜 担々麺 チキン 汁',
)
/** 辛いの好き？ and これ辛くない？ are asked over a meal. */
const TASTE = wordsOf('好き 苦手 平気 大丈夫 だめ ダメ 無理 食べ 嫌い いける')
const BURSTING = wordsOf('泡 豆 実 さや シャボン玉 バブル ポップコーン 栗 種 笑い 笑顔 若さ 火花')
const THIS = wordsOf('これ それ')
const FELT = wordsOf(
  '不安 疑問 希望 夢 恨み 恐怖 感情 危機感 憧れ 期待 思い 不満 好意 興味 関心 疑い ' +
    '悩み 恋心 違和感 罪悪感 劣等感 嫉妬 野望 野心 大志 幻想 親近感 敬意 印象 殺意 反感',
)
const PASSING = wordsOf(
  '火 熱 風 味 筋 意味 声 話 意見 案 企画 申請 審査 電車 バス 車 トラック 電気 ガス 水道 光 道 鼻 鼻筋 注文',
)
const PASSED = wordsOf('審査 試験 面接 書類 選考 予選 オーディション 検査 テスト')
const REGULARLY = wordsOf('毎日 毎週 毎朝 毎晩 ずっと 結局 けど て')
const GETTING_OFF = /^(ちゃ|て|た|と[いかきくけこ]|な$|なさ|ろ|ず|られ)/
const SCARED = wordsOf('人 客 お客 子供 子ども 友達 俺 私 みんな 弟 妹 猫')
const FALLING = wordsOf('雨 雪 雹 霰 槍 大雨 大雪 小雨 初雪 粉雪 霧雨 夕立 にわか雨 みぞれ')

export const VERBS_AND_ADJECTIVES: readonly Homograph[] = [
  // 辛っ！ is hot; つらっ is hardly ever written with it.
  { surface: '辛', from: ['つら'], to: 'から', when: ({ nextText }) => nextText === 'っ' },
  ...(['', 'い', 'く', 'かっ', 'けれ', 'さ'] as const).map(
    // 辛いカレー, カレーが辛い; 辛い時 is つらい.
    (ending): Homograph => ({
      surface: `辛${ending}`,
      from: [`つら${ending}`],
      to: `から${ending}`,
      when: ({ last, lastText, nextText, secondLast, secondNext, thirdNext }) =>
        // 人生とは辛いものだ
        (SPICY.includes(nextText) && !(nextText === 'もの' && secondNext?.lemma === 'だ')) ||
        (nextText === 'の' &&
          TASTE.includes(
            (/^[がはも]$/.test(secondNext?.surface ?? '') ? thirdNext : secondNext)?.surface ?? '',
          )) ||
        (nextText === 'ない' && SPICY.includes(secondNext?.surface ?? '')) ||
        (!last?.posDetail.startsWith('助詞') && THIS.includes(last?.surface ?? '')) ||
        // カレー辛い
        (isTagged(last, '名詞-一般') && SPICY.includes(lastText)) ||
        ((isTagged(last, '助詞') || lastText === '、') &&
          SPICY.includes(secondLast?.surface ?? '')) ||
        /^(美味し|おいし|うま|旨)い$/.test(secondNext?.lemma ?? ''),
    }),
  ),
  // お連れ様; 家族連れ is づれ.
  { surface: '連れ', from: ['づれ'], to: 'つれ', when: ({ lastText }) => lastText === 'お' },
  // お降りの際; 大降り is ぶり.
  { surface: '降り', from: ['ふり'], to: 'おり', when: ({ lastText }) => lastText === 'お' },
  ...(['い', 'く', 'き', 'か'] as const).flatMap((ending): Homograph[] => [
    {
      // 店が開く, 窓開いてる？, 開いた口; 本を開く, 差が開いた and 花が開いている are ひらく.
      surface: `開${ending}`,
      from: [`ひら${ending}`],
      to: `あ${ending}`,
      when: ({ last, lastText, nextText, secondLast, thirdLast }) => {
        // 避難所を三か所開いて
        if (lastText === 'を' || thirdLast?.surface === 'を') return false
        if (/^(ます|まし|ませ)$/.test(nextText)) return false
        const what = isTagged(last, '助詞') ? secondLast : last
        return !UNFOLDING.includes(what?.surface ?? '') && !(ending === 'か' && nextText === 'れ')
      },
    },
    {
      // お腹が空いた, 電車が空いている; 席が空く is あく.
      surface: `空${ending}`,
      from: [`あ${ending}`],
      to: `す${ending}`,
      when: ({ last, lastText, secondLast }) =>
        [...HUNGRY, ...CROWDED].includes(
          (isTagged(last, '助詞') ? secondLast?.surface : lastText) ?? '',
        ),
    },
  ]),
  ...(['い', 'く', 'き', 'か', 'け', 'こ'] as const).map(
    // 絵を描く; 未来を描く is えがく.
    (ending): Homograph => ({
      surface: `描${ending}`,
      from: [`えが${ending}`],
      to: `か${ending}`,
      when: ({ lastText, nextText, secondLast }) =>
        lastText === 'を' ? !IMAGINED.includes(secondLast?.surface ?? '') : nextText !== 'れ',
    }),
  ),
  ...(['', 'る', 'れ'] as const).flatMap((ending): Homograph[] => {
    // ピアノが弾ける; 泡が弾ける and 弾ける笑顔 are はじける.
    const isBursting = ({ last, nextText, secondLast }: Place) =>
      BURSTING.includes((isTagged(last, '助詞') ? secondLast : last)?.surface ?? '') ||
      BURSTING.includes(nextText) ||
      /^[飛散]/.test(nextText)
    const surface = `弾け${ending}`
    const [played, burst] = [`ひけ${ending}`, `はじけ${ending}`]
    return [
      { surface, from: [burst], to: played, when: place => !isBursting(place) },
      { surface, from: [played], to: burst, when: isBursting },
    ]
  }),
  ...(['ぐ', 'い', 'ぎ', 'が', 'ご'] as const).map(
    // お茶を注ぐ; 力を注ぐ is そそぐ.
    (ending): Homograph => ({
      surface: `注${ending}`,
      from: [`そそ${ending}`],
      to: `つ${ending}`,
      when: ({ lastText, secondLast }) =>
        lastText !== 'を' || POURED.includes(secondLast?.surface ?? ''),
    }),
  ),
  ...(['る', 'っ', 'り', 'れ', 'ろ'] as const).map(
    // 帽子を被る; 被害を被る is こうむる.
    (ending): Homograph => ({
      surface: `被${ending}`,
      from: [`こうむ${ending}`],
      to: `かぶ${ending}`,
      when: ({ secondLast }) => !SUFFERED.includes(secondLast?.surface ?? ''),
    }),
  ),
  ...(['り', 'ろ'] as const).map(
    // 雨が降りそう, 今にも降りそう; バスを降りる is おりる.
    (ending): Homograph => ({
      surface: `降${ending}`,
      from: [`お${ending}`, `くだ${ending}`],
      to: `ふ${ending}`,
      lemma: '降る',
      when: ({ last, lastText, nextText, secondLast }) =>
        FALLING.includes(lastText) ||
        FALLING.includes(secondLast?.surface ?? '') ||
        (nextText === 'そう' && (!last || ['記号', '副詞'].includes(last.pos))),
    }),
  ),
  {
    // 次で降りちゃった, 早く降りて; 雨が降る has 降って.
    surface: '降り',
    from: ['ふり', 'くだり'],
    to: 'おり',
    lemma: '降りる',
    when: ({ nextText }) => GETTING_OFF.test(nextText),
  },
  {
    surface: '下り',
    from: ['くだり'],
    to: 'おり',
    lemma: '下りる',
    when: ({ nextText }) => GETTING_OFF.test(nextText),
  },
  ...(['', 'る'] as const).map(
    // 色が塗れない; 泥に塗れる is まみれる.
    (ending): Homograph => ({
      surface: `塗れ${ending}`,
      from: [`まみれ${ending}`],
      to: `ぬれ${ending}`,
      when: ({ lastText }) => lastText !== 'に',
    }),
  ),
  {
    // 良い天気; より良い is よい, and so are wishes: 良いお年を.
    surface: '良い',
    from: ['よい'],
    to: 'いい',
    when: ({ lastText, nextText }) =>
      !['より', 'なお', '尚'].includes(lastText) && !/^(お年|お|旅)$/.test(nextText),
  },
  {
    // 景色が開けた; 窓が開けてある is あける.
    surface: '開け',
    from: ['あけ'],
    to: 'ひらけ',
    when: ({ lastText, secondLast }) =>
      lastText === 'が' && VIEWS.includes(secondLast?.surface ?? ''),
  },
  // 総会は六月に開かれる; nothing else is passive.
  {
    surface: '開か',
    from: ['あか'],
    to: 'ひらか',
    when: ({ nextText }) => /^れ/.test(nextText),
  },
  {
    // 決裁が下りる; 坂の下り is くだり.
    surface: '下り',
    from: ['くだり'],
    to: 'おり',
    when: ({ lastText, secondLast }) =>
      lastText === 'が' && ['決裁', '許可', '認可', '承認'].includes(secondLast?.surface ?? ''),
  },
  {
    // 敬意を表する; 気持ちを表す is あらわす.
    surface: '表し',
    from: ['あらわし'],
    to: 'ひょうし',
    lemma: '表する',
    when: ({ lastText, secondLast }) =>
      lastText === 'を' && ['敬意', '祝意', '弔意', '謝意'].includes(secondLast?.surface ?? ''),
  },
  ...(['く', 'い', 'き', 'か', 'け', 'こ'] as const).flatMap((ending): Homograph[] => [
    {
      // 不安を抱く; 子どもを抱く is だく.
      surface: `抱${ending}`,
      from: [`だ${ending}`],
      to: `いだ${ending}`,
      when: ({ lastText, secondLast }) =>
        lastText === 'を' && FELT.includes(secondLast?.surface ?? ''),
    },
  ]),
  // 皮を剥いだ; 皮を剥いた is むいた.
  {
    surface: '剥い',
    from: ['むい'],
    to: 'はい',
    lemma: '剥ぐ',
    when: ({ nextText }) => /^[でだじど]/.test(nextText),
  },
  // 爪を研いで.
  {
    surface: '研い',
    from: ['みがい'],
    to: 'とい',
    lemma: '研ぐ',
    when: ({ nextText }) => /^[でだじど]/.test(nextText),
  },
  // 驚かす, 人を脅かす; 地位を脅かす is おびやかす.
  ...(['す', 'し', 'さ', 'せ'] as const).map(
    (ending): Homograph => ({
      surface: `脅か${ending}`,
      from: [`おびやか${ending}`],
      to: `おどか${ending}`,
      when: ({ lastText, nextText, secondLast }) =>
        (lastText !== 'を' || SCARED.includes(secondLast?.surface ?? '')) &&
        /^(な|ない|すぎ|て|た|てる|ちゃ|ん)$/.test(nextText),
    }),
  ),
  // 映画を観に行く.
  {
    surface: '観',
    from: ['かん'],
    to: 'み',
    lemma: '観る',
    when: ({ nextText, secondNext }) =>
      nextText === 'に' && /^(行く|来る|いく|くる)$/.test(secondNext?.lemma ?? ''),
  },
  {
    // 火が通っている, 店の前を通ってる; 学校に通っている is かよっている.
    surface: '通っ',
    from: ['かよっ'],
    to: 'とおっ',
    lemma: '通る',
    when: ({ lastText, secondLast }) =>
      lastText === 'を' ||
      // 注文通ってますか
      PASSING.includes(lastText) ||
      (/^[がはも]$/.test(lastText) && PASSING.includes(secondLast?.surface ?? '')),
  },
  {
    // ジムに通ってない, 毎日通ってる; 審査に通った is とおった.
    surface: '通っ',
    from: ['とおっ'],
    to: 'かよっ',
    lemma: '通う',
    when: ({ lastText, secondLast }) =>
      (/^[にへ]$/.test(lastText) && !PASSED.includes(secondLast?.surface ?? '')) ||
      REGULARLY.includes(lastText),
  },
  { surface: '真に', from: ['しんに'], to: 'まに', when: ({ next }) => next?.lemma === '受ける' },
  // こっち来んといて; 来んの？ is くん.
  {
    surface: '来ん',
    from: ['くん'],
    to: 'こん',
    when: ({ nextText }) => /^(とい|でも|かっ|かい|ね|で)$/.test(nextText),
  },
  // お書きになる; 手書き is がき.
  { surface: '書き', from: ['がき'], to: 'かき', when: ({ lastText }) => lastText === 'お' },
  ...(['く', 'こ', 'か', 'き', 'け'] as const).map(
    // 飲み行く？; 暮れ行く空 is ゆく.
    (ending): Homograph => ({
      surface: `行${ending}`,
      from: [`ゆ${ending}`],
      to: `い${ending}`,
      when: ({ lastText }) =>
        /^[一-龥]+[ぁ-ん]$/.test(lastText) &&
        !/^(暮れ|移り|育ち|去り|消え|過ぎ|散り|沈み|死に|老い)$/.test(lastText),
    }),
  ),
  // 来週返しに来ます; 恩返し is がえし.
  {
    surface: '返し',
    from: ['がえし'],
    to: 'かえし',
    when: ({ last }) => isTagged(last, '名詞-副詞可能'),
  },
]
