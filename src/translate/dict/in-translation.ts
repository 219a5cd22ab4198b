import { textOf } from '@/analysis/tokens'
import type { Word } from '@/analysis/words'
import type { AnalyzedLine } from './analyzed-line'
import { isOfThing, readUse, type Use } from './use-rows'
import { type GlossTable, glossOf, isContentWord, usesKey, waysKey } from './words'

// The translation of a line tells what its words mean there: 撮る is 拍照 or 拍视频.

/** `signs` are the places of what is said; what 连……一起 leaves open is said by others. */
type Span = { start: number; end: number; signs: number[] }
type Rendering = Span & { word: Word; sense: string; way: string; fit: number }

/** 挂断（电话）、挂 is said 挂断 or 挂. */
const waysToSay = (sense: string): string[] =>
  sense
    .replace(/（[^）]*）/g, '…')
    .split(/[、；，]/)
    .map(way => way.replace(/^…+|…*？?$/g, ''))
    .filter(Boolean)

/** 打电话 is also 打了个电话, 看清 看不清 and 人多 人很多. */
const MAY_STAND_INSIDE = /^(?:[不得很]|有点|[了着过]?一?[个口]?)$/
/** 为了什么 is no 为什么, and 看起来 no 看来. */
const IS_WHOLE = /^(?:为什么|看来)$/
/** What 让……搭车 leaves open. */
const LONGEST_GAP = 8

/** Where the signs stand of a way to say something that begins at `start`; null if it doesn't. */
function signsOfWay(translation: string, way: string, start: number): number[] | null {
  const signs: number[] = []
  let at = start
  let isOpen = false
  for (const sign of way) {
    if (sign === '…') {
      isOpen = true
      continue
    }
    const found = translation.indexOf(sign, at)
    const between = translation.slice(at, found)
    // 紧不紧 asks, and is no 紧紧.
    const isAsked = between === '不' && translation[found - 2] === sign
    // Who is to 拿一下 something doesn't 拿下.
    const isBriefly = between === '一' && sign === '下'
    const isNear = isOpen
      ? between.length <= LONGEST_GAP
      : between === '' ||
        (MAY_STAND_INSIDE.test(between) && !isAsked && !isBriefly && !IS_WHOLE.test(way))
    if (found < 0 || !isNear) return null
    signs.push(found)
    at = found + 1
    isOpen = false
  }
  return signs
}

/** What ends another word, by how the way to say something begins: 领先, 因为, 看到了 and 吃紧. */
const BEGUN_BEFORE: Readonly<Record<string, RegExp>> = {
  先: /[领首事优原祖]/,
  为: /[因认以成作称]/,
  到: /[看听想感收得遇找碰见受拿]/,
  紧: /[吃要赶抓]/,
}

/** 领先 says no 先, the 好好 of 要好好吃 no 要好, and 念念看 no 看. */
function isPartOfOther(translation: string, way: string, start: number, end: number): boolean {
  const last = translation[start - 1] ?? ''
  return (
    BEGUN_BEFORE[way[0]!]?.test(last) ||
    (/.好$/.test(way) && translation[end] === '好') ||
    (way === '看' && last !== '' && translation[start - 2] === last)
  )
}

function findWay(translation: string, way: string): Span[] {
  const spans: Span[] = []
  let start = translation.indexOf(way[0]!)
  while (start >= 0) {
    const signs = signsOfWay(translation, way, start)
    const end = (signs?.at(-1) ?? start) + 1
    // Of 没有人 nobody can say 有人.
    const isDenied = way.startsWith('有') && translation[start - 1] === '没'
    // 不错 and 没错 say that nothing is 错, and 好吃 that nobody eats.
    const isPraise =
      way.length === 1 && /^(?:[不没]错|好[吃喝])/.test(translation.slice(start - 1, start + 1))
    // 够不够 asks, and says nothing of 不够.
    const isAsked = way.length > 1 && way.startsWith('不') && translation[start - 1] === way[1]
    // 不要 forbids, and denies nothing.
    const isBan = way === '不' && translation[start + 1] === '要'
    const isTorn = isPartOfOther(translation, way, start, end)
    // 冷得出不了门 concludes nothing, as 得出 does.
    const isHowMuch = way.startsWith('得') && translation.startsWith('不了', end)
    if (signs && !isDenied && !isPraise && !isAsked && !isBan && !isTorn && !isHowMuch)
      spans.push({ start, end, signs })
    start = translation.indexOf(way[0]!, start + 1)
  }
  return spans
}

