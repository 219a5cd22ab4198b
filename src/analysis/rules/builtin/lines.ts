import { readFileSync } from 'node:fs'
import { readPlainSentences } from '../../reviewed-lines/reviewed-lines'
import { showMeanings, showPoints } from '../../reviewed-lines/show'
import { tokensOf } from '../../tokenizer/testing'
import { compile } from '../engine/compile'
import type { RulesFile } from '../form'
import file from './rules.json'

const ruleSet = compile(file as RulesFile)

const rowsOf = (name: string) =>
  readFileSync(`src/analysis/rules/builtin/${name}`, 'utf8').trim().split('\n')

/** Lines that say nothing otherwise than plain speech. */
export const readPlainLines = () => [...rowsOf('plain-lines.txt'), ...readPlainSentences()]

/** Everyday lines with what they say otherwise, and how each of these points is explained. */
export const readSpokenLines = () =>
  rowsOf('spoken-lines.txt').map(row => {
    const [line = '', points = '', meanings = ''] = row.split('\t')
    return { line, points, meanings }
  })

export const pointsOf = (line: string): string => showPoints(line, tokensOf(line), ruleSet)

export const meaningsOf = (line: string): string => showMeanings(line, tokensOf(line), ruleSet)
