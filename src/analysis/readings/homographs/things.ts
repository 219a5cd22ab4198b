import { hasKanji, isTagged } from '../../tokens'
import { type Homograph, isDescribed, isPredicate, type Place, wordsOf } from './homograph'

// Things, places and what else is a noun.

const AFTER_KANE = wordsOf(
  'が を は も に で だ だっ じゃ って なら より さえ しか か まで だけ ばかり ばっかり とか や ' +
    'なんか なんて',
)
const AFTER_HOKA = wordsOf('の に は も を が で と には にも では でも って 、 。 ？ ！')
const RIMMED = wordsOf('カップ コップ 皿 池 崖 眼鏡 メガネ 鍋 器 ベッド 窓 帽子 プール 茶碗')
const AUTHORITY = wordsOf('名 指揮 指導 監督 管理 条件 法 状況 支配 保護 約束')
const MOVING = wordsOf('移す 離れる 落ちる 追う 置く 出る 上る のぼる 帰る 戻る 住む 栄える 移る')
const isCompound = ({ last }: Place) =>
  ['名詞-一般', '名詞-サ変接続', '名詞-形容動詞語幹', '名詞-固有名詞', '名詞-接尾-一般'].some(tag =>
    isTagged(last, tag),
  )
/** 3歳上, 一つ下: more or less by so much. */
const isAfterAmount = ({ token, last, secondLast }: Place) =>
  isTagged(token, '名詞-接尾') &&
  (isTagged(last, '名詞-代名詞') ||
    isTagged(last, '名詞-接尾-助数詞') ||
    /^[一二三四五六七八九十幾]+つ$/.test(last?.surface ?? '') ||
    (last?.pos === '名詞' && isTagged(secondLast, '名詞-数')) ||
    ['サイズ', 'ランク', 'レベル'].includes(last?.surface ?? ''))