/** What 请 asks for in 请（假） has to be there too. */
function hasItsContext(translation: string, sense: string): boolean {
  const context = /（([^）]*)）/.exec(sense)?.[1]
  return !context || context.split(/[、，]/).some(it => translation.includes(it.replace(/…/g, '')))
}

/** Senses that name an idiom hold for it alone. */
const isOfIdiom = (sense: string) => /[ぁ-んァ-ヶ]/.test(sense)

/** The idiom of 激动（気が立つ）, whose words also mean something each. かもしれない and ことにする are none. */
const IDIOM =
  /（(?!こと|よう|もの)[^（）：]*(?:[一-龥々ァ-ヶ][^（）：]?[をがにの]|[ぁ-ん]{2}を)[^（）：]*[うくぐすつぬぶむるい]/

/** Whether the translation has what （釘を刺す：事先叮嘱） says, in whatever order. */
const isIdiomSaidIn = (translation: string, sense: string) =>
  isSaidIn(translation, sense) ||
  sense
    .replace(/（[^：（）]*(?:：|）)/g, '、')
    .split(/[、，；…（）]/)
    .some(way => way.length > 1 && [...way].every(sign => translation.includes(sign)))
/** How much is said: the 了 of 借给了我 makes 给我 say no more, but the 不 of 停不下 does. */
function lengthOf(way: string, said: string): number {
  const signs = way.replace(/…/g, '').length
  const isMore = said.length > signs && (way.includes('…') || /[不得]/.test(said))
  return signs + Number(isMore)
}

/**
 * How a word may be said in the translation, by its senses with the usual ones first. `mayBeBare` where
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
  // The 请 of 呼んでください is said by ください.
  const isAskedFor = word.surface.endsWith('ください')
  return [...new Set(senses)].flatMap((sense, order) => {
    if (isOfIdiom(sense)) return []
    const isInContext = hasItsContext(translation, sense)
    const isEnough = (way: string) =>
      way.length > 1 ||
      isInContext ||
      (mayBeBare && !SAYS_LITTLE.test(way) && !/[掉完住见您]/.test(way))
    return (
      waysToSay(sense)
        .filter(way => isEnough(way) && !(way === '请' && isAskedFor))
        .flatMap(way => findWay(translation, way).map(span => ({ ...span, way })))
        // 真好啊 has nothing between 好……啊.
        .filter(({ way, signs, start, end }) => !way.includes('…') || end - start > signs.length)
        .map(span => {
          const distance = Math.abs(span.start / translation.length - place)
          const length = Math.min(lengthOf(span.way, translation.slice(span.start, span.end)), 5)
          const isElsewhere = own !== null && (span.start < own.start || span.start >= own.end)
          const doubt =
            Math.min(order, 20) * 0.03 +
            distance * 1.5 +
            (isInContext ? 0 : span.way.length > 1 ? 0.8 : 1.2) +
            (isElsewhere ? 1.5 : 0)
          return { ...span, word, sense, fit: length * 1.2 - doubt }
        })
    )
  })
}

/** Whether the translation has one of the ways to say it. */
export const isSaidIn = (translation: string, sense: string): boolean =>
  waysToSay(sense).some(way => findWay(translation, way).length > 0)

