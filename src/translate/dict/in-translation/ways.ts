// Where a translation has one of the ways to say something.

/** `signs` are the places of what is said; what 连……一起 leaves open is said by others. */
export type Span = { start: number; end: number; signs: number[] }

/** 挂断（电话）、挂 is said 挂断 or 挂. */
export const waysToSay = (sense: string): string[] =>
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

/** Whether the signs between `start` and `end` belong to something else that is said there. */
function isOfOther(translation: string, way: string, start: number, end: number): boolean {
  const last = translation[start - 1] ?? ''
  return (
    // 领先 says no 先.
    BEGUN_BEFORE[way[0]!]?.test(last) ||
    // Of 没有人 nobody can say 有人.
    (way.startsWith('有') && last === '没') ||
    // 不错 and 没错 say that nothing is 错, and 好吃 that nobody eats.
    (way.length === 1 && /^(?:[不没]错|好[吃喝])/.test(last + translation[start])) ||
    // 够不够 asks, and says nothing of 不够.
    (way.length > 1 && way.startsWith('不') && last === way[1]) ||
    // 不要 forbids, and denies nothing.
    (way === '不' && translation[start + 1] === '要') ||
    // 要好好吃 has no 要好.
    (/.好$/.test(way) && translation[end] === '好') ||
    // 念念看 has no 看.
    (way === '看' && last !== '' && translation[start - 2] === last) ||
    // 冷得出不了门 concludes nothing, as 得出 does.
    (way.startsWith('得') && translation.startsWith('不了', end))
  )
}

export function findWay(translation: string, way: string): Span[] {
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

/** Whether the translation has one of the ways to say it. */
export const isSaidIn = (translation: string, sense: string): boolean =>
  waysToSay(sense).some(way => findWay(translation, way).length > 0)
