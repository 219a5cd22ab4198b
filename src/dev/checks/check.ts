import type { ComponentType } from 'react'
import { pause } from '@/platform/pause'

/** Something that is tried on the device itself. It gives what it measured, or fails. */
export type Step = { name: string; run(): Promise<readonly string[]> }

/** Fails a step that can't be tried here, which is nobody's fault. */
export class NotHere extends Error {}

export type Finding = {
  name: string
  outcome: 'passed' | 'failed' | 'notHere' | 'noted'
  lines: readonly string[]
  ms?: number
}

export type Check = {
  title: string
  /** What to know before it is started. */
  about?: string
  /** Made anew for each run: a step can hand on what it found to those after it. */
  steps(): readonly Step[]
  /** After the last step, or when the page is left before that. */
  end?(): void
  /** What else stands on the page, and can add to its results. */
  More?: ComponentType<{ note(line: string): void }>
}

export async function runStep({ name, run }: Step): Promise<Finding> {
  const start = performance.now()
  const finding = await run().then(
    lines => ({ outcome: 'passed' as const, lines }),
    (error: unknown) => ({
      outcome: error instanceof NotHere ? ('notHere' as const) : ('failed' as const),
      lines: (error instanceof Error ? error.message || error.name : String(error)).split('\n'),
    }),
  )
  return { name, ...finding, ms: Math.round(performance.now() - start) }
}

/** For a step that goes on after the first thing that is wrong. */
export function failWith(problems: readonly string[], measured: readonly string[] = []): void {
  if (problems.length > 0) throw new Error([...problems, ...measured].join('\n'))
}

/** Whether it came true in time. */
export async function waitFor(isTrue: () => boolean, limitMs: number): Promise<boolean> {
  const end = performance.now() + limitMs
  while (!isTrue() && performance.now() < end) await pause(50)
  return isTrue()
}

const MARK = { passed: '✓', failed: '✗', notHere: '–', noted: '·' } as const

export const headOf = ({ name, outcome, ms }: Finding) =>
  `${MARK[outcome]} ${name}${ms === undefined ? '' : `（${ms} ms）`}`

export function summaryOf(findings: readonly Finding[]): string {
  const count = (outcome: Finding['outcome']) =>
    findings.filter(finding => finding.outcome === outcome).length
  const [passed, failed, notHere] = [count('passed'), count('failed'), count('notHere')]
  const rest = notHere > 0 ? `，${notHere} 项在这里试不了` : ''
  return failed > 0 ? `没通过 ${failed} 项，通过 ${passed} 项${rest}` : `通过 ${passed} 项${rest}`
}

export const reportOf = (findings: readonly Finding[]): string =>
  findings
    .flatMap(finding => [headOf(finding), ...finding.lines.map(line => `  ${line}`)])
    .join('\n')
