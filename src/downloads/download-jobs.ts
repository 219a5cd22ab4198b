import type { ItemKey } from '@/core/db/keys'
import { createStore } from '@/core/state/create-store'

/** A download of this run of the app, as screens show it. */
export type DownloadJob = {
  /** Its turn has come. */
  running: boolean
  /** From 0 to 99. */
  pct: number
}

type DownloadJobs = { jobs: Readonly<Record<ItemKey, DownloadJob>> }

export const useDownloadJobs = createStore<DownloadJobs>('downloadJobs', () => ({ jobs: {} }))

export function setDownloadJob(itemKey: ItemKey, job: DownloadJob | null): void {
  const { jobs } = useDownloadJobs.getState()
  const { [itemKey]: last, ...others } = jobs
  // Progress comes often and seldom changes what is shown.
  if (last?.running === job?.running && last?.pct === job?.pct) return
  useDownloadJobs.setState({ jobs: job ? { ...others, [itemKey]: job } : others })
}

/** How often deleted audio has left the disk, which takes longer than deleting its row. */
export const useAudioRemovals = createStore('audioRemovals', () => ({ count: 0 }))

export const noteAudioRemoval = (): void =>
  useAudioRemovals.setState(({ count }) => ({ count: count + 1 }))

/** A file that isn't whole never shows 100. */
export const percentOf = (bytes: number, total: number | null): number =>
  total ? Math.min(99, Math.floor((bytes / total) * 100)) : 0
