import type { ItemKey } from '@/core/db/keys'
import { createStore } from '@/core/state/create-store'
import type { TranscribeProgress } from './prep-status'

/** A queued or running transcription, as screens show it. */
export type TranscribeJob = TranscribeProgress & {
  /** How long the recognition has been running. */
  elapsedSec?: number
}

type TranscribeJobs = { jobs: Readonly<Record<ItemKey, TranscribeJob>> }

export const useTranscribeJobs = createStore<TranscribeJobs>('transcribeJobs', () => ({ jobs: {} }))

export function setTranscribeJob(itemKey: ItemKey, job: TranscribeJob | null): void {
  const { [itemKey]: _, ...others } = useTranscribeJobs.getState().jobs
  useTranscribeJobs.setState({ jobs: job ? { ...others, [itemKey]: job } : others })
}

// For users who watch the screen, a transcript is finished when its lines appear.

const LONGEST_WAIT_MS = 60_000

/** Number of screens that show each item's transcript. */
const watched = new Map<ItemKey, number>()
const waiting = new Map<ItemKey, (isShown: boolean) => void>()

const answer = (itemKey: ItemKey, isShown: boolean) => waiting.get(itemKey)?.(isShown)

/**
 * Registers a screen that shows the item's transcript. Call the returned function when it closes.
 */
export function watchTranscript(itemKey: ItemKey): () => void {
  watched.set(itemKey, (watched.get(itemKey) ?? 0) + 1)
  return () => {
    const others = (watched.get(itemKey) ?? 1) - 1
    if (others > 0) watched.set(itemKey, others)
    else {
      watched.delete(itemKey)
      answer(itemKey, false)
    }
  }
}

/** Reports that a screen shows the lines of a finished transcript. */
export const transcriptLoaded = (itemKey: ItemKey): void => answer(itemKey, true)

/** Resolves to whether a screen that shows the item displays its lines within a minute. */
export function waitUntilTranscriptShown(itemKey: ItemKey): Promise<boolean> {
  answer(itemKey, false)
  if (!watched.has(itemKey)) return Promise.resolve(false)
  return new Promise(resolve => {
    const timer = setTimeout(() => answer(itemKey, false), LONGEST_WAIT_MS)
    waiting.set(itemKey, isShown => {
      clearTimeout(timer)
      waiting.delete(itemKey)
      resolve(isShown)
    })
  })
}
