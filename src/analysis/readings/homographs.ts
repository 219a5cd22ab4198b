import { hasKanji, isTagged, type Token } from '../tokens'
import { changeEach } from './rule'

// Words that are written alike and read by their sense. The dictionary gives them one reading,
// whatever stands around them.

type Place = {
  token: Token
  /** The tokens around it, and how they are written: "" where there is none. */
  last: Token | undefined
  next: Token | undefined
  lastText: string
  nextText: string
  secondLast: Token | undefined
  thirdLast: Token | undefined
  secondNext: Token | undefined
  thirdNext: Token | undefined
}

type Homograph = {
  surface: string
  /** The readings that `to` takes the place of. */
  from: readonly string[]
  to: string
  /** Where the word is another one by that. */
  lemma?: string
  when: (place: Place) => boolean
}

const wordsOf = (text: string): readonly string[] => text.split(' ')

const AFTER_NAN = wordsOf(
  '種類 部屋 駅 だ だっ だろ で でも です でし でしょ じゃ じゃん の て って と とか や なん なの 曜日 点 代 名 ' +
    '号 号室 号車 車線 両 世帯 教科 単位 学期 試合',
)
const AFTER_KANE = wordsOf(
  'が を は も に で だ だっ じゃ って なら より さえ しか か まで だけ ばかり ばっかり とか や ' +
    'なんか なんて',
)
const AFTER_HOKA = wordsOf('の に は も を が で と には にも では でも って 、 。 ？ ！')
const AFTER_AIDA = wordsOf('に は で も を が じゅう 中 ずっと 、 。')
const AFTER_JUPPUN = wordsOf(
  '後 前 間 ほど なら くらい ぐらい 以内 おき ごと しか 経っ 経つ 経て 遅れ 遅刻 待っ 待つ 待ち かかる かかり 置き 置く 置い',
)
const AFTER_KON = wordsOf(
  '学期 年度 期 回 度 週 週末 月 年 日 号 季 春 夏 秋 冬 朝 晩 夜 世紀 世界 国会 シーズン',
)
const AFTER_NANI = wordsOf('型 色 味 系 県 語 部')
const AFTER_NANPUN = wordsOf('か も で くらい ぐらい ほど 前 後 間 おき')
const AFTER_PERSON = wordsOf('は も に へ と から の で でも なら や って 限定 、 。')
/** Behind these 方 is no direction, not even in 多くの方が. */
const ONLY_PEOPLE = wordsOf('多く 大勢 名 複数 以上 未満 以下 初めて はじめて 中')
const PEOPLE = wordsOf(
  '女性 男性 リスナー 視聴者 読者 学生 担当 年配 高齢 地元 スタッフ 会員 初心者 ファン 店 患者 海外 外国 ' +
    '一般 多く 大勢 世代 代 年寄り 近所 独身 利用 希望 参加 来店 来場 中 初めて はじめて 他 ほか 別 名 複数 ' +
    '以上 未満 以下 初診 再診 在住 出身 県民 番 番号 関係 賛成 反対 家族 経験者 妊婦 男女',
)
const KIND = wordsOf('優しい やさしい 偉い 素敵 素晴らしい 親切 立派 気さく')
const POLITE_THINGS = wordsOf('お加減 お金 お酒 お茶 お店 お話 お腹 お体 お天気 お土産 ご飯')
const SUFFERED = wordsOf('被害 損害 損失 迷惑 不利益 打撃 影響 恩恵 災難 罪')
const UNFOLDING = wordsOf(
  '差 点差 花 つぼみ 傘 心 距離 間 本 ページ ファイル アプリ サイト 画面 メール リンク 会 会議 パーティー 画像 動画 ノート 辞書 教科書',
)
const VIEWS = wordsOf('景色 視界 道 運 運命 展望 未来 前 視野 世界')
const HUNGRY = wordsOf('お腹 おなか 腹 小腹')
const CROWDED = wordsOf('電車 バス 道 道路 車内 店内')
const DRAWN = wordsOf('絵 漫画 マンガ イラスト 似顔絵 図 地図 眉 眉毛 線 丸 円')
const POURED = wordsOf('お茶 茶 酒 お酒 ビール ワイン コーヒー')
const HABITS = wordsOf('タバコ たばこ 煙草 酒 お酒 仕事 会社 バイト 学校 大学 部活 ゲーム')
const FRESH = wordsOf('魚 野菜 果物 肉 花 カニ 海鮮 食材 朝ご飯 お土産')
const SPICY = wordsOf(
  'カレー ラーメン 料理 食べ物 もの もん 物 やつ 味 ソース スープ 鍋 麺 キムチ 唐辛子 わさび ワサビ 韓国料理 ' +
    '四川料理 麻婆豆腐',
)
/** 辛いの好き？ and これ辛くない？ are asked over a meal. */
const TASTE = wordsOf('好き 苦手 平気 大丈夫 だめ ダメ 無理 食べ 嫌い いける')
const BURSTING = wordsOf('泡 豆 実 さや シャボン玉 バブル ポップコーン 栗 種 笑い 笑顔 若さ 火花')
const THIS = wordsOf('これ それ')
const FELT = wordsOf(
  '不安 疑問 希望 夢 恨み 恐怖 感情 危機感 憧れ 期待 思い 不満 好意 興味 関心 疑い',
)
const SETTLED = wordsOf('決まる 決する 判明 影響 占める')
const EMPTY_PLACES = wordsOf('道 夜道 場所 所 ところ とこ 山 山道 森 通り 路地 公園 部屋 街 海岸')
const HORNED = wordsOf('鹿 牛 羊 鬼 山羊')
const RIMMED = wordsOf('カップ コップ 皿 池 崖 眼鏡 メガネ 鍋 器 ベッド 窓 帽子 プール 茶碗')
const AUTHORITY = wordsOf('名 指揮 指導 監督 管理 条件 法 状況 支配 保護 約束')
const TIMES = wordsOf('しばらく まで 時間 冬 夏 春 秋 夜 昼 休み 夏休み 留守 授業 仕事 会議')
const PASSING = wordsOf(
  '火 熱 風 味 筋 声 話 意見 案 企画 申請 審査 電車 バス 車 トラック 電気 ガス 水道 光 道 鼻',
)
const PERSONS = wordsOf('男 女 彼 彼女 少年 少女 母 父 老人 私 僕 俺 子供 子ども 赤ん坊')
const RULERS = wordsOf('天皇 王 国王 皇帝 女王 将軍 幕府 主君 殿 殿様 信長 秀吉 家康')
const MOVING = wordsOf('移す 離れる 落ちる 追う 置く 出る 上る のぼる 帰る 戻る 住む 栄える 移る')
const FALLING = wordsOf('雨 雪 雹 霰 槍 大雨 大雪 小雨')

