// Converts romaji as Japanese input methods do.

/** Spellings of each kana, the most usual first. */
const SPELLINGS = `
  あ a, い i, う u, え e, お o, か ka, き ki, く ku, け ke, こ ko, さ sa, し shi si ci, す su
  せ se, そ so, た ta, ち chi ti, つ tsu tu, て te, と to, な na, に ni, ぬ nu, ね ne, の no
  は ha, ひ hi, ふ fu hu, へ he, ほ ho, ま ma, み mi, む mu, め me, も mo, や ya, ゆ yu, よ yo
  ら ra, り ri, る ru, れ re, ろ ro, わ wa, を wo, が ga, ぎ gi, ぐ gu, げ ge, ご go, ざ za
  じ ji zi, ず zu, ぜ ze, ぞ zo, だ da, ぢ di, づ du dzu, で de, ど do, ば ba, び bi, ぶ bu
  べ be, ぼ bo, ぱ pa, ぴ pi, ぷ pu, ぺ pe, ぽ po, ゔ vu, きゃ kya, きゅ kyu, きょ kyo
  しゃ sha sya, しゅ shu syu, しょ sho syo, ちゃ cha tya cya, ちゅ chu tyu cyu
  ちょ cho tyo cyo, にゃ nya, にゅ nyu, にょ nyo, ひゃ hya, ひゅ hyu, ひょ hyo, みゃ mya
  みゅ myu, みょ myo, りゃ rya, りゅ ryu, りょ ryo, ぎゃ gya, ぎゅ gyu, ぎょ gyo
  じゃ ja jya zya, じゅ ju jyu zyu, じょ jo jyo zyo, びゃ bya, びゅ byu, びょ byo, ぴゃ pya
  ぴゅ pyu, ぴょ pyo, しぇ she sye, ちぇ che tye, じぇ je jye zye, ふぁ fa fwa
  ふぃ fi fwi fyi, ふぇ fe fwe fye, ふぉ fo fwo, ふゅ fyu, ふぅ fwu, てぃ thi, でぃ dhi
  てゅ thu, でゅ dhu, とぅ twu, どぅ dwu, うぃ wi whi, うぇ we whe, うぉ who, いぇ ye, ゔぁ va
  ゔぃ vi, ゔぇ ve, ゔぉ vo, くぁ kwa, ぐぁ gwa, つぁ tsa, つぃ tsi, つぇ tse, つぉ tso
  ぁ xa la, ぃ xi li, ぅ xu lu, ぇ xe le, ぉ xo lo, ゃ xya lya, ゅ xyu lyu, ょ xyo lyo
  ゎ xwa lwa, っ xtu ltu xtsu ltsu, ん xn, ゐ wyi, ゑ wye
`

/** Maps spellings to kana. */
export const romajiTable: ReadonlyMap<string, string> = new Map(
  SPELLINGS.trim()
    .split(/,\s|\n/)
    .map(entry => entry.trim().split(' '))
    .flatMap(([kana, ...spellings]) => spellings.map(spelling => [spelling, kana!] as const)),
)

const LONGEST_FIRST = [...romajiTable].sort(([a], [b]) => b.length - a.length)

/** Consonants that produce a small っ when doubled. */
export const DOUBLED = /^[bcdfghjklmprstvwyz]/

export type RomajiStep = {
  /** Kana completed by the key. */
  out: string
  /** Letters that need more keys. */
  pending: string
  /** Whether the letters can no longer become kana. */
  invalid: boolean
}

/** Adds a key to the pending letters. */
export function feedRomaji(pending: string, key: string): RomajiStep {
  if (pending === '' && key === "'") return { out: '', pending: '', invalid: false }
  let rest = pending + key.toLowerCase()
  let out = ''
  while (rest !== '' && rest !== 'n') {
    const step = nextKana(rest)
    if (!step) return { out, pending: rest, invalid: !isWaiting(rest) }
    out += step.kana
    rest = rest.slice(step.length)
  }
  return { out, pending: rest, invalid: false }
}

function nextKana(rest: string): { kana: string; length: number } | null {
  if (rest[0] === 'n') {
    if (rest[1] === "'") return { kana: 'ん', length: 2 }
    if (rest[1] === '-') return { kana: 'んー', length: 2 }
    // The second n can begin the next syllable.
    if (!/^n[aiueoy]/.test(rest)) return { kana: 'ん', length: 1 }
  }
  const isDoubled = rest[0] === rest[1] && DOUBLED.test(rest)
  if (isDoubled || rest.startsWith('tch')) return { kana: 'っ', length: 1 }
  if (rest[0] === '-') return { kana: 'ー', length: 1 }
  const found = LONGEST_FIRST.find(([spelling]) => rest.startsWith(spelling))
  return found ? { kana: found[1], length: found[0].length } : null
}

/** Whether the letters can still become kana. */
export const isWaiting = (letters: string): boolean =>
  letters === '' ||
  letters === 'n' ||
  'tch'.startsWith(letters) ||
  (letters.length === 1 && DOUBLED.test(letters)) ||
  LONGEST_FIRST.some(([spelling]) => spelling.startsWith(letters))
