import type { Db } from '@/core/db/database'
import type { ItemKey, SourceKey } from '@/core/db/keys'
import type { DbItem } from '@/core/db/schema'
import { deferred } from '@/core/deferred'
import type { StudyLang } from '@/core/lang/packs'
import type { Cue } from '@/transcripts/subtitles/cue'

export type StudyHooks = {
  /** The analysis of Japanese, whose rules and readings are too heavy for the first page. */
  analyzeJapanese: typeof import('./japanese').analyzeJapanese
  analyzeSomeJapanese: typeof import('./japanese').analyzeSomeJapanese
  prepareJapanese: typeof import('./japanese').prepareJapanese
  /** Fits a transcript from speech recognition to the copy of the audio on this device. */
  alignToAudio: (itemKey: ItemKey, cues: readonly Cue[]) => Promise<Cue[] | null>
  /** Returns the subtitles of a local video, with the Chinese line of each cue that has one. */
  localSubtitles: (
    db: Db,
    itemKey: ItemKey,
  ) => Promise<{ cues: readonly Cue[]; zh?: readonly (string | null | undefined)[] } | null>
  /** Returns the sentences of an article. */
  articleSentences: (db: Db, item: DbItem) => Promise<readonly Cue[] | null>
  /** Returns the language in which a book is studied, by the source of its chapters. */
  bookLang: (db: Db, sourceKey: SourceKey) => StudyLang | null
  /** Asks the translation service for the English of a Japanese loan word. */
  toEnglish: (word: string) => Promise<string | null>
}

/** What the study of an item needs from modules above it, and from those that are loaded later. */
export const studyHooks = deferred<StudyHooks>()
