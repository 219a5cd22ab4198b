import type { Word } from '@/analysis/words'
import type { AnalyzedLine } from '../analyzed-line'
import { readUse, type Use } from '../use-rows'
import { type GlossTable, glossOf, isContentWord, usesKey, waysKey } from '../words'
import { findRendering, renderingsOfSense, type Span } from './find-rendering'
import { isOfIdiom } from './idiom-senses'
import { ownSentence } from './sentences'

// Finds the part of the translation that renders a word of the line: 撮る is 拍照 or 拍视频.

/** A part of the translation that may render the word in one of its senses. Higher `fit` wins. */
type Rendering = Span & { word: Word; sense: string; way: string; fit: number }

/** Wordings that are in nearly every translation, and so prove nothing. */
const SAYS_LITTLE =
  /^(?:没有|来了|不用|不是|可以|什么|怎么|这个|那个|我们|就是|还有|为了|一下|时候|[该得要快].*了|[来去上下出到有是做成大小多好会能要想说看以人手里在给让被把用打放就还都也不没了过着得地的哦啊呢吧嘛一二三四五六七八九十])$/

/** Whether the translation also has what is in brackets: 请（假） needs 假. */
function hasItsContext(translation: string, sense: string): boolean {
  const context = /（([^）]*)）/.exec(sense)?.[1]
  return !context || context.split(/[、，]/).some(it => translation.includes(it.replace(/…/g, '')))
}

/** Counts the characters that matter: not the 了 in 借给了我 for 给我, but the 不 in 停不下. */
function lengthOf(way: string, said: string): number {
  const signs = way.replace(/…/g, '').length
  const isMore = said.length > signs && (way.includes('…') || /[不得]/.test(said))
  return Math.min(signs + Number(isMore), 5)
}

/**
 * Returns the possible renderings of a word by its senses, the usual ones first. With `mayBeBare`,
 * 关 is enough for 关（电器）, though no 电器 is named.
 */
function renderingsOf(
  line: AnalyzedLine,
  word: Word,
  senses: readonly string[],
  mayBeBare = false,
): Rendering[] {
  const { words, chinese: translation = '' } = line
  const own = ownSentence(line, word)
  const place = (word.start + word.end) / 2 / words.at(-1)!.end
  // The 请 for 呼んでください renders ください.
  const isAskedFor = word.surface.endsWith('ください')
  return [...new Set(senses)].flatMap((sense, order) => {
    if (isOfIdiom(sense)) return []
    const isInContext = hasItsContext(translation, sense)
    const isEnough = (way: string) =>
      way.length > 1 ||
      isInContext ||
      (mayBeBare && !SAYS_LITTLE.test(way) && !/[掉完住见您]/.test(way))
    const fitOf = (way: string, { start, end }: Span) => {
      const distance = Math.abs(start / translation.length - place)
      const isElsewhere = own !== null && (start < own.start || start >= own.end)
      const doubt =
        Math.min(order, 20) * 0.03 +
        distance * 1.5 +
        (isInContext ? 0 : way.length > 1 ? 0.8 : 1.2) +
        (isElsewhere ? 1.5 : 0)
      return lengthOf(way, translation.slice(start, end)) * 1.2 - doubt
    }
    return renderingsOfSense(sense)
      .filter(way => isEnough(way) && !(way === '请' && isAskedFor))
      .flatMap(way =>
        findRendering(translation, way)
          // 真好啊 has nothing between 好 and 啊, as 好……啊 needs.
          .filter(({ signs, start, end }) => !way.includes('…') || end - start > signs.length)
          .map(span => ({ ...span, way, word, sense, fit: fitOf(way, span) })),
      )
  })
}

/** Negation, in a row's pattern ({否定}, な[いかく]) and in a word (言えない, 言いません, 言わず). */
const DENIED = /な(?:\(\?:)?[いかくけ]|ね[えぇー]|ませ|[ずぬん]$|へん/

/** Returns everything that a word can mean: its glosses, translators' wordings and uses. */
function sensesOf(table: GlossTable, { surface, lemma, reading, posDetail }: Word): string[] {
  const uses = (table.get(usesKey(lemma)) ?? []).map(readUse)
  // で at the start of a line isn't the particle after a noun, and the call ねえ isn't a form of ない.
  const isOfWord = ({ kind }: Use) =>
    /^[助接]/.test(kind) || /^[助接]/.test(posDetail)
      ? kind !== '' && posDetail.startsWith(kind)
      : !posDetail.startsWith('感動詞') || posDetail.startsWith(kind)
  // 说不出口 renders 言えない and not 言いたい, and 不错 doesn't render 悪い.
  const isOfForm = ({ place, chinese }: Use) =>
    !/^.?[不没]/.test(chinese) || !DENIED.test(place?.after ?? '') || DENIED.test(surface)
  return [
    ...glossOf(table, lemma, reading),
    ...glossOf(table, waysKey(lemma), reading),
    ...uses
      .filter(use => isOfWord(use) && isOfForm(use))
      .flatMap(({ chinese }) => chinese.split('/')),
  ]
}

const ofLine = new WeakMap<AnalyzedLine, Rendering[]>()

function renderingsOfAll(line: AnalyzedLine, table: GlossTable): Rendering[] {
  const known = ofLine.get(line)
  if (known) return known
  const all = line.words
    .filter(isContentWord)
    .flatMap(word => renderingsOf(line, word, sensesOf(table, word)))
  ofLine.set(line, all)
  return all
}

type Known = {
  /** What the word can mean besides what the table has, the likeliest first. */
  senses?: readonly string[]
  /** Whether the surrounding words suggest the first sense. */
  isToldByLine?: boolean
  /** Whether 关 is enough for 关（电器）, though no 电器 is named. */
  mayBeBare?: boolean
}

/** Finds what the translation says for the word. Each word claims the part that fits it best. */
export function bestRendering(
  line: AnalyzedLine,
  word: Word,
  table: GlossTable,
  { senses = [], isToldByLine = false, mayBeBare = false }: Known = {},
): Rendering | undefined {
  const [first = '', ...others] = [...senses, ...sensesOf(table, word)]
  const own = renderingsOf(
    line,
    word,
    [first, ...others.flatMap(each => each.split('；'))],
    mayBeBare,
  )
  // The sense that the line itself suggests needs less evidence.
  for (const rendering of own)
    rendering.fit += rendering.sense === first ? 1.5 : isToldByLine ? -0.3 : 0
  const ofOthers = renderingsOfAll(line, table).filter(it => it.word.start !== word.start)
  const taken: Rendering[] = []
  for (const found of [...own, ...ofOthers].sort((a, b) => b.fit - a.fit)) {
    const isFree = taken.every(
      other => other.word !== found.word && !found.signs.some(at => other.signs.includes(at)),
    )
    if (isFree && found.word === word) return found
    if (isFree) taken.push(found)
  }
}

/**
 * Whether a rendering adds to the first sense. For 一番, 最重要 adds nothing to 最. For a potential form,
 * the card has to keep that it is possible, or was: 钓到. できる alone can also be 形成 and 长出.
 */
export const saysMore = (
  { pos, posDetail, lemma }: Word,
  first: string,
  said: string,
  isWithObject = false,
): boolean =>
  (pos === '感動詞' || isWithObject || !SAYS_LITTLE.test(said)) &&
  !(
    /^副詞|^名詞-副詞可能/.test(posDetail) &&
    renderingsOfSense(first).some(way => said.includes(way))
  ) &&
  (!/^能|^.不[了动]/.test(first) ||
    /^(?:できる|出来る)$/.test(lemma) ||
    /[能会得不]|.[到上中]$/.test(said))
