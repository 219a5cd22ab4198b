import { readFileSync } from 'node:fs'
import { readPlainSentences } from '../../reviewed-lines/reviewed-lines'
import { tokensOf } from '../../tokenizer/testing'
import { compile } from '../engine/compile'
import { analyze, analyzeSubtext } from '../engine/match'
import type { RulesFile } from '../form'
import file from './rules.json'

const ruleSet = compile(file as RulesFile)

const rowsOf = (name: string) =>
  readFileSync(`src/analysis/rules/builtin/${name}`, 'utf8').trim().split('\n')

/** Lines that say nothing otherwise than plain speech. */
export const readPlainLines = () => [...rowsOf('plain-lines.txt'), ...readPlainSentences()]

/** Everyday lines with what they say otherwise. */
export const readSpokenLines = () =>
  rowsOf('spoken-lines.txt').map(row => {
    const [line = '', points = ''] = row.split('\t')
    return { line, points }
  })

/** "うるせえ→うるさい  だろ→だろう": everything that a line says otherwise than plain speech. */
export function pointsOf(line: string): string {
  const tokens = tokensOf(line)
  return [...analyze(tokens, ruleSet, line).hits, ...analyzeSubtext(tokens, ruleSet, line)]
    .filter(hit => hit.cat !== 'bunpo')
    .map(hit => `${hit.text}→${hit.to}`)
    .join('  ')
}
