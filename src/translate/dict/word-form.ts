import { isTagged, type Token, textOf } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'
import type { AnalyzedLine } from './analyzed-line'
import { wrapperOf, wrapWord } from './around'
import { type Denied, deny, LASTS, OBLIGES_NOT, SAYS_DENIAL } from './denial'
import type { DictEntry } from './entries'
import { firstOf } from './gloss-parts'
import { usesByTranslation } from './in-translation/use'
import { usesInLine } from './uses'
import {
  isHonoring,
  isMadeToDo,
  madeByOthers,
  SAYS_VOICE,
  voiceOf,
  withCausative,
  withVoice,
} from './voice'
import type { GlossTable } from './words'

/** Chinese that already says that it is too much, as for many verbs: 喝多了, 用太多. */
const SAYS_TOO_MUCH = /太|多|过|[ぁ-ん]/
/** Chinese that 完 and 过头 can follow: 看完, 笑过头. 吃掉 already says how it ends. */
const ENDS = /^((?:（.*?）)?[^、（…]*[^、（…完了好掉到尽过来去出有上下])(?=[、（]|$)/
/** The Chinese of negative endings, as verb-endings.txt has it. */
const DENIES = /^(?:不(?:用|可能|（吗）)?|没|别)$/

/** 食べすぎる is 吃过头, and 好きすぎる 太喜欢. */
function tooMuch(said: string, translation: string): string {
  if (SAYS_TOO_MUCH.test(said)) return said
  if (LASTS.test(said)) return `太${said}`
  return said.replace(ENDS, translation.includes('太多') ? '$1太多' : '$1过头')
}

/** Returns what each ending does to a word, by the rows of uses/verb-endings.txt. */
function endingsOf(line: AnalyzedLine, word: Word, table: GlossTable) {
  let end = word.start
  return line.tokens.slice(word.tokenStart, word.tokenEnd).flatMap((token, i) => {
    const start = end
    end += token.surface.length
    if (i === 0) return []
    const tokenStart = word.tokenStart + i
    const posDetail = `接尾-${token.posDetail}`
    const ending = { ...token, posDetail, start, end, tokenStart, tokenEnd: tokenStart + 1 }
    return [{ lemma: token.lemma, does: usesInLine(table, line, ending)?.here ?? '' }]
  })
}

/** `isAble` is set if the dictionaries explain the potential 嗅げる under 嗅ぐ. */
type Formed = { word: Word; entry: DictEntry | null; isAble: boolean }

/** Puts the inflected form's Chinese first: 盗まれた：被偷, then 偷. 食べたくない is 不想吃. */
export function withItsForm(
  line: AnalyzedLine,
  formed: Formed,
  glosses: readonly string[],
  table: GlossTable | null,
): readonly string[] {
  const [here] = glosses
  if (!here || !table) return glosses
  const said = inItsForm(line, formed, here, table)
  if (said === here) return glosses
  // After it comes the plain word, with its synonyms and its explanations in brackets.
  return [`${formed.word.surface}：${firstOf(said.replace(/^（.*?）/, ''))}`, ...glosses]
}

/** Whether the tokenizer has a form of 行く or 入る for one of 行ける or 入れる. */
function saysAble({ lemma, reading, conj = '' }: Token, endings: string): boolean {
  // The tokenizer takes the 行け of 行けない for an imperative, and the 出れ of 出れねえ for the one of 出れば.
  const isTakenForOther = /^(?:命令ｅ|仮定形)$/.test(conj) && endings !== ''
  const isToGetIn =
    lemma === '入る' && /^(?:基本形|未然形|連用形)$/.test(conj) && reading.startsWith('はいれ')
  return isTakenForOther || isToGetIn
}

function inItsForm(
  line: AnalyzedLine,
  { word, entry, isAble }: Formed,
  here: string,
  table: GlossTable,
): string {
  const translation = (line.chinese ?? '').replace(/[”"’」』]+$/, '')
  const first = line.tokens[word.tokenStart]!
  const endings = word.surface.slice(first.surface.length)
  const isQuality = isTagged(first, '形容詞')
  const ahead = textOf(line.tokens.slice(0, word.tokenStart))
  // 本を開かず is about a person who doesn't open it.
  const isByItself = / vi\b/.test(entry?.tags[0] ?? '') && !ahead.endsWith('を')
  const form = {
    translation,
    ahead,
    behind: textOf(line.tokens.slice(word.tokenEnd)),
    surface: word.surface,
    endings,
    isQuality,
    isByItself,
  }
  let said = (isAble || saysAble(first, endings)) && !SAYS_VOICE.test(here) ? `能${here}` : here
  let isMade = word.lemma.endsWith('す') && isMadeToDo(here)
  let isSettled = false
  const isPolite = isByItself && isTagged(first, '名詞-サ変接続') && isHonoring(line.chinese)
  for (const { lemma, does: usually } of endingsOf(line, word, table)) {
    const isPassive = /^ら?れる$/.test(lemma)
    const does = isPassive && !isMade ? voiceOf(usually, said, translation) : usually
    const wasMade = isMade
    isMade = does === '让……'
    if (isPassive && wasMade) said = madeByOthers(said, lemma, translation)
    else if (isMade) said = withCausative(said)
    else if (said.startsWith('（被）')) said = said.replace('（被）', '被')
    else if (does === '能' || (does === '被' && !isPolite)) said = withVoice(said, does)
    else {
      const meant = meantBy(does, translation)
      said = withEnding(said, meant, form, isSettled)
      isSettled ||= /^(?:只|得|能不能)……$/.test(wrapperOf(meant) ?? '')
    }
  }
  // 被甩（人） would be about another person.
  return said.startsWith('被') ? said.replace('（人）', '') : said
}

/** Picks the use that an ending has here: 听说 or 好像 for らしい, and 可以…… for the いい of ていい. */
const meantBy = (does: string, translation: string) =>
  usesByTranslation(does, translation)[0]!.replace(/^（[ぁ-ん]+）才?|[；、？].*/g, '')

/** `isSettled` is set after an ending such as 得……, which a later ending doesn't negate. */
function withEnding(said: string, meant: string, form: Denied, isSettled: boolean): string {
  const { translation, isQuality } = form
  if (meant === '太' && !isQuality) return tooMuch(said, translation)
  if (/(?:完|到一半)$/.test(meant)) {
    const isOver = SAYS_DENIAL.test(said) || said.includes('一半')
    return isOver ? said : said.replace(ENDS, meant.replace('……', '$1'))
  }
  if (DENIES.test(meant)) return isSettled ? said : deny(said, meant, form)
  const way = wrapperOf(meant)
  if (way === '得……' && OBLIGES_NOT.test(translation)) return deny(said, '不', form)
  return way ? wrapWord(way, said) : said
}
