import type { SourceKey } from '@/core/db/keys'
import { laterPart } from '@/core/later-part'

/** What the start of the app sets going in its engines. */
export type Engines = {
  /** Counts, from now on, what any part of the app tells. */
  countEvents(): void
  /** Gets machine translation ready; `isWanted` unless the user has switched it off. */
  initMt(isWanted: boolean): Promise<void>
  refreshLocalModel(): void
  transcribeRunner(): { resumeAll(): void }
  audioDownloader(): { resumeAll(): void; retryWaiting(): void; idle(): Promise<void> }
  /** Goes on with a list of subscriptions that was being brought over when the app ended. */
  resumeImport(): Promise<void>
  /** Deletes all files that the device has of a user. */
  removeFiles(owner: string): Promise<void>
  /** Deletes the files that nobody has had a use for in a while. */
  removeLeftovers(): Promise<void>
  /** Keeps downloaded audio within the user's limits. */
  trimNow(): void
  /** Takes up the subscriptions that other devices have made, and drops what is left of ended ones. */
  followSources(ended: readonly SourceKey[]): void
  /** Puts what is paused here to where the user got with it on another device. */
  followOtherDevices(): void
}

/** They come with the rest of the app. */
export const engines = laterPart<Engines>()