const DENIED = /な(?:\(\?:)?[いかくけ]|ね[えぇー]|ませ|[ずぬん]$|へん/

function sensesOf(table: GlossTable, { surface, lemma, reading, posDetail }: Word): string[] {
  const uses = (table.get(usesKey(lemma)) ?? []).map(readUse)
  // で at the beginning says nothing of で behind a noun, nor ねえ to somebody of ねえ for ない.
  const isOfWord = ({ kind }: Use) =>
    /^[助接]/.test(kind) || /^[助接]/.test(posDetail)
      ? kind !== '' && posDetail.startsWith(kind)
      : !posDetail.startsWith('感動詞') || posDetail.startsWith(kind)
  // 说不出口 is said of 言えない, and not of 言いたい, and 不错 not of a 悪い人.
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

/** What the translation says of the word, once each word has what fits it best. */
export function bestRendering(
  line: AnalyzedLine,
  word: Word,
  senses: readonly string[],
  table: GlossTable,
  isToldByLine: boolean,
  mayBeBare = false,
): Rendering | undefined {
  const [first = '', ...others] = [...senses, ...sensesOf(table, word)]
  const own = renderingsOf(
    line,
    word,
    [first, ...others.flatMap(each => each.split('；'))],
    mayBeBare,
  )
  // The sense that the line itself tells needs less to be believed.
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

/** What nearly any translation has. */
const SAYS_LITTLE =
  /^(?:没有|来了|不用|不是|可以|什么|怎么|这个|那个|我们|就是|还有|为了|一下|时候|[该得要快].*了|[来去上下出到有是做成大小多好会能要想说看以人手里在给让被把用打放就还都也不没了过着得地的哦啊呢吧嘛一二三四五六七八九十])$/

/**
 * 最重要 says no more of 一番 than 最, and of what one can do the card has to say that it can be done,
 * or was: 钓到. できる alone is also 形成 and 长出.
 */
const saysMore = (
  { pos, posDetail, lemma }: Word,
  first: string,
  said: string,
  isWithObject = false,
): boolean =>
  (pos === '感動詞' || isWithObject || !SAYS_LITTLE.test(said)) &&
  !(/^副詞|^名詞-副詞可能/.test(posDetail) && waysToSay(first).some(way => said.includes(way))) &&
  (!/^能|^.不[了动]/.test(first) ||
    /^(?:できる|出来る)$/.test(lemma) ||
    /[能会得不]|.[到上中]$/.test(said))

/** Words that one explains by what they do. */
const isLight = ({ lemma, posDetail }: Word) =>
  /^(?:連体詞|名詞-数|名詞-非自立)/.test(posDetail) ||
  (posDetail.startsWith('名詞-接尾') && /^[時分秒人]$/.test(lemma)) ||
  /^(?:する|いる|ある|なる|それ|これ|そう)$/.test(lemma)

/**
 * Whether the translation says each word of an idiom by itself: 切到手 for 手を切る, which is also
 * 断绝来往. The sense of the verb alone is found by senseInTranslation.
 */
export function isIdiomPlain(line: AnalyzedLine, sense: string, table: GlossTable): boolean {
  const name = IDIOM.exec(sense)?.[0]
  const { chinese } = line
  if (!chinese || !name || isIdiomSaidIn(chinese, sense)) return false
  const named = line.words.filter(
    word =>
      isContentWord(word) &&
      name.includes(isOfThing(word.posDetail) ? word.lemma.slice(0, -1) : word.lemma),
  )
  const isPlain = (word: Word) => {
    if (!isOfThing(word.posDetail))
      return isSaidIn(chinese, glossOf(table, word.lemma, word.reading).join('、'))
    const found = bestRendering(line, word, [], table, false)
    return found !== undefined && saysMore(word, '', chinese.slice(found.start, found.end))
  }
  return named.length > 1 && named.every(isPlain)
}

const partsOf = (sense: string) => sense.split(/、(?![^（]*）)/)

/** 会、能 is 能、会 where the translation says 能. */
function withSaidFirst(sense: string, said: string): string {
  const parts = partsOf(sense)
  const meant = parts.find(part => waysToSay(part).includes(said))
  return meant ? [meant, ...parts.filter(part => part !== meant)].join('、') : sense
}

/** 戴 for コンタクトを入れる, where nothing tells more of what is said: the 隐形眼镜 are not named. */
function bareWay(
  line: AnalyzedLine,
  word: Word,
  senses: readonly string[],
  table: GlossTable,
): string | null {
  if (!isOfThing(word.posDetail)) return null
  const way = bestRendering(line, word, senses, table, false, true)?.way
  return !way || waysToSay(senses[0]!).some(usual => usual.includes(way)) ? null : way
}

/**
 * The sense in which the translation has a word, where that isn't simply the first one.
 * `isToldByLine` where the words around it tell the first one.
 */
export function senseInTranslation(
  line: AnalyzedLine,
  word: Word,
  senses: readonly string[],
  table: GlossTable,
  isToldByLine: boolean,
): string | null {
  const [first] = senses
  if (!line.chinese || !first || isLight(word)) return null
  // 立って仕事する is 站着, and has nothing to do with 気が立つ.
  if (isOfIdiom(first) && (!IDIOM.test(first) || isIdiomSaidIn(line.chinese, first))) return null
  const found = bestRendering(line, word, senses, table, isToldByLine)
  if (!found) return isToldByLine ? null : bareWay(line, word, senses, table)
  const said = line.chinese.slice(found.start, found.end)
  if (found.sense !== first) {
    // 等会儿再打 has a 再, but the あと of あとで is 之后.
    // 撞到墙 is no 障碍, though 壁に当たる can be.
    // 下棋 says more than 下.
    const object = /（([^、）…]+)）/.exec(found.sense)?.[1]
    const isWithObject = object !== undefined && line.chinese.startsWith(object, found.end)
    const isUsual = () =>
      word.posDetail.startsWith('名詞-一般') &&
      !first.includes(said) &&
      waysToSay(glossOf(table, word.lemma, word.reading)[0] ?? '').includes(said)
    const isSure =
      !isToldByLine ||
      said.length > 1 ||
      word.pos === '動詞' ||
      (word.pos === '形容詞' && word.lemma !== 'ない' && isOfIdiom(first)) ||
      isUsual()
    return isSure && saysMore(word, first, said, isWithObject)
      ? withSaidFirst(found.sense, found.way)
      : null
  }
  // 进入、里面有 are two things, of which one is meant.
  const ways = partsOf(first)
  const meant = ways.find(way => waysToSay(way).includes(found.way))
  if (ways.length === 1 || !meant) return null
  const own = isToldByLine ? [first] : glossOf(table, waysKey(word.lemma), word.reading)
  const sense = own.find(each => waysToSay(each).includes(found.way))
  if (sense) return withSaidFirst(sense, found.way)
  return meant === ways[0] ? null : meant
}

/** 但是 is also said with 可 alone, as in ，可我没听, or with 还是, as in ，他还是来. */
const BUT =
  /(?<=^|[，；。])可(?![是以能爱怜惜怕见靠口行])|(?<![认许宁尽不])可(?=[我你他她它])|(?<=，[我你他她它]?们?)还是(?![说要去在])/g

/** Other ways to say 别. */
const BAN = /不[许准]|休想|勿|禁止|甭|少(?=[说管废来跟给])/g

/** 我可是反对的 insists. */
const INSISTS = /(?<=[我你他她们这那])可是/g

/** So is 只是, as in 想去，就是没钱. */
const ONLY = /(?<=，)就是(?!说|这|那|了)/g

/** 价格虽高 and 虽说贵 say 虽然 too. */
const ALTHOUGH = /虽说|虽(?!然)/g

/** 但愿 hopes, and 只是同事而已 says how little it is. */
const NO_BUT = /但愿|只是(?=[^，。]*而已)/g

/** 睡不着 and 着急 tell of nothing that goes on, as 看着 does. */
const NOT_GOING_ON = /[不得接睡]着|着[急凉迷]/g

/** What one says while one looks for words, as あの does: 那个，我昨天去了. */
const PAUSE = /(?<![要买拿吃用选说看想欢对跟把的]|(?<!就)是)那个，/g

/** 这不就是我的吗 denies nothing, and 不也是 says 也. */
const ASKS_BACK = /不(也?)(?:[就都全正]?是|就)([^，。；？！]*)([吗嘛])/g

/** Whether `a` is a part of the longer `b`. */
const isWithin = (a: Span, b: Span) =>
  b.start <= a.start && a.end <= b.end && b.end - b.start > a.end - a.start

const sentencesOf = (text: string) => text.match(/[^。！？!?]+[。！？!?」』”]*/g) ?? []

const LINKS_CLAUSES = /虽|尽管|但|不过|可是|只是|倒是|因为|由于|然后/

/** Where the translation has the word's own sentence, if it has as many as the line. */
function ownSentence({ tokens, chinese = '' }: AnalyzedLine, { start }: Word) {
  const line = textOf(tokens)
  const translated = sentencesOf(chinese)
  if (translated.length !== sentencesOf(line).length) return null
  const at = sentencesOf(line.slice(0, start + 1)).length
  const end = translated.slice(0, at).join('').length
  return { start: end - translated[at - 1]!.length, end }
}

/** The translation as far as the word's own sentence: the 说 of the second one says nothing of the first. */
export function toldSoFar(line: AnalyzedLine, word: Word): string | undefined {
  const { tokens, chinese, rest = [], nextChinese } = line
  const text = textOf(tokens)
  const isMarked = text.endsWith('、')
  // The 但是 of けど at the end of a line begins the next one.
  if (
    chinese &&
    rest.length > 0 &&
    /^[ねさな]*、$/.test(text.slice(word.end) + (isMarked ? '' : rest[0]!.surface))
  ) {
    if (nextChinese)
      return `${chinese.replace(/，$/, '')}，${nextChinese.replace(/[，。？！].*/s, '')}`
    return LINKS_CLAUSES.test(chinese) ? chinese : undefined
  }
  return chinese?.slice(0, ownSentence(line, word)?.end)
}

/**
 * Which of several uses a word has here, the first one first: the one that the translation has, or the one
 * that it needs no word for. Of 到……（为止）/连……都 the second is only meant where the translation says so.
 */
export function usesByTranslation(uses: string, translation: string | undefined): string[] {
  const [main = '', ...rare] = uses.split('/')
  const parts = main.split(/；(?![^（]*）)/)
  if (!translation) return [main]
  const plain = translation
    .replace(INSISTS, '')
    .replace(NO_BUT, '')
    .replace(NOT_GOING_ON, '')
    .replace(ALTHOUGH, '虽然')
    .replace(BUT, '可是')
    .replace(ONLY, '不过')
    .replace(PAUSE, '')
    .replace(ASKS_BACK, '难道$1$3$2')
    .replace(BAN, '别')
  const spansOf = (part: string) => waysToSay(part).flatMap(way => findWay(plain, way))
  const isAsked = (part: string) => /？(?:（[^）]*）)?$/.test(part) && translation.endsWith('？')
  const isSaid = (part: string) => isAsked(part) || spansOf(part).length > 0
  // The 说 of 都说了 says nothing of its own.
  const isCovered = (part: string) =>
    !isAsked(part) &&
    spansOf(part).every(span =>
      parts.some(other => other !== part && spansOf(other).some(it => isWithin(span, it))),
    )
  const said = parts.filter(part => isSaid(part) && !isCovered(part))
  const others = said.length > 0 ? [] : rare.filter(isSaid)
  const silent = [...parts, ...rare].filter(part => part.includes('不用译'))
  const meant = [said, others, silent].find(found => found.length > 0) ?? []
  if (meant.length !== 1 || meant[0] === main) return [main]
  return [...meant, ...parts.filter(part => part !== meant[0])]
}
