import { pointsOf, readPlainLines, readSpokenLines } from '../../src/analysis/rules/builtin/lines'
import type { Figure } from './figure'

export function spokenPoints(): Figure {
  const lines = readSpokenLines().map(line => ({ ...line, found: pointsOf(line.line) }))
  const wrong = lines.filter(({ points, found }) => points !== found)
  return {
    name: 'everyday lines with every colloquial point as reviewed',
    right: lines.length - wrong.length,
    of: lines.length,
    wrong: wrong.map(({ line, points, found }) => `${points || '-'} → ${found || '-'}   ${line}`),
  }
}

export function plainPoints(): Figure {
  const lines = readPlainLines()
  const wrong = lines.flatMap(line => {
    const points = pointsOf(line)
    return points ? [`${points}   ${line}`] : []
  })
  return {
    name: 'plain sentences without a colloquial point',
    right: lines.length - wrong.length,
    of: lines.length,
    wrong,
  }
}
