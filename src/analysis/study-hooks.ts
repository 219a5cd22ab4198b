import type { Db } from '@/core/db/database'
import type { ItemKey, SourceKey } from '@/core/db/keys'
import type { DbItem } from '@/core/db/schema'
import type { StudyLang } from '@/core/lang/packs'
import type { Cue } from '@/transcripts/subtitles/cue'

type StudyHooks = {
  /** A transcript made by recognition, fitted to the copy of the audio on this device. */
  alignToAudio: (itemKey: ItemKey, cues: readonly Cue[]) => Promise<Cue[] | null>
  /** The subtitle file of a local video, with the Chinese line of each cue that has one. */
  localSubtitles: (
    db: Db,
    itemKey: ItemKey,
  ) => Promise<{ cues: readonly Cue[]; zh?: readonly (string | null | undefined)[] } | null>
  /** The sentences of an article. */
  articleCues: (db: Db, item: DbItem) => Promise<readonly Cue[] | null>
  /** The language in which a book is studied, by the source of its chapters. */
  bookLang: (db: Db, sourceKey: SourceKey) => StudyLang | null
  /** The English of a Japanese loan word, as the translation service gives it. */
  toEnglish: (word: string) => Promise<string | null>
}

/** What the study of an item needs of modules above it. They install it when they are loaded. */
export const studyHooks: StudyHooks = {
  alignToAudio: async () => null,
  localSubtitles: async () => null,
  articleCues: async () => null,
  bookLang: () => null,
  toEnglish: async () => null,
}
