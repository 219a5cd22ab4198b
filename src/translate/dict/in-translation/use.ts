import { thingsOf } from '../gloss-parts'
import { findWay, type Span, waysToSay } from './ways'

/**
 * Chinese that says something else than its signs do, or the same as others, with what is looked for
 * in its place.
 */
const REWORDED: readonly [said: RegExp, meant: string][] = [
  // 我可是反对的 insists.
  [/(?<=[我你他她们这那])可是/g, ''],
  // 但愿 hopes, and 只是同事而已 says how little it is.
  [/但愿|只是(?=[^，。]*而已)/g, ''],
  // 睡不着 and 着急 tell of nothing that goes on, as 看着 does.
  [/[不得接睡]着|着[急凉迷]/g, ''],
  // 价格虽高 and 虽说贵 say 虽然 too.
  [/虽说|虽(?!然)/g, '虽然'],
  // 但是 is also said with 可 alone, as in ，可我没听, or with 还是, as in ，他还是来.
  [
    /(?<=^|[，；。])可(?![是以能爱怜惜怕见靠口行])|(?<![认许宁尽不])可(?=[我你他她它])|(?<=，[我你他她它]?们?)还是(?![说要去在])/g,
    '可是',
  ],
  // So is 就是, as in 想去，就是没钱.
  [/(?<=，)就是(?!说|这|那|了)/g, '不过'],
  // What one says while one looks for words, as あの does: 那个，我昨天去了.
  [/(?<![要买拿吃用选说看想欢对跟把的]|(?<!就)是)那个，/g, ''],
  // 这不就是我的吗 denies nothing, and 不也是 says 也.
  [/不(也?)(?:[就都全正]?是|就)([^，。；？！]*)([吗嘛])/g, '难道$1$3$2'],
  // Other ways to say 别.
  [/不[许准]|休想|勿|禁止|甭|少(?=[说管废来跟给])/g, '别'],
]

const reworded = (translation: string) =>
  REWORDED.reduce((text, [said, meant]) => text.replace(said, meant), translation)

/** Whether `a` is a part of the longer `b`. */
const isWithin = (a: Span, b: Span) =>
  b.start <= a.start && a.end <= b.end && b.end - b.start > a.end - a.start

/**
 * Which of several uses a word has here, the first one first: the one that the translation has, or the one
 * that it needs no word for. Of 到……（为止）/连……都 the second is only meant where the translation says so.
 */
export function usesByTranslation(uses: string, translation: string | undefined): string[] {
  const [main = '', ...rare] = uses.split('/')
  if (!translation) return [main]
  const parts = thingsOf(main)
  const plain = reworded(translation)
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
