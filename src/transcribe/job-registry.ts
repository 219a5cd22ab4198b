import type { ItemKey } from '@/core/db/keys'
import { createStore } from '@/core/state/create-store'
import type { TranscribeProgress } from './prep-status'

/** A transcription that waits or runs, as screens show it. */
export type TranscribeJob = TranscribeProgress & {
  /** How long recognition has been at it. */
  elapsedSec?: number
}

type TranscribeJobs = { jobs: Readonly<Record<ItemKey, TranscribeJob>> }

export const useTranscribeJobs = createStore<TranscribeJobs>('transcribeJobs', () => ({ jobs: {} }))

export function setTranscribeJob(itemKey: ItemKey, job: TranscribeJob | null): void {
  const { [itemKey]: _, ...others } = useTranscribeJobs.getState().jobs
  useTranscribeJobs.setState({ jobs: job ? { ...others, [itemKey]: job } : others })
}

// Whoever waits for a transcript in front of the screen has it only when its lines are there.

const LONGEST_WAIT_MS = 60_000

/** How many screens show the transcript of an item. */
const watched = new Map<ItemKey, number>()
const waiting = new Map<ItemKey, (isShown: boolean) => void>()

const answer = (itemKey: ItemKey, isShown: boolean) => waiting.get(itemKey)?.(isShown)

/** Call the answer when the screen no longer shows the item. */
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

/** The lines of a finished transcript are on a screen. */
export const transcriptLoaded = (itemKey: ItemKey): void => answer(itemKey, true)

/** Whether a screen that watches the item comes to show its lines within a minute. */
export function transcriptShown(itemKey: ItemKey): Promise<boolean> {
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
