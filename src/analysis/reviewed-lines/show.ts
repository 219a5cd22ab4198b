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

/** "うるせえ→うるさい  だろ→だろう": everything that a line says otherwise than plain speech. */
export function showPoints(line: string, tokens: readonly Token[], ruleSet: RuleSet): string {
  const { hits, subtext } = analyze(tokens, ruleSet, line)
  return [...hits, ...subtext]
    .filter(hit => hit.cat !== 'bunpo')
    .map(hit => `${hit.text}→${hit.to}`)
    .join('  ')
}
