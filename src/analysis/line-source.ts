import { getDownload } from '@/core/db/accessors/downloads'
import { getItem } from '@/core/db/accessors/items'
import type { Db } from '@/core/db/database'
import type { ItemKey } from '@/core/db/keys'
import { type StudyLang, studyLangOfTrack } from '@/core/lang/packs'
import { captionCues, loadCaptions } from '@/transcripts/captions'
import type { Cue } from '@/transcripts/subtitles/cue'
import { localTranscriptCues, transcriptCues } from '@/transcripts/transcript-files'
import { articleLang } from './articles/article-lang'
import { sourceLang } from './source-lang'
import { studyHooks } from './study-hooks'

/** Where an item's lines come from. */
export type LineSource = {
  cues: readonly Cue[]
  /** The language of the lines, where something tells it. */
  lang?: StudyLang | null
  /** The Chinese line of each cue that has one. */
  zh?: readonly (string | null | undefined)[]
  /** The lines were made from the audio of one copy, and this device may have another. */
  isTranscribed?: boolean
  isArticle?: boolean
}

/** Null for an item without lines. Rejects when they would have to be fetched and can't be. */
export async function lineSourceOf(db: Db, itemKey: ItemKey): Promise<LineSource | null> {
  const item = getItem(db, itemKey)
  if (!item) return null
  const subtitles = await studyHooks.localSubtitles(db, itemKey)
  if (subtitles?.cues.length) {
    const texts = subtitles.cues.map(({ text }) => text)
    return { ...subtitles, lang: articleLang(db, item, texts) }
  }
  const captions = item.kind === 'video' ? await loadCaptions(itemKey) : null
  if (captions) return { cues: captionCues(captions), lang: studyLangOfTrack(captions.lang) }

  const lang = studyLangOfTrack(sourceLang(db, item.sourceKey))
  try {
    const isDownloaded = getDownload(db, itemKey)?.state === 'done'
    const cues = await transcriptCues(item, isDownloaded)
    if (cues) return { cues, lang }
  } catch (error) {
    const cues = await localTranscriptCues(itemKey)
    if (cues) return { cues, lang }
    throw error
  }
  const transcribed = await localTranscriptCues(itemKey)
  if (transcribed) return { cues: transcribed, lang, isTranscribed: true }

  const sentences = item.kind === 'article' ? await studyHooks.articleCues(db, item) : null
  if (!sentences?.length) return null
  const texts = sentences.map(({ text }) => text)
  return { cues: sentences, lang: articleLang(db, item, texts), isArticle: true }
}
