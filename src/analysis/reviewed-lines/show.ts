import type { RuleSet } from '../rules/engine/compile'
import { analyze } from '../rules/engine/match'
import type { Token } from '../tokens'

// How the reviewed lines are written in their files.

/** "私(わたし)|は": the words with their readings, where these aren't the same. */
export const show = (tokens: readonly Token[]): string =>
  tokens
    .map(({ surface, reading }) =>
      reading === '' || reading === surface ? surface : `${surface}(${reading})`,
    )
    .join('|')

/** The line that `show` wrote. */
export const unshow = (shown: string): string => shown.replace(/\([^)]*\)|\|/g, '')

function pointsIn(line: string, tokens: readonly Token[], ruleSet: RuleSet) {
  const { hits, subtext } = analyze(tokens, ruleSet, line)
  return [...hits, ...subtext].filter(hit => hit.cat !== 'bunpo')
}

/** "うるせえ→うるさい  だろ→だろう": everything that a line says otherwise than plain speech. */
export const showPoints = (line: string, tokens: readonly Token[], ruleSet: RuleSet): string =>
  pointsIn(line, tokens, ruleSet)
    .map(hit => `${hit.text}→${hit.to}`)
    .join('  ')

/** What an explanation says in Chinese: 「不……」 of 「ない」的粗口音：「不……」. */
const meaningOf = (mean: string) =>
  /「[^」ぁ-ヶ]*」/.exec(mean)?.[0] ?? /「[^」]*」/.exec(mean)?.[0] ?? mean

/** "「吵」 「……吧」": how each of these is explained. */
export const showMeanings = (line: string, tokens: readonly Token[], ruleSet: RuleSet): string =>
  pointsIn(line, tokens, ruleSet)
    .map(({ mean }) => meaningOf(mean))
    .join(' ')
