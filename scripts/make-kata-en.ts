// Makes assets/dict/kata-en.dat, what katakana words are in English, from EDICT. Debian's package
// edict has it: apt-get install edict && npx tsx scripts/make-kata-en.ts
import { readFileSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

/** The display blocks show no longer text under a word. */
const MAX_LENGTH = 24
/** Longer words that aren't common are mostly terms that nobody looks for in a talk. */
const MAX_RARE_WORD = 9

/** Words that mean something else than their English look-alikes in what people say. */
const IN_SPEECH: Record<string, string> = {
  アイドル: 'pop idol',
  アパート: 'apartment',
  アフレコ: 'voice-over',
  オチ: 'punch line',
  カンニング: 'cheating in an exam',
  キャスター: 'newscaster',
  クレーム: 'complaint',
  コロナ: 'COVID-19',
  コンセント: 'power outlet',
  コント: 'comedy sketch',
  コンパ: 'student party',
  コンプレックス: 'inferiority complex',
  サイン: 'autograph',
  サークル: 'student club',
  シール: 'sticker',
  ジャー: 'thermos',
  スタイル: 'figure',
  スタバ: 'Starbucks',
  スマート: 'slim',
  セット: 'set',
  セリフ: 'line in a play',
  タレント: 'TV personality',
  ツッコミ: 'comic retort',
  テンション: 'spirits',
  トレーナー: 'sweatshirt',
  ナイーブ: 'sensitive',
  ナンパ: 'picking up girls',
  ネタ: 'material, joke',
  ハイテンション: 'in high spirits',
  ハンドル: 'steering wheel',
  バイキング: 'buffet',
  ハーフ: 'half Japanese',
  ピンチ: 'tight spot',
  フリーター: 'part-time worker',
  フロント: 'front desk',
  ペンション: 'guest house',
  ボケ: 'funny man',
  マイペース: "at one's own pace",
  マジ: 'serious',
  マフラー: 'scarf',
  モテモテ: 'very popular',
  モーニング: 'breakfast set',
  ライブ: 'live concert',
  リアル: 'real',
  リストラ: 'layoff',
  レンジ: 'microwave oven',
  ワンマン: 'one-man',
}

const target = fileURLToPath(new URL('../assets/dict/kata-en.dat', import.meta.url))
const edict = new TextDecoder('euc-jp').decode(readFileSync('/usr/share/edict/edict'))

/** The first short text of the first meaning that has one, without its remarks in brackets. */
function glossOf(definition: string): string | undefined {
  return definition
    .split('/')
    .map(text =>
      text
        .replace(/\([^()]*\)|\{[^{}]*\}/g, '')
        .replace(/\s+/g, ' ')
        .trim(),
    )
    .find(text => /^[\w]/.test(text) && text.length <= MAX_LENGTH)
}

// Such as "珈琲 [コーヒー] /(n) (uk) coffee/(P)/" and "ケーキ /(n) (food) cake/(P)/".
const ENTRY = /^(\S+) (?:\[(\S+)\] )?\/(.*)\/$/

const entries = new Map<string, { english: string; isCommon: boolean }>()
for (const line of edict.split('\n')) {
  const [, written = '', reading, definition = ''] = ENTRY.exec(line) ?? []
  const word = reading && /\(uk\)/.test(definition) ? reading : written
  if (!/^[ァ-ヶー]{2,}$/.test(word)) continue
  const isCommon = definition.endsWith('/(P)')
  if (!isCommon && word.length > MAX_RARE_WORD) continue
  const known = entries.get(word)
  if (known && (known.isCommon || !isCommon)) continue
  const english = glossOf(definition)
  if (english) entries.set(word, { english, isCommon })
}

for (const [word, english] of Object.entries(IN_SPEECH)) {
  entries.set(word, { english, isCommon: true })
}

/** Whether its parts say the same: アクセス access, スピード speed, アクセススピード access speed. */
function isSumOfParts(word: string, english: string): boolean {
  return Array.from(word).some((_, cut) => {
    const parts = [word.slice(0, cut), word.slice(cut)].map(part => entries.get(part)?.english)
    return parts.join(' ').toLowerCase() === english.toLowerCase()
  })
}

const sorted = [...entries]
  .filter(([word, { english }]) => !isSumOfParts(word, english))
  .sort(([a], [b]) => (a < b ? -1 : 1))
const list = { entries: Object.fromEntries(sorted.map(([word, { english }]) => [word, english])) }
writeFileSync(target, `${JSON.stringify(list)}\n`)
console.log(`${target}: ${sorted.length} words`)
