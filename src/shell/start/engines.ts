import { initCore } from '@/analysis/setup'
// These build on playback, which knows them only once they are loaded.
import '@/playback/core/live-transport'
import '@/playback/queue/play-queue'
// It tells the study of an item where the sentences of an article are.
import '@/screens/article/full-text'
import { initMt } from '@/translate/mt'

/** What the start of the app sets going in its engines. An engine that isn't built in is missing. */
export type Engines = {
  /** Deletes recordings of the learner's voice that are past their time. */
  cleanShadow(): void
  /** Gets machine translation ready; `isWanted` unless the user has switched it off. */
  initMt(isWanted: boolean): Promise<void>
  refreshLocalModel(): void
  transcribeRunner(): { resumeAll(): void }
  audioDownloader(): { resumeAll(): void; retryWaiting(): void }
  /** Keeps downloaded audio within the user's limits. */
  trimNow(): void
}

export const engines: Partial<Engines> = { initMt }

initCore()