/** この間 can come as three words; 彼との間 is no such case. */
const isOneKana = (text: string) => /^[ぁ-ゖァ-ヺ]$/.test(text) && text !== 'と'

const isPredicate = (token: Token | undefined) =>
  isTagged(token, '動詞') || isTagged(token, '形容詞') || isTagged(token, '助動詞')

/** 若い者, 食べる物, 次の者: behind what describes it, and not part of a compound. */
const isDescribed = ({ last }: Place) =>
  isPredicate(last) || isTagged(last, '連体詞') || isTagged(last, '助詞-連体化')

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

const WEATHER = /^(晴れ?|曇り?|雨|雪)$/

const HOMOGRAPHS: readonly Homograph[] = [
  {
    // 何で, 何の; 何を is なに.
    surface: '何',
    from: ['なに'],
    to: 'なん',
    when: ({ nextText }) => AFTER_NAN.includes(nextText),
  },
  {
    // 何型, 何色; 何回 is なんかい.
    surface: '何',
    from: ['なん'],
    to: 'なに',
    when: ({ nextText }) => AFTER_NANI.includes(nextText),
  },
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
    // 終わった後で, 食事の後に.
    surface: '後',
    from: ['のち'],
    to: 'あと',
    when: ({ last, lastText, nextText }) =>
      (isTagged(last, '助動詞') && /^[ただ]$/.test(lastText)) ||
      (lastText === 'の' && /^[にで]$/.test(nextText)),
  },
  {
    // 後は何が, かなり後の, いや、後から; 食後, 終了後 are ご.
    surface: '後',
    from: ['ご'],
    to: 'あと',
    when: ({ last, lastText }) =>
      !last ||
      ['助', '副詞', '接続詞', '記号'].some(tag => isTagged(last, tag)) ||
      lastText === 'かなり',
  },
  {
    // 夏の間に, 冬の間ここにいる, 寝ている間に; 一瞬の間 is ま.
    surface: '間',
    from: ['ま'],
    to: 'あいだ',
    when: ({ last, lastText, nextText, secondLast }) => {
      const before = secondLast?.surface ?? ''
      if (lastText === 'の' && TIMES.includes(before)) return true
      if (!AFTER_AIDA.includes(nextText)) return false
      if (lastText === 'の') return !['一瞬', '瞬く'].includes(before) && !isOneKana(before)
      return (
        isTagged(last, '動詞-非自立') &&
        ['いる', 'てる', 'でる'].includes(last!.lemma) &&
        last!.conj === '基本形'
      )
    },
  },
  {
    // この辺, そこら辺.
    surface: '辺',
    from: ['あたり'],
    to: 'へん',
    when: ({ lastText }) => /^[こそあど]の$|ら$/.test(lastText),
  },
  {
    // 今一番; 今学期 is こんがっき.
    surface: '今',
    from: ['こん'],
    to: 'いま',
    when: ({ token, next, nextText }) =>
      isTagged(token, '接頭詞') && next !== undefined && !AFTER_KON.includes(nextText),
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
    // Ten minutes: 十分後, 歩いて十分のところ, 十分はかかる. Enough: 十分です.
    surface: '十分',
    from: ['じゅうぶん'],
    to: 'じゅっぷん',
    when: ({ nextText, lastText, secondLast, secondNext }) =>
      AFTER_JUPPUN.includes(nextText) ||
      (/^[はもで]$/.test(nextText) &&
        ['かかる', '待つ', '着く'].includes(secondNext?.lemma ?? '')) ||
      (nextText === 'で' && isTagged(secondNext, '動詞')) ||
      (nextText === 'の' && ['ところ', '所', '距離', '場所'].includes(secondNext?.surface ?? '')) ||
      (lastText === 'て' && secondLast?.lemma === '歩く') ||
      ['徒歩', '車', '自転車', 'バス'].includes(lastText),
  },
  {
    // 何時だっけ, 何時まで; 何時も and 何時か are いつ.
    surface: '何時',
    from: ['いつ'],
    to: 'なんじ',
    when: ({ nextText }) => !['も', 'か', 'の間に', 'でも'].includes(nextText),
  },
  {
    // 何分かかる; 何分よろしく is なにぶん.
    surface: '何分',
    from: ['なにぶん'],
    to: 'なんぷん',
    when: ({ next, nextText }) =>
      AFTER_NANPUN.includes(nextText) ||
      ['かかる', '待つ', '経つ', '遅れる'].includes(next?.lemma ?? ''),
  },
  {
    // 米五キロ; タイ米 is まい.
    surface: '米',
    from: ['まい'],
    to: 'こめ',
    when: ({ last, next }) => last?.pos !== '名詞' || isTagged(next, '名詞-数'),
  },
  // その後に; その後、 is also そのご.
  {
    surface: 'その後',
    from: ['そのご'],
    to: 'そのあと',
    when: ({ nextText }) => ['に', 'で', 'すぐ'].includes(nextText),
  },
  // 辛っ！ is hot; つらっ is hardly ever written with it.
  { surface: '辛', from: ['つら'], to: 'から', when: ({ nextText }) => nextText === 'っ' },
  ...(['', 'い', 'く', 'かっ', 'けれ', 'さ'] as const).map(
    // 辛いカレー, カレーが辛い; 辛い時 is つらい.
    (ending): Homograph => ({
      surface: `辛${ending}`,
      from: [`つら${ending}`],
      to: `から${ending}`,
      when: ({ last, nextText, secondLast, secondNext }) =>
        SPICY.includes(nextText) ||
        (nextText === 'の' && TASTE.includes(secondNext?.surface ?? '')) ||
        (nextText === 'ない' && SPICY.includes(secondNext?.surface ?? '')) ||
        (!last?.posDetail.startsWith('助詞') && THIS.includes(last?.surface ?? '')) ||
        (isTagged(last, '助詞') && SPICY.includes(secondLast?.surface ?? '')) ||
        /^(美味し|おいし|うま|旨)い$/.test(secondNext?.lemma ?? ''),
    }),
  ),
  {
    // 五分ほど歩く; 五分咲き and 五分五分 are ごぶ.
    surface: '五分',
    from: ['ごぶ'],
    to: 'ごふん',
    when: ({ lastText, nextText }) =>
      lastText !== '五分' && !['五分', '咲き', '刈り', 'の'].includes(nextText),
  },
  {
    // 年に一回; 年には勝てない is とし.
    surface: '年',
    from: ['とし'],
    to: 'ねん',
    when: ({ nextText, secondNext }) => nextText === 'に' && isTagged(secondNext, '名詞-数'),
  },
  {
    // 大勢の前で, 大勢いる; 大勢が決まる, 大勢に影響はない are たいせい.
    surface: '大勢',
    from: ['たいせい'],
    to: 'おおぜい',
    when: ({ next, secondNext }) =>
      ![next, secondNext].some(token => SETTLED.includes(token?.lemma ?? '')),
  },
  {
    // 私的には is 私としては; 私的に使う is してき.
    surface: '私的',
    from: ['してき'],
    to: 'わたしてき',
    when: ({ nextText, secondNext }) => nextText === 'に' && secondNext?.surface === 'は',
  },
  {
    // 人気のない道; 人気のない店 is にんき.
    surface: '人気',
    from: ['にんき'],
    to: 'ひとけ',
    when: ({ nextText, secondNext, thirdNext }) =>
      /^[がの]$/.test(nextText) &&
      secondNext?.lemma === 'ない' &&
      EMPTY_PLACES.includes(thirdNext?.surface ?? ''),
  },
  // 帰りや; 里帰り is がえり.
  { surface: '帰り', from: ['がえり'], to: 'かえり', when: ({ last }) => last?.pos !== '名詞' },
  // お連れ様; 家族連れ is づれ.
  { surface: '連れ', from: ['づれ'], to: 'つれ', when: ({ lastText }) => lastText === 'お' },
  // お降りの際; 大降り is ぶり.
  { surface: '降り', from: ['ふり'], to: 'おり', when: ({ lastText }) => lastText === 'お' },
  {
    // 鹿の角.
    surface: '角',
    from: ['かく'],
    to: 'つの',
    when: ({ lastText, secondLast }) =>
      lastText === 'の' && HORNED.includes(secondLast?.surface ?? ''),
  },
  {
    // 卵白を角が立つまで泡立てる; 角が立つ言い方 is かど.
    surface: '角',
    from: ['かく'],
    to: 'つの',
    when: ({ lastText, nextText, secondNext }) =>
      lastText === 'を' && nextText === 'が' && secondNext?.lemma === '立つ',
  },
  {
    // 角を曲がる, 二つ目の角; 三角形の角 is rare in talk.
    surface: '角',
    from: ['かく'],
    to: 'かど',
    when: ({ last, next }) =>
      (last?.pos !== '名詞' || isTagged(last, '名詞-副詞可能') || isTagged(last, '名詞-代名詞')) &&
      (!next || isTagged(next, '助詞')),
  },
  {
    // 額に汗をかく, 額の汗, 額を拭う, 男の額; 額が大きい is がく.
    surface: '額',
    from: ['がく'],
    to: 'ひたい',
    when: ({ lastText, secondLast, nextText, secondNext }) =>
      (/^[にの]$/.test(nextText) && secondNext?.surface === '汗') ||
      (nextText === 'に' && ['手', 'しわ', '皺', '傷'].includes(secondNext?.surface ?? '')) ||
      (lastText === 'の' && PERSONS.includes(secondLast?.surface ?? '')) ||
      (nextText === 'を' && ['手', '汗', '拭う', '拭く'].includes(secondNext?.lemma ?? '')),
  },
  {
    // 表に出る; 表を見る is ひょう.
    surface: '表',
    from: ['ひょう'],
    to: 'おもて',
    when: ({ nextText, secondNext }) => nextText === 'に' && secondNext?.lemma === '出る',
  },
  {
    // ゴミの分別; 分別のある大人 is ふんべつ.
    surface: '分別',
    from: ['ふんべつ'],
    to: 'ぶんべつ',
    when: ({ lastText, secondLast }) =>
      /^(ゴミ|ごみ)$/.test(lastText === 'の' ? (secondLast?.surface ?? '') : lastText),
  },
  {
    // 朝の市場, 市場で魚を買う, 市場に行く; 株式市場 and 市場に出回る are しじょう.
    surface: '市場',
    from: ['しじょう'],
    to: 'いちば',
    when: ({ last, lastText, nextText, secondLast, secondNext, thirdNext }) =>
      (lastText === 'の' &&
        ['朝', '早朝', '魚', '港', '町', '街'].includes(secondLast?.surface ?? '')) ||
      (last?.pos !== '名詞' &&
        /^[でにへ]$/.test(nextText) &&
        (['行く', '買う', '寄る', '着く', '食べる', '働く'].includes(secondNext?.lemma ?? '') ||
          (thirdNext?.surface === 'を' && FRESH.includes(secondNext?.surface ?? '')))),
  },
  {
    // 佐藤家; 専門家 is か.
    surface: '家',
    from: ['か'],
    to: 'け',
    when: ({ token, last }) =>
      isTagged(token, '名詞-接尾') &&
      (isTagged(last, '名詞-固有名詞-人名') || isTagged(last, '名詞-固有名詞-地域')) &&
      !isTagged(last, '名詞-固有名詞-地域-国'),
  },
  // 3歳上; 歴史上 is じょう.
  { surface: '上', from: ['じょう'], to: 'うえ', when: isAfterAmount },
  // 3歳下; 影響下 is か.
  { surface: '下', from: ['か'], to: 'した', when: isAfterAmount },
  {
    // 昨日君が; 田中君 is くん.
    surface: '君',
    from: ['くん'],
    to: 'きみ',
    when: ({ last }) =>
      last !== undefined &&
      (last.pos !== '名詞' || isTagged(last, '名詞-副詞可能') || isTagged(last, '名詞-代名詞')),
  },
  {
    // 話を盛りすぎ; 食べ盛り is ざかり.
    surface: '盛り',
    from: ['ざかり'],
    to: 'もり',
    when: ({ nextText }) => /^(すぎ|過ぎ)る?$/.test(nextText),
  },
  {
    // People: 聞いている方も, ご存知の方は, 優しい方です, あの方. The better choice: 聞いた方がいい, こっちの方.
    surface: '方',
    from: ['ほう'],
    to: 'かた',
    when: ({ last, next, lastText, nextText, secondLast, thirdLast, secondNext }) =>
      KIND.includes((lastText === 'な' ? secondLast : last)?.lemma ?? '') ||
      ['あの', 'いろんな', '色んな', '色々な'].includes(lastText) ||
      // ゲストはこの方です; この方がいい is ほう.
      (/^[こそ]の$/.test(lastText) && /^(です|でし|は|に|と|を|も|、|？)$/.test(nextText)) ||
      (nextText === 'が' && ['いる', 'いらっしゃる', 'おる'].includes(secondNext?.lemma ?? '')) ||
      (isPredicate(last) && !isTagged(last, '形容詞-自立') && AFTER_PERSON.includes(nextText)) ||
      (lastText === 'の' &&
        ((/^[おご]./.test(secondLast?.surface ?? '') &&
          !POLITE_THINGS.includes(secondLast?.surface ?? '')) ||
          // お困りの方.
          (((secondLast?.conj === '連用形' && thirdLast?.surface === 'お') ||
            PEOPLE.includes(secondLast?.surface ?? '') ||
            /.(者|員|長|婦|師|民|客|士)$/.test(secondLast?.surface ?? '')) &&
            (!next ||
              AFTER_PERSON.includes(nextText) ||
              (nextText === 'が' && ONLY_PEOPLE.includes(secondLast?.surface ?? '')))))),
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
  { surface: '者', from: ['しゃ'], to: 'もの', when: isDescribed },
  // 所により雨; 案内所 is しょ.
  { surface: '所', from: ['しょ'], to: 'ところ', when: ({ last }) => last?.pos !== '名詞' },
  // お忙しい中; 会議中 is ちゅう.
  { surface: '中', from: ['ちゅう'], to: 'なか', when: ({ lastText }) => /しい$/.test(lastText) },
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
  {
    // 後の歴史; 食事の後の is あと.
    surface: '後',
    from: ['あと', 'ご'],
    to: 'のち',
    when: ({ last, nextText, secondNext }) =>
      (!last || isTagged(last, '記号')) &&
      nextText === 'の' &&
      /^(歴史|世|時代|将軍|天皇|首相|大統領|日本)$/.test(secondNext?.surface ?? ''),
  },
  { surface: '物', from: ['ぶつ'], to: 'もの', when: isDescribed },
  {
    // この前; ちょっと前見た映画.
    surface: '前',
    from: ['ぜん'],
    to: 'まえ',
    when: ({ last, next }) => isTagged(last, '連体詞') || next?.pos === '動詞',
  },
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
    // 9時頃; その頃 is ころ.
    surface: '頃',
    from: ['ころ'],
    to: 'ごろ',
    when: ({ last }) => isTagged(last, '名詞-接尾-助数詞'),
  },
  {
    // 一途な人; 増加の一途 is いっと.
    surface: '一途',
    from: ['いっと'],
    to: 'いちず',
    when: ({ nextText }) => /^[なにだ]$/.test(nextText),
  },
  ...(['い', 'く', 'き', 'か'] as const).flatMap((ending): Homograph[] => [
    {
      // 店が開く, 窓開いてる？, 開いた口; 本を開く, 差が開いた and 花が開いている are ひらく.
      surface: `開${ending}`,
      from: [`ひら${ending}`],
      to: `あ${ending}`,
      when: ({ last, lastText, nextText, secondLast }) => {
        if (lastText === 'を' || /^(ます|まし|ませ)$/.test(nextText)) return false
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
        lastText === 'を' ? DRAWN.includes(secondLast?.surface ?? '') : nextText !== 'れ',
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
  ...(['', 'る', 'ろ', 'よ', 'れ'] as const).map(
    // タバコを止める; 車を止める is とめる.
    (ending): Homograph => ({
      surface: `止め${ending}`,
      from: [`とめ${ending}`],
      to: `やめ${ending}`,
      when: ({ lastText, secondLast }) =>
        lastText === 'を' && HABITS.includes(secondLast?.surface ?? ''),
    }),
  ),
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
    // 良い天気; より良い is よい, and so are wishes: 良いお年を.
    surface: '良い',
    from: ['よい'],
    to: 'いい',
    when: ({ lastText, nextText }) =>
      !['より', 'なお', '尚'].includes(lastText) && !/^(お年|お|旅)$/.test(nextText),
  },
  {
    // 大分寒い, 大分前; 大分県, 大分に行く are the place.
    surface: '大分',
    from: ['おおいた'],
    to: 'だいぶ',
    when: ({ next, nextText }) =>
      next !== undefined &&
      next.pos !== '記号' &&
      !isTagged(next, '助詞') &&
      !isTagged(next, '助動詞') &&
      !/^(県|市|駅|空港|出身|大学|トリニータ|方面|支店)/.test(nextText),
  },
  {
    // 景色が開けた; 窓が開けてある is あける.
    surface: '開け',
    from: ['あけ'],
    to: 'ひらけ',
    when: ({ lastText, secondLast }) =>
      lastText === 'が' && VIEWS.includes(secondLast?.surface ?? ''),
  },
  {
    // 一行だけ書く, 一行目; 社長一行が, ご一行様 are いっこう.
    surface: '一行',
    from: ['いっこう'],
    to: 'いちぎょう',
    when: ({ last, lastText, nextText }) =>
      last?.pos !== '名詞' && !/^[のごお]$/.test(lastText) && !/^[がは]$/.test(nextText),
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
    // 四里の道; 里に下りる is さと.
    surface: '里',
    from: ['さと'],
    to: 'り',
    when: ({ last }) => isTagged(last, '名詞-数'),
  },
  {
    // 国王の命で, 将軍の命により; 自分の命で is いのち.
    surface: '命',
    from: ['いのち'],
    to: 'めい',
    when: ({ lastText, secondLast, nextText }) =>
      lastText === 'の' &&
      (RULERS.includes(secondLast?.surface ?? '') || /天皇$/.test(secondLast?.surface ?? '')) &&
      ['で', 'により', 'によって', 'を'].includes(nextText),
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
  // 一晩水に浸ける.
  {
    surface: '水',
    from: ['すい'],
    to: 'みず',
    when: ({ last }) => isTagged(last, '名詞-接尾-助数詞'),
  },
  // 九回表, 六回の表.
  {
    surface: '表',
    from: ['ひょう'],
    to: 'おもて',
    when: ({ lastText, secondLast }) =>
      lastText === '回' || (lastText === 'の' && secondLast?.surface === '回'),
  },
  // 父の仇; 恩を仇で返す is あだ.
  { surface: '仇', from: ['あだ'], to: 'かたき', when: ({ lastText }) => lastText === 'の' },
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
    // もう止めてよ, そんなことをするのは止めなさい; 車を止める is とめる.
    surface: '止め',
    from: ['とめ'],
    to: 'やめ',
    when: ({ last, lastText, secondLast }) =>
      !last ||
      isTagged(last, '副詞') ||
      last.pos === '記号' ||
      (/^[はをも]$/.test(lastText) && ['の', 'こと', 'それ'].includes(secondLast?.surface ?? '')),
  },
  // どうする術もない; 手術 and 柔術 are じゅつ.
  { surface: '術', from: ['じゅつ'], to: 'すべ', when: isDescribed },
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
    // 敬意を表する; 気持ちを表す is あらわす.
    surface: '表し',
    from: ['あらわし'],
    to: 'ひょうし',
    lemma: '表する',
    when: ({ lastText, secondLast }) =>
      lastText === 'を' && ['敬意', '祝意', '弔意', '謝意'].includes(secondLast?.surface ?? ''),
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
      last?.pos !== '名詞' && !isTagged(last, '連体詞') && nextText === 'に',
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
    when: ({ last, nextText }) => isTagged(last, '連体詞') && nextText === 'の',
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
    // 相手が一枚上手だ; 上手に話す is じょうず.
    surface: '上手',
    from: ['じょうず'],
    to: 'うわて',
    when: ({ lastText }) => /^(枚|一枚)$/.test(lastText),
  },
  {
    // 色紙に寄せ書きする, 色紙を書く; 色紙を折る is いろがみ.
    surface: '色紙',
    from: ['いろがみ'],
    to: 'しきし',
    when: ({ next, secondNext }) =>
      [next, secondNext].some(token =>
        ['書く', 'サイン', '寄せ書き', '渡す', '贈る'].includes(token?.lemma ?? ''),
      ),
  },
  {
    // 米の値段, 米炊いて, 米は五キロ; 米との交渉 and 米大統領 are about America.
    surface: '米',
    from: ['べい'],
    to: 'こめ',
    when: ({ last, next, secondNext }) =>
      last?.pos !== '名詞' &&
      (/^[のをがも]$/.test(next?.surface ?? '') ||
        next?.pos === '動詞' ||
        (next?.surface === 'は' && last?.pos === '副詞') ||
        (next?.surface === 'は' && isTagged(secondNext, '名詞-数'))) &&
      !/^(大統領|政府|政権|議会|国務|経済|関税|軍)/.test(secondNext?.surface ?? ''),
  },
  {
    // 階段の下で; 先生の指導の下で is もと.
    surface: '下',
    from: ['もと'],
    to: 'した',
    when: ({ lastText, secondLast }) =>
      lastText === 'の' && !AUTHORITY.includes(secondLast?.surface ?? ''),
  },
  // 雪合戦, 安売り合戦.
  { surface: '合戦', from: ['かっせん'], to: 'がっせん', when: isCompound },
  ...(['く', 'い', 'き', 'か', 'け', 'こ'] as const).flatMap((ending): Homograph[] => [
    {
      // 不安を抱く; 子どもを抱く is だく.
      surface: `抱${ending}`,
      from: [`だ${ending}`],
      to: `いだ${ending}`,
      when: ({ lastText, secondLast }) =>
        lastText === 'を' && FELT.includes(secondLast?.surface ?? ''),
    },
    {
      // 水を弾く; ギターを弾く is ひく.
      surface: `弾${ending}`,
      from: [`ひ${ending}`],
      to: `はじ${ending}`,
      when: ({ secondLast }) =>
        ['水', '雨', '油', '指', '汗', 'ラケット', 'ボール', '球', 'シュート'].includes(
          secondLast?.surface ?? '',
        ),
    },
  ]),
  // 爪を研いで.
  {
    surface: '研い',
    from: ['みがい'],
    to: 'とい',
    lemma: '研ぐ',
    when: ({ nextText }) => /^[でだ]/.test(nextText),
  },
  {
    // 夜を明かす.
    surface: '夜',
    from: ['よる'],
    to: 'よ',
    when: ({ nextText, next, secondNext }) =>
      next?.lemma === '明ける' || (nextText === 'を' && secondNext?.lemma === '明かす'),
  },
  // 我等, 彼等; 肉や魚等 is など.
  {
    surface: '等',
    from: ['とう'],
    to: 'ら',
    when: ({ last }) => isTagged(last, '名詞-代名詞') || last?.surface === '我',
  },
  { surface: '達', from: ['いたる'], to: 'たち', when: ({ last }) => last?.pos === '名詞' },
  // 王と民は; 国民 and 住民 are みん.
  { surface: '民', from: ['みん'], to: 'たみ', when: ({ last }) => last?.pos !== '名詞' },
  // 身体が痛い; 身体検査 is しんたい.
  {
    surface: '身体',
    from: ['しんたい'],
    to: 'からだ',
    when: ({ last, next }) => last?.pos !== '名詞' && (!next || isTagged(next, '助詞')),
  },
  // 驚かす; 地位を脅かす is おびやかす.
  ...(['す', 'し', 'さ', 'せ'] as const).map(
    (ending): Homograph => ({
      surface: `脅か${ending}`,
      from: [`おびやか${ending}`],
      to: `おどか${ending}`,
      when: ({ lastText, nextText }) =>
        lastText !== 'を' && /^(な|ない|すぎ|て|た)$/.test(nextText),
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
  // 戦が始まる; 決勝戦 is せん.
  {
    surface: '戦',
    from: ['せん'],
    to: 'いくさ',
    when: ({ last, next }) => last?.pos !== '名詞' && isTagged(next, '助詞'),
  },
  // キャラメル味, 味噌味; 人間味 is み.
  {
    surface: '味',
    from: ['み'],
    to: 'あじ',
    when: ({ lastText }) =>
      /^[ァ-ヶー]+$/.test(lastText) ||
      /^(塩|味噌|醤油|抹茶|いちご|ゆず|柚子|梅|苺|桃|豚骨|わさび)$/.test(lastText),
  },
  // 一目で分かる; 一目置く is いちもく.
  { surface: '一目', from: ['いちもく'], to: 'ひとめ', when: ({ next }) => next?.lemma !== '置く' },
  // 六時着, 東京着; 普段着 is ぎ.
  {
    surface: '着',
    from: ['ぎ'],
    to: 'ちゃく',
    when: ({ last }) => isTagged(last, '名詞-接尾-助数詞') || isTagged(last, '名詞-固有名詞-地域'),
  },
  {
    // 火が通っている, 店の前を通ってる; 学校に通っている is かよっている.
    surface: '通っ',
    from: ['かよっ'],
    to: 'とおっ',
    lemma: '通る',
    when: ({ lastText, secondLast }) =>
      lastText === 'を' ||
      (/^[がはも]$/.test(lastText) && PASSING.includes(secondLast?.surface ?? '')),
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
  {
    surface: '間',
    from: ['あいだ'],
    to: 'ま',
    when: ({ lastText, nextText, secondNext }) =>
      (nextText === 'を' && secondNext?.lemma === '置く') ||
      (lastText === 'まだ' && nextText === 'が'),
  },
  // おばあちゃん家に行く
  {
    surface: '家',
    from: ['か'],
    to: 'いえ',
    when: ({ lastText }) => /(ちゃん|さん|くん|友達|友だち|たち|君|彼氏|彼女)$/.test(lastText),
  },
  // 誤変換; 誤 alone is no word.
  { surface: '誤', from: ['あやま'], to: 'ご', when: ({ next }) => next?.pos === '名詞' },
  // 我に返る, 我を忘れる, 我ながら; 我が家 is わがや.
  {
    surface: '我',
    from: ['わが', 'が'],
    to: 'われ',
    when: ({ nextText }) => ['ながら', 'に', 'を', 'は', 'も', 'こそ'].includes(nextText),
  },
  // 秦の始皇帝, 秦王; 秦さん is はた.
  { surface: '秦', from: ['はた'], to: 'しん', when: ({ nextText }) => /^[の王]/.test(nextText) },
  {
    // 元の襲来, 元の皇帝; 元の場所 is もと.
    surface: '元',
    from: ['もと'],
    to: 'げん',
    when: ({ nextText, secondNext }) =>
      nextText === 'の' &&
      ['襲来', '皇帝', '大軍', '侵攻', '支配'].includes(secondNext?.surface ?? ''),
  },
  { surface: '真に', from: ['しんに'], to: 'まに', when: ({ next }) => next?.lemma === '受ける' },
  // 渋谷行きの電車.
  {
    surface: '行き',
    from: ['いき'],
    to: 'ゆき',
    when: ({ token, last }) => isTagged(token, '名詞-接尾') && isTagged(last, '名詞-固有名詞-地域'),
  },
  // 雨後晴れ, 晴れ後曇り: a forecast.
  {
    surface: '雨後',
    from: ['うご'],
    to: 'あめのち',
    when: ({ nextText }) => WEATHER.test(nextText),
  },
  {
    surface: '後',
    from: ['ご', 'あと'],
    to: 'のち',
    when: ({ lastText, nextText }) => WEATHER.test(lastText) && WEATHER.test(nextText),
  },
]

const bySurface = new Map<string, Homograph[]>()
for (const one of HOMOGRAPHS)
  bySurface.set(one.surface, [...(bySurface.get(one.surface) ?? []), one])

export const homographs = changeEach((token, i, tokens) => {
  const found = bySurface.get(token.surface)?.filter(({ from }) => from.includes(token.reading))
  if (!found?.length) return null
  const last = tokens[i - 1]
  const next = tokens[i + 1]
  const place: Place = {
    token,
    last,
    next,
    lastText: last?.surface ?? '',
    nextText: next?.surface ?? '',
    secondLast: tokens[i - 2],
    thirdLast: tokens[i - 3],
    secondNext: tokens[i + 2],
    thirdNext: tokens[i + 3],
  }
  const meant = found.find(({ when }) => when(place))
  if (!meant) return null
  const { to: reading, lemma = token.lemma } = meant
  return { reading, lemma }
})
