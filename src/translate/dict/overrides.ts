type Override = {
  /** A written form that the entry has; empty for an entry without kanji. */
  keb?: string
  /** A reading that the entry has. */
  reb?: string
}

const to = (keb: string): Override => ({ keb })

/**
 * Frequent words that are written in kana, for which the dictionary has many entries: the lemma and
 * its part of speech, and the entry that is meant. Null for what no entry explains.
 */
export const LEMMA_OVERRIDES: ReadonlyMap<string, Override | null> = new Map([
  ['こと|名詞', to('事')],
  ['もの|名詞', to('物')],
  ['もん|名詞', to('物')],
  ['わけ|名詞', to('訳')],
  ['よう|名詞', to('様')],
  ['ほう|名詞', to('方')],
  ['うえ|名詞', to('上')],
  ['なん|名詞', to('何')],
  ['だれ|名詞', to('誰')],
  ['いま|名詞', to('今')],
  ['すき|名詞', to('好き')],
  ['ほんとう|名詞', to('本当')],
  ['かも|名詞', to('')],
  ['ん|名詞', null],
  ['て|助詞', { keb: '', reb: 'で' }],
  ['いる|動詞', to('居る')],
  ['くる|動詞', { keb: '来る', reb: 'くる' }],
  ['来る|動詞', { reb: 'くる' }],
  ['いう|動詞', to('言う')],
  ['みる|動詞', to('見る')],
  ['いける|動詞', to('行ける')],
  ['つける|動詞', to('付ける')],
  ['とる|動詞', to('取る')],
  ['かく|動詞', to('書く')],
  ['きく|動詞', to('聞く')],
  ['かう|動詞', to('買う')],
  ['よむ|動詞', to('読む')],
  ['はなす|動詞', to('話す')],
  ['たつ|動詞', to('立つ')],
  ['すげる|動詞', null],
  ['きらい|名詞', to('嫌い')],
  ['うち|名詞', to('家')],
  ['とこ|名詞', to('所')],
  ['せい|名詞', to('所為')],
  ['ふう|名詞', to('風')],
  ['たび|名詞', to('度')],
  ['きり|名詞', to('切り')],
  ['ついで|名詞', to('序で')],
  ['いか|名詞', to('烏賊')],
  ['おば|名詞', to('叔母')],
  ['いや|接続詞', to('否')],
  ['いや|副詞', to('否')],
  ['いえ|接続詞', to('否')],
  ['ゆう|動詞', to('言う')],
  ['おる|動詞', to('居る')],
  ['やめる|動詞', to('止める')],
  ['なくなる|動詞', to('無くなる')],
  ['こい|形容詞', to('濃い')],
  ['カネ|名詞', to('金')],
  ['カバ|名詞', to('河馬')],
  ['ヤク|名詞', to('薬')],
  ['カゼ|名詞', to('風邪')],
  ['ハメ|名詞', to('羽目')],
  ['エス|名詞', to('Ｓ')],
  ['ハイ|名詞', { keb: '', reb: 'はい' }],
  ['アイ|名詞', to('愛')],
  ['カモ|名詞', to('鴨')],
  ['ナン|名詞', { keb: '', reb: 'ナン' }],
])
