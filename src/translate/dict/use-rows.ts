import { hasKanji, type Token } from '@/analysis/tokens'

// Reads the rows of scripts/make-zh-gloss/uses/, whose README explains them.

export type Use = {
  kind: string
  chinese: string
  /** Of a particle, what stands behind may be the verb of its clause. */
  place?: { before: string; after: string; isAtVerb: boolean; isInAnswer: boolean }
}

/** [kind] before＿after：chinese, of which the place may lack. */
const ROW = /^\[(.*?)\](?: ([^：]*)＿(…?)([^：]*))?：(.+)$/
const DIGITS = '0-9０-９〇一二三四五六七八九十百千万億何'
const DIGIT = `[${DIGITS}]`
const COUNTERS = '年月日時分円回人個本枚台度歳代点'

/** What に makes adverbs of. */
const IN_WHAT_WAY = [
  '急|本当|すぐ|一緒|絶対|先|勝手|完全|きれい|いまだ|未だ|すで|既|さら|次第|徐々|自然|簡単|一気|一度|同時',
  '無事|次々|丁寧|静か|確実|正式|大量|一斉|とっく|上手|普通|適当|非常|特',
].join('|')

/**
 * What people put between a thing and its verb: 鍵をちゃんとかける, 雪を、そっと払う. It is no clause, as
 * in 何があっても起きない.
 */
const BETWEEN = `、?(?:(?:${IN_WHAT_WAY})に)?(?:(?!ても|ては|たら|れば|[うくぐすつぬぶむる]と)[^、。をがにで]){0,6}`

/** 布団ちゃんとかけて and 招待状、もう出した: with no particle at all. */
const HOW = [
  'ちゃんと|しっかり|一応|とりあえず|ちょっと|少し|もうちょっと|もう少し|もっと|だいぶ|かなり|ずいぶん|結構|けっこう',
  'めっちゃ|めちゃくちゃ|すごく|すごい|超|いっぱい|たくさん|全部|ほとんど|あんまり|あまり|そんなに|全然',
  'もう|まだ|また|よく|すぐ|早く|さっき|やっと|ついに|とっくに|そろそろ|だんだん|どんどん|なかなか|ずっと',
  '今|今日|昨日|明日|最近|毎日|いつも|たまに|たぶん|絶対|直接|やっぱり|やっぱ|なんか|ほんと|マジで|まじで',
  `(?:${IN_WHAT_WAY}|ほんと)に|誰か|${DIGIT}[回個つ本枚]|くらい|ぐらい|ほど`,
  'いつ|何時に|どこ[でに]|誰[がに]|なんで|どうして|なぜ|どう',
].join('|')
const HOW_AT_END = new RegExp(`、?(?:${HOW}){1,2}$`)

/** 煙ばっかり出る, 名前までつける, 彼女でもできた. */
const ONLY = 'ばっかり|ばっか|ばかり|しか|だけ|まで|とか|なんか|なんて|でも'

export const isOfThing = (kind: string) => /^(?:動|形容)詞/.test(kind)

/**
 * What stands before a verb, as people say it: 鍵を＿ is also 鍵かける. But 靴が＿ isn't 靴を＿, for
 * 靴を履いて入った is not about shoes that went in. 口が＿ is also 口の軽いやつ.
 */
const asSaid = (before: string): string =>
  before
    .replace(/(?<=[一-龥ァ-ヶー)])に\??$/, `(?:に${BETWEEN}|[はも、])?`)
    .replace(
      /(?:[をが]|\[[をがはもに、]*[をが][をがはもに、]*\])\??$/,
      particles =>
        `(?:[がはも${particles.replaceAll(/[^をに]/g, '')}]${BETWEEN}|${particles.includes('が') ? 'の|' : ''}${ONLY}|って|、)?`,
    )

/** What stands behind a noun, as people say it: ＿を使 is also 頭使って. がたい of 考えがたい is no particle. */
const asSaidAfter = (after: string): string =>
  after.replace(
    /(^|\(\?:|\|)([がを])(?!たい|ち|[るっりら])(?=[^|)(]|\(\?:)/g,
    '$1(?:$2|[はも、]|(?!から|まで|[なのはもとにで]))',
  )

/** What stands ahead of a word, or is taken as if it did. */
export type Ahead = {
  text: string
  wordStarts: ReadonlySet<number>
  /** Whether a question goes before it, with nothing between. */
  isAnswer?: boolean
  /** Of a thing that stands elsewhere, the length of its name, which the place has to name. */
  named?: number
}

/** Where each token begins, of which the first is at `at`. */
export function startsOf(tokens: readonly Token[], at = 0): Set<number> {
  const starts = new Set<number>()
  for (const { surface } of tokens) {
    starts.add(at)
    at += surface.length
  }
  return starts
}

/** The 手 of 手を＿ is no part of 相手, but there is one in 両手, and 飯 in 晩飯. */
function isOfOtherWord(before: string, at: number, wordStarts: ReadonlySet<number>): boolean {
  const [sign = '', next = ''] = before.slice(at)
  return (
    hasKanji(sign) &&
    !hasKanji(next) &&
    !`${COUNTERS}${DIGIT}`.includes(sign) &&
    hasKanji(before[at - 1] ?? '') &&
    !'一大小両片今晩朝昼夜'.includes(before[at - 1]!) &&
    !wordStarts.has(at)
  )
}

export function readUse(row: string): Use {
  const [, kind = '', before = '', atVerb, after = '', chinese = ''] = ROW.exec(row) ?? []
  const isInAnswer = before === '？'
  const place = { before: isInAnswer ? '^' : before, after, isAtVerb: atVerb === '…', isInAnswer }
  return { kind, chinese, ...(atVerb !== undefined && { place }) }
}

/** In [日\d] the digits stand among other signs. */
const compile = (pattern: string) =>
  new RegExp(
    pattern.includes('\\d')
      ? pattern.replace(/\[[^\]]*\]|\\d/g, part =>
          part === '\\d' ? DIGIT : part.replaceAll('\\d', DIGITS),
        )
      : pattern,
  )

/** Whether a word is used so between what stands ahead of it and behind. */
export function isUsed({ kind, place }: Use, ahead: Ahead, behind: string): boolean {
  if (!place) return true
  if (place.isInAnswer && !ahead.isAnswer) return false
  const after = kind.startsWith('助詞') ? place.after : asSaidAfter(place.after)
  if (!compile(`^(?:${after})`).test(behind)) return false
  const ofThing = isOfThing(kind)
  const said = ofThing ? asSaid(place.before) : place.before
  const isBefore = compile(`(?:${said})$`)
  const texts = [ahead.text]
  if (said !== place.before && !ahead.named) texts.push(ahead.text.replace(HOW_AT_END, ''))
  // 値段のつけ方 is how one does 値段をつける.
  if (ofThing && behind.startsWith('方')) texts.push(ahead.text.replace(/の$/, ''))
  // 腹の立つ話 is about 腹が立つ.
  else if (kind.startsWith('動詞')) texts.push(ahead.text.replace(/の$/, 'が'))
  return texts.some(text => {
    const found = isBefore.exec(text)
    return (
      found !== null &&
      found.index < (ahead.named ?? Number.POSITIVE_INFINITY) &&
      !(ofThing && isOfOtherWord(text, found.index, ahead.wordStarts))
    )
  })
}
