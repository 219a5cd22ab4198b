import type { StudyCue } from '@/analysis/item-study'

/** What following a local copy takes. Everything concerns the item that began to stream. */
export type FollowSteps = {
  /** Only with the signature of the audio that the cues were made from can they be fitted. */
  hasStandard(): boolean
  isAllowed(): Promise<boolean>
  /** Fits the cues to the beginning of the audio, which is soon there. */
  fitEarly(): Promise<void>
  /** The whole audio as a file, or null. */
  fetch(): Promise<string | null>
  /** False once something else plays, or the copy already does. */
  isStreaming(): boolean
  cues(): readonly StudyCue[]
  /** The cues as the copy speaks them, or null where the present ones do. */
  align(): Promise<readonly StudyCue[] | null>
  switchTo(file: string, cues: readonly StudyCue[]): Promise<boolean>
  switched(cues: readonly StudyCue[]): void
}

export type FollowOutcome =
  'no-standard' | 'not-allowed' | 'no-file' | 'gone' | 'failed' | 'switched'

/**
 * Fetches a copy of what streams, fits the cues to it and goes on from it, so that every line
 * stands exactly where it is spoken.
 */
export async function followWithLocal(steps: FollowSteps): Promise<FollowOutcome> {
  if (!steps.hasStandard()) return 'no-standard'
  if (!(await steps.isAllowed())) return 'not-allowed'
  const early = steps.fitEarly().catch(() => {})
  const file = await steps.fetch()
  if (!file) return 'no-file'
  if (!steps.isStreaming()) return 'gone'
  await early
  const aligned = await steps.align()
  if (!steps.isStreaming()) return 'gone'
  const cues = aligned ?? steps.cues()
  if (!(await steps.switchTo(file, cues))) return 'failed'
  if (!steps.isStreaming()) return 'gone'
  steps.switched(cues)
  return 'switched'
}
