import type { Db } from '@/core/db/database'
import type { ItemKey, SourceKey } from '@/core/db/keys'
import type { DbItem } from '@/core/db/schema'
import type { StudyLang } from '@/core/lang/packs'
import { laterPart } from '@/core/later-part'
import type { Cue } from '@/transcripts/subtitles/cue'

export type StudyHooks = {
  /** The rules and readings of Japanese are too heavy for the first page. */
  analyzeJapanese: typeof import('./japanese').analyzeJapanese
  analyzeSomeJapanese: typeof import('./japanese').analyzeSomeJapanese
  prepareJapanese: typeof import('./japanese').prepareJapanese
  /** A transcript made by recognition, fitted to the copy of the audio on this device. */
  alignToAudio: (itemKey: ItemKey, cues: readonly Cue[]) => Promise<Cue[] | null>
  /** The subtitle file of a local video, with the Chinese line of each cue that has one. */
  localSubtitles: (
    db: Db,
    itemKey: ItemKey,
  ) => Promise<{ cues: readonly Cue[]; zh?: readonly (string | null | undefined)[] } | null>
  /** The sentences of an article. */
  articleSentences: (db: Db, item: DbItem) => Promise<readonly Cue[] | null>
  /** The language in which a book is studied, by the source of its chapters. */
  bookLang: (db: Db, sourceKey: SourceKey) => StudyLang | null
  /** The English of a Japanese loan word, as the translation service gives it. */
  toEnglish: (word: string) => Promise<string | null>
}

/** What the study of an item needs of modules above it, and of those that come later. */
export const studyHooks = laterPart<StudyHooks>()
