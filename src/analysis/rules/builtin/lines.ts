import { readFileSync } from 'node:fs'
import { readPlainSentences } from '../../reviewed-lines/reviewed-lines'
import { showMeanings, showPoints } from '../../reviewed-lines/show'
import { tokensOf } from '../../tokenizer/testing'
import { compile } from '../engine/compile'
import type { RulesFile } from '../types'
import file from './rules.json'

const ruleSet = compile(file as RulesFile)

const rowsOf = (name: string) =>
  readFileSync(`src/analysis/rules/builtin/${name}`, 'utf8').trim().split('\n')

/** Returns lines with nothing colloquial in them. */
export const readPlainLines = () => [...rowsOf('plain-lines.txt'), ...readPlainSentences()]

/** Returns everyday lines with their speech points, and how each point is explained. */
export const readSpokenLines = () =>
  rowsOf('spoken-lines.txt').map(row => {
    const [line = '', points = '', meanings = ''] = row.split('\t')
    return { line, points, meanings }
  })

export const pointsOf = (line: string): string => showPoints(line, tokensOf(line), ruleSet)

export const meaningsOf = (line: string): string => showMeanings(line, tokensOf(line), ruleSet)