export const THINGS: readonly Homograph[] = [
  {
    // Money: 金を払う, 金ない, 貸した金. Gold: 18金, 純金.
    surface: '金',
    from: ['きん', 'きむ'],
    to: 'かね',
    when: ({ token, last, next, lastText, nextText }) =>
      (AFTER_KANE.includes(nextText) ||
        isTagged(next, '動詞-自立') ||
        isTagged(next, '形容詞-自立') ||
        isPredicate(last)) &&
      !isTagged(last, '名詞-数') &&
      !(
        hasKanji(lastText) &&
        !isTagged(last, '名詞-代名詞') &&
        (isTagged(token, '名詞-接尾') || (lastText.length === 1 && lastText !== '今'))
      ),
  },
  {
    // 他の人; その他 is そのた.
    surface: '他',
    from: ['た'],
    to: 'ほか',
    when: ({ next, lastText, nextText }) =>
      (!next || AFTER_HOKA.includes(nextText) || isTagged(next, '接頭詞')) &&
      !['その', '自', '利'].includes(lastText),
  },
  {
    // The way: そんな風に. The wind: 強い風.
    surface: '風',
    from: ['かぜ'],
    to: 'ふう',
    when: ({ last, lastText }) =>
      /^[そこあど]んな$|[いゆ]う$/.test(lastText) || last?.lemma === '言う',
  },
  {
    // この辺, そこら辺.
    surface: '辺',
    from: ['あたり'],
    to: 'へん',
    when: ({ lastText }) => /^[こそあど]の$|ら$/.test(lastText),
  },
  {
    // 心配性, 冷え性; 可能性 is せい.
    surface: '性',
    from: ['せい'],
    to: 'しょう',
    when: ({ lastText }) => /^(心配|苦労|凝り|冷え|貧乏|飽き)$/.test(lastText),
  },
  {
    // 守りに入る; 子守り is こもり.
    surface: '守り',
    from: ['もり'],
    to: 'まもり',
    when: ({ lastText }) => !lastText.endsWith('子'),
  },
  {
    // 土を掘る; （土） is Saturday.
    surface: '土',
    from: ['ど'],
    to: 'つち',
    when: ({ lastText, nextText }) =>
      !(/^[（(【［[]$/.test(lastText) && /^[）)】］\]]$/.test(nextText)),
  },
  {
    // 米五キロ; タイ米 is まい.
    surface: '米',
    from: ['まい'],
    to: 'こめ',
    when: ({ last, next }) => last?.pos !== '名詞' || isTagged(next, '名詞-数'),
  },
  // 帰りや; 里帰り is がえり.
  { surface: '帰り', from: ['がえり'], to: 'かえり', when: ({ last }) => last?.pos !== '名詞' },
  {
    // 角を曲がる, 二つ目の角.
    surface: '角',
    from: ['かく'],
    to: 'かど',
    when: ({ last, next }) =>
      (last?.pos !== '名詞' || isTagged(last, '名詞-副詞可能') || isTagged(last, '名詞-代名詞')) &&
      (!next || isTagged(next, '助詞')),
  },
  {
    // ゴミの分別; 分別のある大人 is ふんべつ.
    surface: '分別',
    from: ['ふんべつ'],
    to: 'ぶんべつ',
    when: ({ lastText, secondLast }) =>
      /^(ゴミ|ごみ)$/.test(lastText === 'の' ? (secondLast?.surface ?? '') : lastText),
  },
  // 3歳上; 歴史上 is じょう.
  { surface: '上', from: ['じょう'], to: 'うえ', when: isAfterAmount },
  // 3歳下; 影響下 is か.
  { surface: '下', from: ['か'], to: 'した', when: isAfterAmount },
  {
    // 話を盛りすぎ; 食べ盛り is ざかり.
    surface: '盛り',
    from: ['ざかり'],
    to: 'もり',
    when: ({ nextText }) => /^(すぎ|過ぎ)る?$/.test(nextText),
  },
  {
    // その名の下に; 木の下に is した.
    surface: '下',
    from: ['した'],
    to: 'もと',
    when: ({ lastText, nextText, secondLast }) =>
      lastText === 'の' &&
      /^[にで、]$/.test(nextText) &&
      AUTHORITY.includes(secondLast?.surface ?? ''),
  },
  // 所により雨; 案内所 is しょ.
  { surface: '所', from: ['しょ'], to: 'ところ', when: ({ last }) => last?.pos !== '名詞' },
  // お忙しい中, 頭ん中; 会議中 is ちゅう.
  {
    surface: '中',
    from: ['ちゅう'],
    to: 'なか',
    when: ({ lastText }) => /しい$|^ん$/.test(lastText),
  },
  {
    // 竹を切ると、中から光が; the dictionary takes it for China.
    surface: '中',
    from: ['ちゅう'],
    to: 'なか',
    when: ({ last, nextText }) =>
      (!last || isTagged(last, '記号')) && /^(から|に|は|へ|で|も)$/.test(nextText),
  },
  {
    // カップの縁; 何かの縁 is えん.
    surface: '縁',
    from: ['えん'],
    to: 'ふち',
    when: ({ lastText, secondLast }) =>
      lastText === 'の' && RIMMED.includes(secondLast?.surface ?? ''),
  },
  { surface: '物', from: ['ぶつ'], to: 'もの', when: isDescribed },
  // 結構人がいる, 最近親に会った; 現代人 and 親日 are no nouns by themselves.
  ...(['人 じん ひと', '親 しん おや', '端 はした はし'] as const).map((row): Homograph => {
    const [surface = '', from = '', to = ''] = row.split(' ')
    return { surface, from: [from], to, when: ({ token }) => isTagged(token, '名詞-一般') }
  }),
  // 運動不足, タクシー会社, カルビ丼.
  { surface: '不足', from: ['ふそく'], to: 'ぶそく', when: isCompound },
  { surface: '丼', from: ['どんぶり'], to: 'どん', when: isCompound },
  {
    surface: '会社',
    from: ['かいしゃ'],
    to: 'がいしゃ',
    when: ({ last, lastText }) => isTagged(last, '名詞-サ変接続') || /^[ァ-ヶー]+$/.test(lastText),
  },
  {
    // 一途な人; 増加の一途 is いっと.
    surface: '一途',
    from: ['いっと'],
    to: 'いちず',
    when: ({ nextText }) => /^[なにだ]$/.test(nextText),
  },
  {
    // いつも通り, 今まで通り; 駅まで通りを歩く is とおり.
    surface: '通り',
    from: ['とおり'],
    to: 'どおり',
    when: ({ lastText, secondLast }) =>
      lastText === 'いつも' ||
      (lastText === 'まで' && ['今', 'これ', 'それ'].includes(secondLast?.surface ?? '')),
  },
  {
    // 有力候補と目される.
    surface: '目',
    from: ['め'],
    to: 'もく',
    when: ({ lastText, nextText, secondNext }) =>
      lastText === 'と' && nextText === 'さ' && secondNext?.surface === 'れ',
  },
  {
    // 空手の形, 柔道の形.
    surface: '形',
    from: ['かたち'],
    to: 'かた',
    when: ({ lastText, secondLast }) =>
      lastText === 'の' && ['空手', '柔道', '武道'].includes(secondLast?.surface ?? ''),
  },
  // 一晩水に浸ける.
  {
    surface: '水',
    from: ['すい'],
    to: 'みず',
    when: ({ last }) => isTagged(last, '名詞-接尾-助数詞'),
  },
  {
    // 寒気が南下する, 上空の寒気; 寒気がする is さむけ.
    surface: '寒気',
    from: ['さむけ'],
    to: 'かんき',
    when: ({ nextText, secondNext }) =>
      !(
        /^[がもは]$/.test(nextText) &&
        ['する', '止まる', 'おさまる', 'ある'].includes(secondNext?.lemma ?? '')
      ) && nextText !== '、',
  },
  {
    // どうする術もない, 知る術がない; あの術 and 手術 are じゅつ.
    surface: '術',
    from: ['じゅつ'],
    to: 'すべ',
    when: ({ last, nextText, secondNext }) =>
      isPredicate(last) &&
      /^[はがもを]$/.test(nextText) &&
      /^(ない|無い|知る|持つ)$/.test(secondNext?.lemma ?? ''),
  },
  {
    // 京の都, 都を移す, 都に上る, 都へ; 都に申請する is と.
    surface: '都',
    from: ['と'],
    to: 'みやこ',
    when: ({ last, lastText, nextText, secondNext }) =>
      lastText === 'の' ||
      (last?.pos !== '名詞' &&
        (nextText === 'へ' ||
          (/^[をにが]$/.test(nextText) && MOVING.includes(secondNext?.lemma ?? '')))),
  },
  {
    // 厚く御礼申し上げます; 御礼の品 is おれい.
    surface: '御礼',
    from: ['おれい'],
    to: 'おんれい',
    when: ({ nextText }) => nextText.startsWith('申し上げ'),
  },
  { surface: '色', from: ['しょく'], to: 'いろ', when: ({ lastText }) => lastText === '何' },
  {
    // 側にいて, 側に置く; 反対側 is がわ.
    surface: '側',
    from: ['がわ'],
    to: 'そば',
    when: ({ last, nextText }) =>
      last?.pos !== '名詞' && !isPredicate(last) && !isTagged(last, '連体詞') && nextText === 'に',
  },
  // 実を言うと, 実は; 実がなる is み.
  {
    surface: '実',
    from: ['み'],
    to: 'じつ',
    when: ({ secondNext }) => secondNext?.lemma === '言う',
  },
  // この種の問題; この種をまく is たね.
  {
    surface: '種',
    from: ['たね'],
    to: 'しゅ',
    when: ({ last, lastText, nextText }) =>
      (isTagged(last, '連体詞') || lastText === 'ある') && nextText === 'の',
  },
  {
    // 空の箱; 空の色 is そら.
    surface: '空',
    from: ['そら'],
    to: 'から',
    when: ({ nextText, secondNext }) =>
      nextText === 'の' &&
      /^(箱|瓶|びん|缶|コップ|グラス|皿|容器|ペットボトル|財布|袋|バケツ)$/.test(
        secondNext?.surface ?? '',
      ),
  },
  {
    // 米の値段, 米炊いて, 米、; 米大統領 is about America.
    surface: '米',
    from: ['べい'],
    to: 'こめ',
    when: ({ last, next }) =>
      last?.pos !== '名詞' &&
      (!next || ['助詞', '助動詞', '動詞', '形容詞', '副詞', '記号'].includes(next.pos)),
  },
  {
    // 階段の下で; 先生の指導の下で is もと.
    surface: '下',
    from: ['もと'],
    to: 'した',
    when: ({ lastText, secondLast }) =>
      lastText === 'の' && !AUTHORITY.includes(secondLast?.surface ?? ''),
  },
  // いちご狩り, 檜風呂, 本場仕込み, 基礎固め.
  ...(
    ['狩り かり がり', '風呂 ふろ ぶろ', '仕込み しこみ じこみ', '固め かため がため'] as const
  ).map((row): Homograph => {
    const [surface = '', from = '', to = ''] = row.split(' ')
    return { surface, from: [from], to, when: isCompound }
  }),
  // 雪合戦, 安売り合戦.
  { surface: '合戦', from: ['かっせん'], to: 'がっせん', when: isCompound },
  // キャラメル味, 味噌味, 味が濃い; 真実味 and 赤味 are み.
  {
    surface: '味',
    from: ['み'],
    to: 'あじ',
    when: ({ lastText }) =>
      !/^(人間|真実|現実|新鮮|人情|面白|切実|親近|神秘|野性|切迫|[赤青黄黒白緑厚深凄嫌重渋丸旨甘辛苦酸])$/.test(
        lastText,
      ),
  },
  // 一目で分かる; 一目置く is いちもく.
  { surface: '一目', from: ['いちもく'], to: 'ひとめ', when: ({ next }) => next?.lemma !== '置く' },
  // 六時着, 東京着; 普段着 is ぎ.
  {
    surface: '着',
    from: ['ぎ'],
    to: 'ちゃく',
    when: ({ last, lastText }) =>
      isTagged(last, '名詞-接尾-助数詞') ||
      isTagged(last, '名詞-固有名詞-地域') ||
      ['夜中', '早朝', '深夜', '翌朝'].includes(lastText),
  },
  // 罰を受ける; 罰が当たる is ばち.
  {
    surface: '罰',
    from: ['ばち'],
    to: 'ばつ',
    when: ({ secondNext }) => secondNext?.lemma !== '当たる',
  },
  // 機を織る; 間を置く, まだ間がある
  {
    surface: '機',
    from: ['き'],
    to: 'はた',
    when: ({ nextText, secondNext }) => nextText === 'を' && secondNext?.lemma === '織る',
  },
  // 誤変換; 誤 alone is no word.
  { surface: '誤', from: ['あやま'], to: 'ご', when: ({ next }) => next?.pos === '名詞' },
  // 渋谷行きの電車.
  {
    surface: '行き',
    from: ['いき'],
    to: 'ゆき',
    when: ({ token, last }) => isTagged(token, '名詞-接尾') && isTagged(last, '名詞-固有名詞-地域'),
  },
  // 美味そうだ; 美味 alone is びみ.
  { surface: '美味', from: ['びみ'], to: 'うま', when: ({ nextText }) => nextText === 'そう' },
  // 寒気がする
  {
    surface: '寒気',
    from: ['かんき'],
    to: 'さむけ',
    when: ({ nextText, secondNext }) => /^[がは]$/.test(nextText) && secondNext?.lemma === 'する',
  },
]
