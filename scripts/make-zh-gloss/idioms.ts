/** What a word's last sign becomes, first before ない, ます and た. */
const ENDINGS: Record<string, string> = {
  う: 'わいっうえお',
  く: 'かきいくけこ',
  ぐ: 'がぎいぐげご',
  す: 'さしすせそ',
  つ: 'たちっつてと',
  ぶ: 'ばびんぶべぼ',
  む: 'まみんむめも',
  る: 'らりっるれろ',
  い: 'くかけい',
}

/** 「負け」 of 負ける is the same before all endings. Of 振る and 着る one can't tell. */
const isSameStem = (verb: string) => /[いきぎしじちにびみりえけげせてねべめれ]る$/.test(verb)

/** What stands behind the first token: {否定} behind 回ら of 回ら・ない, and せ of 言わ・せる. */
const behindStem = (ending: string) => (ending === 'ない' ? '(?:{否定})' : ending.slice(0, -1))

/** 回らない begins with 回ら, and 回りません with 回り. */
function stemsOf(word: string): string[] {
  const [stem = '', ending] = word.split('・')
  const at = ending === 'ない' ? 'わかがさたなばまら'.indexOf(stem.at(-1)!) : -1
  return at < 0 ? [stem] : [stem, stem.slice(0, -1) + 'いきぎしちにびみり'[at]]
}

/** Every form of a word: 刺[さしすせそ] of 刺す. */
function inAnyForm(word: string): string {
  const [stem = '', ending] = word.split('・')
  if (ending) return `(?:${stemsOf(word).join('|')})${behindStem(ending)}`
  if (word === 'ない') return 'な[いくかけさし]'
  if (/(?:^|[一-龥])する$/.test(word)) return word.replace(/する$/, '[しすさせ]')
  if (isSameStem(word)) return word.slice(0, -1)
  // 板につかまる has nothing to do with 板につく.
  if (word === 'つく') return 'つ(?:[きいくけこっ]|か(?![まみむめん]))'
  // 足を出す has nothing to do with 足が出る.
  if (/[一-龥]る$/.test(word)) return `${word.slice(0, -1)}(?![さしすそ])`
  return stem.replace(/.$/, last => (ENDINGS[last] ? `[${ENDINGS[last]}]` : last))
}

/** 刺す, and what its forms begin with. */
function tokensOf(word: string): string[] {
  const stem = word.slice(0, -1)
  if (/(?:^|[一-龥])する$/.test(word)) return [word, word.replace(/する$/, 'し')]
  if (isSameStem(word)) return [word, stem]
  const forms = [...ENDINGS[word.at(-1)!]!.slice(0, 3)].map(ending => stem + ending)
  return [word, ...(/[一-龥]る$/.test(word) ? [stem] : []), ...forms]
}

/** What may stand between a thing and its verb, as in 釘をきつく刺された, but not the 突き of 足が突き出す. */
const BETWEEN = '(?:[^。、をがでて]{0,5}(?:[くぐとんもにずう然]|[っん][ぁ-ん]り))?'

const anyOf = (forms: string[]) => (forms.length > 1 ? `(?:${forms.join('|')})` : forms[0]!)

/** 「釘|くぎ を 刺す」 has a use of 釘 and one of 刺す, each beside the other. */
function usesOfIdiom(row: string) {
  const [idiom = '', chinese = ''] = row.split('：')
  const words = idiom.split(' ').map(forms => forms.split('|'))
  const name = words.map(([form]) => form!.replace('・', '')).join('')
  const explained = `（${name}：${chinese}）`
  const short = `${chinese.split('、')[0]}（${name}）`
  const last = words.pop()!
  const texts = words.map(anyOf)
  const isVerb = last.every(word => /[うくぐすつぶむる]$|・/.test(word))
  const uses = words.flatMap((forms, at) => {
    if (/^[をがのは]$/.test(forms[0]!)) return []
    const kind = /^(?:[にでともへ]|から|まで|より)$/.test(forms[0]!) ? '助詞' : ''
    // 話の腰折るな
    const after = texts
      .slice(at + 1)
      .join('')
      .replace(/(?<=.)[をが]$/, '$&?')
    // 味も悪くありません doesn't speak of 味がある.
    const between =
      isVerb && !last.includes('ある') && /[をがにはも]\??$/.test(after) ? BETWEEN : ''
    const place = `${texts.slice(0, at).join('')}＿${after}${between}${anyOf(last.map(inAnyForm))}`
    return { forms, use: `[${kind}] ${place}：${explained}` }
  })
  const ahead = texts.join('')
  const usesOfLast = last.map(word => {
    const [, ending] = word.split('・')
    if (ending)
      return { forms: stemsOf(word), use: `[動詞] ${ahead}＿${behindStem(ending)}：${short}` }
    if (isVerb) return { forms: tokensOf(word), use: `[動詞] ${ahead}＿：${short}` }
    if (word === 'ない') return { forms: [word], use: `[] ${ahead}＿：${short}` }
    if (word.endsWith('い')) return { forms: tokensOf(word), use: `[形容詞] ${ahead}＿：${short}` }
    return { forms: [word], use: `[] ${ahead}＿：${explained}` }
  })
  return [...uses, ...usesOfLast]
}

/** 気の長い話 is about 気が長い, and 気の利く人 about 気が利く. */
const insideClause = (row: string) =>
  / が [^ ]+[いうくぐすつぬぶむる]：/.test(row) ? [row.replace(/ が (?=[^ ]+：)/, ' の ')] : []

/** 手も足も出ない goes before 足が出る, and 調子が出ない before 調子が出る. */
const preciseness = (idiom: string) => 2 * idiom.split(' ').length + Number(idiom.includes('・'))

/** What each word of an idiom means beside the others, by the rows of uses/idioms.txt. */
export const usesOfIdioms = (rows: string[]) =>
  rows
    .sort((a, b) => preciseness(b) - preciseness(a))
    .flatMap(row => [row, ...insideClause(row)])
    .flatMap(usesOfIdiom)
