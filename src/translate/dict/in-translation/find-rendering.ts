// Finds one of a sense's wordings in a translation.

/** `signs` are the indexes of the matched characters. 连……一起 has other words between them. */
export type Span = { start: number; end: number; signs: number[] }

/** Returns the wordings of a sense: 挂断 and 挂 for 挂断（电话）、挂. */
export const renderingsOfSense = (sense: string): string[] =>
  sense
    .replace(/（[^）]*）/g, '…')
    .split(/[、；，]/)
    .map(way => way.replace(/^…+|…*？?$/g, ''))
    .filter(Boolean)

/** What can be inside a wording: 打了个电话 for 打电话, 看不清 for 看清, 人很多 for 人多. */
const MAY_STAND_INSIDE = /^(?:[不得很]|有点|[了着过]?一?[个口]?)$/
/** Wordings that can't have anything inside: 为了什么 isn't 为什么, and 看起来 isn't 看来. */
const IS_WHOLE = /^(?:为什么|看来)$/
/** Length of what can fill a gap, as in 让……搭车, in characters. */
const LONGEST_GAP = 8

/** Returns the indexes of the characters of a wording that starts at `start`, or null. */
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
    // 紧不紧 is a question, and isn't 紧紧.
    const isAsked = between === '不' && translation[found - 2] === sign
    // 拿一下 isn't 拿下.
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

/** Characters before a match that make it part of another word: 领先, 因为, 看到 and 吃紧. */
const BEGUN_BEFORE: Readonly<Record<string, RegExp>> = {
  先: /[领首事优原祖]/,
  为: /[因认以成作称]/,
  到: /[看听想感收得遇找碰见受拿]/,
  紧: /[吃要赶抓]/,
}

/** Whether the characters between `start` and `end` belong to another expression. */
function isOfOther(translation: string, way: string, start: number, end: number): boolean {
  const last = translation[start - 1] ?? ''
  return (
    // 领先 isn't 先.
    BEGUN_BEFORE[way[0]!]?.test(last) ||
    // 没有人 isn't 有人.
    (way.startsWith('有') && last === '没') ||
    // 不错 and 没错 don't say 错, and 好吃 doesn't say 吃.
    (way.length === 1 && /^(?:[不没]错|好[吃喝])/.test(last + translation[start])) ||
    // 够不够 is a question, and isn't 不够.
    (way.length > 1 && way.startsWith('不') && last === way[1]) ||
    // 不要 forbids something, and isn't a negation.
    (way === '不' && translation[start + 1] === '要') ||
    // 要好好吃 isn't 要好.
    (/.好$/.test(way) && translation[end] === '好') ||
    // The 看 of 念念看 isn't 看 (look).
    (way === '看' && last !== '' && translation[start - 2] === last) ||
    // 冷得出不了门 isn't 得出.
    (way.startsWith('得') && translation.startsWith('不了', end))
  )
}

export function findRendering(translation: string, way: string): Span[] {
  const spans: Span[] = []
  let start = translation.indexOf(way[0]!)
  while (start >= 0) {
    const signs = signsOfWay(translation, way, start)
    const end = (signs?.at(-1) ?? start) + 1
    if (signs && !isOfOther(translation, way, start, end)) spans.push({ start, end, signs })
    start = translation.indexOf(way[0]!, start + 1)
  }
  return spans
}

/** Whether the translation has one of the sense's wordings. */
export const isSaidIn = (translation: string, sense: string): boolean =>
  renderingsOfSense(sense).some(way => findRendering(translation, way).length > 0)
